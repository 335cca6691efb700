using System.Numerics;

namespace Draskel.Engine;

/// <summary>How far from its true place an entity is drawn after a wrong prediction, so that it glides there. On a bad connection, predictions of other
/// players are some units off for a frame or two: the larger the error, the longer it fades. Otherwise, they would flicker to and fro.</summary>
public record struct PredictionError
{
    private const float ShortestSeconds = .1f, UnitsPerSecond = 12;

    // Larger errors aren't smoothed. They usually mean that the entity was put elsewhere, for instance by a teleporting door.
    private const float Furthest = 6;

    private Vector3 _error;
    private float _left, _length;

    /// <summary>Returns how far from its true place the entity is drawn now. <c>seconds</c>: the time since the last call. <c>fresh</c>: by how much the last
    /// picture was wrong. Zero: it was right.</summary>
    public Vector3 After(float seconds, Vector3 fresh)
    {
        _left = MathF.Max(0, _left - seconds);
        var still = _left > 0 ? _error * (_left / _length) : default;
        if (fresh == default || fresh.Length() > Furthest) return still;
        _error = still + fresh;
        _length = MathF.Max(ShortestSeconds, _error.Length() / UnitsPerSecond);
        _left = _length;
        return _error;
    }
}
