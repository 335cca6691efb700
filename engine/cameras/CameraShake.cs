using System.Numerics;

namespace Draskel.Engine;

/// <summary>Shakes the picture. Several shakes add up.</summary>
public class CameraShake : Component
{
    private const float Length = .4f;

    private static readonly Vector3 Usual = new(0, -.15f, 0);
    private static readonly List<(Vector3 Velocity, float Age)> Running = [];

    /// <summary><c>velocity</c>: right, up and ahead in the picture.</summary>
    public void Generate(Vector3? velocity = null) => Running.Add((velocity ?? Usual, 0));

    internal static void Reset() => Running.Clear();

    /// <summary>How far the camera is pushed away in this frame.</summary>
    internal static Vector3 Step()
    {
        var push = Vector3.Zero;
        for (var i = Running.Count - 1; i >= 0; i--)
        {
            var (velocity, age) = Running[i];
            push += velocity * (MathF.Cos(40 * age) * MathF.Exp(-10 * age));
            Running[i] = (velocity, age + Clock.Delta);
            if (age + Clock.Delta >= Length) Running.RemoveAt(i);
        }
        return push;
    }
}
