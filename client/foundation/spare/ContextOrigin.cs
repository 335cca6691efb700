namespace Draskel.Client;

/// <summary>An arrow on a panel's edge that points at what the panel is about, its origin.</summary>
public sealed class ContextOrigin : Component
{
    Node? _origin;

    /// <summary>The camera that sees the origin. Null: the game's own.</summary>
    public Camera? cam { get; init; }

    /// <summary>Whether the origin stands in the world, not on the screen.</summary>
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
        var target = _worldToScreen ? OnScreen(_origin.Position) : _origin.Position;
        var side = target - Node.Position;
        var along = _rect.ToLocal(target);
        var half = _rect.Size / 2;
        if (_vertical) Place(side.X > 0, Corner.Right, Corner.Left, new(0, Math.Clamp(along.Y, -half.Y, half.Y)));
        else if (_horizontal) Place(side.Y > 0, Corner.Top, Corner.Bottom, new(Math.Clamp(along.X, -half.X, half.X), 0));
    }

    protected override void OnFrame() => UpdateOrigin();

    Vector3 OnScreen(Vector3 world) => UiCamera.ToWorld((cam.OrNone() ?? CameraRig.Game).ToViewport(world).XY() * Device.Window, 0);

    /// <summary>Puts the arrow on one of two opposite edges. On the near edge it is turned round, so that it always points away from the panel.</summary>
    void Place(bool isFar, Vector2 far, Vector2 near, Vector2 along)
    {
        _pivot.AnchorMin = _pivot.AnchorMax = isFar ? far : near;
        _pivot.Pivot = near;
        _pivot.LocalEuler = new(0, 0, isFar ? 0 : 180);
        _pivot.Anchored = along;
    }
}
