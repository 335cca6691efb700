using System.Numerics;

namespace Draskel.Engine;

/// What the picture still has to make good of the session's wrong guesses, as a way from where somebody truly is. On a bad line others are guessed
/// some units off for a frame or two: the farther off, the longer it takes, or they would flicker to and fro.
public record struct PredictionError
{
    const float ShortestSeconds = .1f, UnitsPerSecond = 12;

    // Who was guessed farther off than anybody runs has taken a door.
    const float Furthest = 6;

    Vector3 error;
    float left, length;

    /// Fresh: by how much the last picture was wrong.
    public Vector3 After(float seconds, Vector3 fresh)
    {
        left = MathF.Max(0, left - seconds);
        var still = left > 0 ? error * (left / length) : default;
        if (fresh == default || fresh.Length() > Furthest) return still;
        error = still + fresh;
        left = length = MathF.Max(ShortestSeconds, error.Length() / UnitsPerSecond);
        return error;
    }
}
