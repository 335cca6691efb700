using System.Numerics;

namespace Draskel.Engine;

/// <summary>How far from its true place an entity is drawn after a wrong prediction, so that it glides there. On a bad connection, predictions of other
/// players are some units off for a frame or two: the larger the error, the longer it fades. Otherwise, they would flicker to and fro.</summary>
public record struct PredictionError
{
    const float ShortestSeconds = .1f, UnitsPerSecond = 12;

    // Larger errors aren't smoothed. They usually mean that the entity was put elsewhere, for instance by a teleporting door.
    const float Furthest = 6;

    Vector3 error;
    float left, length;

    /// <summary>Returns how far from its true place the entity is drawn now. <c>seconds</c>: the time since the last call. <c>fresh</c>: by how much the last
    /// picture was wrong. Zero: it was right.</summary>
    public Vector3 After(float seconds, Vector3 fresh)
    {
        left = MathF.Max(0, left - seconds);
        var still = left > 0 ? error * (left / length) : default;
        if (fresh == default || fresh.Length() > Furthest) return still;
        error = still + fresh;
        length = MathF.Max(ShortestSeconds, error.Length() / UnitsPerSecond);
        left = length;
        return error;
    }
}
