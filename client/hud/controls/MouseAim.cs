namespace Draskel.Client;

/// Lets the mouse push the aim stick: toward where it points on the ground, fully while its left button is down.
public sealed class MouseAim : Component
{
    const float Fires = .98f, Aims = .4f, HandHeight = 1;

    protected override void OnFrame()
    {
        if (Fingers.TouchCount > 0 || PlayerControlsManager.Instance is not { } controls) return;
        var push = controls.IsBlocked ? 0 : IsDown(-1) ? Fires : IsDown(-2) ? Aims : 0;
        controls.AimJoystick.Push(push > 0 ? Direction() * push : Vector2.Zero);
    }

    static bool IsDown(int button)
    {
        foreach (var finger in Fingers.All)
            if (finger.Index == button && finger.Active) return !finger.OverUi;
        return false;
    }

    /// From the character to the place under the mouse.
    static Vector2 Direction()
    {
        if (GameManager.Instance?.LocalView.OrNone() is not { } me) return Vector2.Zero;
        var sight = CameraRig.Game.ThroughPixel(Fingers.Cursor);
        if (sight.Direction.Y >= 0) return Vector2.Zero;
        var way = sight.At((HandHeight - sight.Origin.Y) / sight.Direction.Y) - me.Node.Position;
        var flat = new Vector2(way.X, way.Z);
        return flat.Length() < .01f ? Vector2.Zero : Vector2.Normalize(flat);
    }
}
