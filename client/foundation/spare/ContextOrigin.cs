namespace Draskel.Client;

/// <summary>An arrow on a panel's edge that points at what the panel is about, its origin.</summary>
public sealed class ContextOrigin : Component
{
    private Node? _origin;

    /// <summary>The camera that sees the origin. Null: the game's own.</summary>
    public Camera? Cam { get; init; }

    /// <summary>Whether the origin stands in the world, not on the screen.</summary>
    public bool WorldToScreen { get; init; }
    public bool Horizontal { get; init; }
    public bool Vertical { get; init; } = true;
    public required Image Arrow { get; init; }
    public required UiRect Pivot { get; init; }
    public required UiRect Rect { get; init; }

    public void SetColor(Color color) => Arrow.Color = color;

    public void ShowOrigin(Node origin)
    {
        _origin = origin;
        UpdateOrigin();
    }

    public void UpdateOrigin()
    {
        if (!_origin.Alive()) return;
        var target = WorldToScreen ? OnScreen(_origin.Position) : _origin.Position;
        var side = target - Node.Position;
        var along = Rect.ToLocal(target);
        var half = Rect.Size / 2;
        if (Vertical) Place(side.X > 0, Corner.Right, Corner.Left, new(0, Math.Clamp(along.Y, -half.Y, half.Y)));
        else if (Horizontal) Place(side.Y > 0, Corner.Top, Corner.Bottom, new(Math.Clamp(along.X, -half.X, half.X), 0));
    }

    protected override void OnFrame() => UpdateOrigin();

    private Vector3 OnScreen(Vector3 world) => UiCamera.ToWorld((Cam.OrNone() ?? CameraRig.Game).ToViewport(world).XY() * Device.Window, 0);

    /// <summary>Puts the arrow on one of two opposite edges. On the near edge it is turned round, so that it always points away from the panel.</summary>
    private void Place(bool isFar, Vector2 far, Vector2 near, Vector2 along)
    {
        Pivot.AnchorMin = Pivot.AnchorMax = isFar ? far : near;
        Pivot.Pivot = near;
        Pivot.LocalEuler = new(0, 0, isFar ? 0 : 180);
        Pivot.Anchored = along;
    }
}
