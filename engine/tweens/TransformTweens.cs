using System.Numerics;

namespace Draskel.Engine;

/// <summary>Tweens of a node's pose. The node is their target.</summary>
public static class TransformTweens
{
    public static Tween Move(this Node node, Vector3 to, float seconds) =>
        Tweens.To(node, () => node.Position, value => node.Position = value, to, seconds);

    public static Tween LocalMove(this Node node, Vector3 to, float seconds) =>
        Tweens.To(node, () => node.LocalPosition, value => node.LocalPosition = value, to, seconds);

    /// <summary>Turns the node to <c>euler</c>, which is pitch, yaw and roll in degrees. The node goes the short way.</summary>
    public static Tween Rotate(this Node node, Vector3 euler, float seconds) =>
        Tweens.To(node, () => node.Rotation, value => node.Rotation = value, Angles.Rotation(euler), seconds);

    public static Tween LocalRotate(this Node node, Vector3 euler, float seconds) =>
        Tweens.To(node, () => node.LocalRotation, value => node.LocalRotation = value, Angles.Rotation(euler), seconds);

    public static Tween Scale(this Node node, float to, float seconds) => node.Scale(new Vector3(to), seconds);

    public static Tween Scale(this Node node, Vector3 to, float seconds) =>
        Tweens.To(node, () => node.LocalScale, value => node.LocalScale = value, to, seconds);

    /// <summary>A move with jumps on top, each <c>power</c> units high.</summary>
    public static Tween Jump(this Node node, Vector3 to, float power, int jumps, float seconds) =>
        Jump(node, () => node.Position, value => node.Position = value, to, power, jumps, seconds);

    public static Tween LocalJump(this Node node, Vector3 to, float power, int jumps, float seconds) =>
        Jump(node, () => node.LocalPosition, value => node.LocalPosition = value, to, power, jumps, seconds);

    /// <summary>Swings along one line and dies away. <c>elasticity</c> scales the back swings.</summary>
    public static Tween PunchPosition(this Node node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
        Position(node, seconds, ShakePoints.Punch(punch, ShakePoints.Count(vibrato, seconds), elasticity));

    public static Tween PunchRotation(this Node node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
        Rotation(node, seconds, ShakePoints.Punch(punch, ShakePoints.Count(vibrato, seconds), elasticity));

    public static Tween PunchScale(this Node node, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
        Swing(node, seconds, ShakePoints.Punch(punch, ShakePoints.Count(vibrato, seconds), elasticity), () =>
        {
            var start = node.LocalScale;
            return offset => node.LocalScale = start + offset;
        });

    /// <summary>Swings in random directions, <c>vibrato</c> times a second. Each swing goes roughly back, the way that the last one came. <c>randomness</c>: by
    /// how many degrees it may miss that direction.</summary>
    public static Tween ShakePosition(this Node node, float seconds, Vector3 strength, int vibrato = 10,
        float randomness = 90, bool fadeOut = true) =>
        Position(node, seconds, ShakePoints.Shake(strength, ShakePoints.Count(vibrato, seconds), randomness, fadeOut));

    public static Tween ShakeRotation(this Node node, float seconds, Vector3 strength, int vibrato = 10,
        float randomness = 90, bool fadeOut = true) =>
        Rotation(node, seconds, ShakePoints.Shake(strength, ShakePoints.Count(vibrato, seconds), randomness, fadeOut));

    private static Tween Jump(Node node, Func<Vector3> get, Action<Vector3> set, Vector3 to, float power, int jumps, float seconds) =>
        new CallbackTween(node, seconds, () =>
        {
            var from = get();
            return way =>
            {
                var air = way * jumps - MathF.Floor(way * jumps);
                set(way == 1 ? to : Vector3.Lerp(from, to, way) + Vector3.UnitY * (power * 4 * air * (1 - air)));
            };
        });

    private static Tween Position(Node node, float seconds, Vector3[] swings) => Swing(node, seconds, swings, () =>
    {
        var start = node.LocalPosition;
        return offset => node.LocalPosition = start + offset;
    });

    private static Tween Rotation(Node node, float seconds, Vector3[] swings) => Swing(node, seconds, swings, () =>
    {
        var start = node.LocalRotation;
        return offset => node.LocalRotation = offset == Vector3.Zero ? start : start * Angles.Rotation(offset);
    });

    private static Tween Swing(Node node, float seconds, Vector3[] swings, Func<Action<Vector3>> begin) => new CallbackTween(node, seconds, () =>
    {
        var show = begin();
        return way => show(ShakePoints.At(swings, way));
    }, Ease.Linear);
}
