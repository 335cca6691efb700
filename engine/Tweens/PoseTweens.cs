using System.Numerics;

namespace Draskel.Engine;

/// Tweens of a node's pose. The node is their target.
public static class PoseTweens
{
    public static Tween Move(this Node node, Vector3 to, float seconds) => new();
    public static Tween LocalMove(this Node node, Vector3 to, float seconds) => new();

    /// Pitch, yaw and roll; goes the short way.
    public static Tween Rotate(this Node node, Vector3 euler, float seconds) => new();
    public static Tween LocalRotate(this Node node, Vector3 euler, float seconds) => new();
    public static Tween Scale(this Node node, Vector3 to, float seconds) => new();
    public static Tween Scale(this Node node, float to, float seconds) => new();

    /// A move with a parabola on top, or several.
    public static Tween Jump(this Node node, Vector3 to, float power, int jumps, float seconds) => new();

    /// Swings along one line and dies away. Elasticity scales the back swings.
    public static Tween PunchPosition(this Node node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) => new();
    public static Tween PunchRotation(this Node node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) => new();
    public static Tween PunchScale(this Node node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) => new();

    /// Swings in chance directions, vibrato of them a second.
    public static Tween ShakePosition(this Node node, float seconds, Vector3 strength, int vibrato = 10,
        float randomness = 90, bool fadeOut = true) => new();
    public static Tween ShakeRotation(this Node node, float seconds, Vector3 strength, int vibrato = 10,
        float randomness = 90, bool fadeOut = true) => new();
}
