namespace Draskel.Client;

/// An arrow on the edge of a panel that points at what the panel tells of.
public sealed class ContextOrigin : Component
{
    Node? _origin;

    /// The thing stands in the world, not on the screen.
    public bool _worldToScreen { get; init; }
    public bool _horizontal { get; init; }
    public bool _vertical { get; init; } = true;
    public required Image _arrow { get; init; }
    public required UiRect _pivot { get; init; }
    public required UiRect _rect { get; init; }

    public void SetColor(Color color) => _arrow.Color = color;

    public void ShowOrigin(Node origin)
    {
        _origin = origin;
        UpdateOrigin();
    }

    public void UpdateOrigin()
    {
        if (!_origin.Alive()) return;
        var target = _worldToScreen ? UiCamera.ToWorld(CameraRig.Game.ToViewport(_origin!.Position).XY() * Device.Window, 0) : _origin!.Position;
        var (side, size) = (target - Node.Position, _rect.Size / 2);
        if (_vertical) Place(side.X > 0, new(1, .5f), new(0, .5f), 180, _rect.ToLocal(target).Y, size.Y, isVertical: true);
        else if (_horizontal) Place(side.Y > 0, new(.5f, 1), new(.5f, 0), 180, _rect.ToLocal(target).X, size.X, isVertical: false);
    }

    protected override void OnFrame() => UpdateOrigin();
    protected override void OnDisabled() => _origin = null;

    /// Slides along its edge as far as the edge goes.
    void Place(bool isFar, Vector2 far, Vector2 near, float turn, float along, float end, bool isVertical)
    {
        _pivot.AnchorMin = _pivot.AnchorMax = isFar ? far : near;
        _pivot.Pivot = near;
        _pivot.LocalEuler = new(0, 0, isFar ? 0 : turn);
        along = Math.Clamp(along, -end, end);
        _pivot.Anchored = isVertical ? new(0, along) : new(along, 0);
    }
}
