/*
 * Adds the device's turning to the node's angles each frame, then pulls the node a little way back
 * to the world rotation it had at the start.
 */
namespace Draskel.Client;

/// <summary>Tilts its node when the player tilts the device in his hands, and springs back.</summary>
public sealed class Gyrotation : Component
{
    private Quaternion _target;

    public float Speed { get; init; } = .2f;
    public bool InvertX { get; init; }
    public bool InvertY { get; init; }
    public bool DisableX { get; init; }
    public bool DisableY { get; init; }

    protected override void OnStarted() => _target = Node.Rotation;

    protected override void OnFrame()
    {
        var turn = Device.RotationRate;
        var seconds = Clock.Delta;
        var pitch = DisableX ? 0 : InvertX ? -turn.X : turn.X;
        var yaw = DisableY ? 0 : InvertY ? turn.Y : -turn.Y;
        var tilt = float.RadiansToDegrees(Speed * seconds) * new Vector3(pitch, yaw, 0);
        // The factor (1, 1, 0) drops the roll, so none is carried over from the frame before.
        var tilted = Angles.Rotation((Node.Euler + tilt) * new Vector3(1, 1, 0));
        // A frame of .02 seconds closes about 2 % of the gap.
        Node.Rotation = Quaternion.Lerp(tilted, _target, Math.Clamp(seconds, 0, 1));
    }
}
