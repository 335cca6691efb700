using System.Numerics;

namespace Draskel.Engine;

/// <summary>Shakes the picture. Several shakes add up.</summary>
public class CameraShake : Component
{
    const float Length = .4f;

    static readonly Vector3 usual = new(0, -.15f, 0);
    static readonly List<(Vector3 Velocity, float Age)> running = [];

    /// <summary><c>velocity</c>: right, up and ahead in the picture.</summary>
    public void Generate(Vector3? velocity = null) => running.Add((velocity ?? usual, 0));

    internal static void Reset() => running.Clear();

    /// <summary>How far the camera is pushed away in this frame.</summary>
    internal static Vector3 Step()
    {
        var push = Vector3.Zero;
        for (var i = running.Count - 1; i >= 0; i--)
        {
            var (velocity, age) = running[i];
            push += velocity * (MathF.Cos(40 * age) * MathF.Exp(-10 * age));
            running[i] = (velocity, age + Clock.Delta);
            if (age + Clock.Delta >= Length) running.RemoveAt(i);
        }
        return push;
    }
}
