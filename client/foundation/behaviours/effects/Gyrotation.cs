namespace Draskel.Client;

/// <summary>Tilts its node when the player tilts the device in his hands, and springs back.</summary>
public sealed class Gyrotation : Component
{
    Quaternion target;

    public float speed { get; init; } = .2f;
    public bool invertX { get; init; }
    public bool invertY { get; init; }
    public bool disableX { get; init; }
    public bool disableY { get; init; }

    protected override void OnStarted() => target = Node.Rotation;

    protected override void OnFrame()
    {
        var turn = Device.RotationRate;
        var seconds = Clock.Delta;
        var pitch = disableX ? 0 : invertX ? -turn.X : turn.X;
        var yaw = disableY ? 0 : invertY ? turn.Y : -turn.Y;
        var tilt = float.RadiansToDegrees(speed * seconds) * new Vector3(pitch, yaw, 0);
        var tilted = Angles.Rotation((Node.Euler + tilt) * new Vector3(1, 1, 0));
        Node.Rotation = Quaternion.Lerp(tilted, target, Math.Clamp(seconds, 0, 1));
    }
}
