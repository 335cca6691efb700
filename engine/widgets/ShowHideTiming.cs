using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>The life of something that comes, stays and goes by itself.</summary>
public readonly record struct ShowHideTiming(float Enter, float Stay)
{
    private const float LeavingShare = .6f;

    public float LeavesAt => Enter + Stay;

    public bool IsOver(float age) => Going(age) >= 1;

    /// <summary>How far the thing has come in: 0 is outside, 1 is in place.</summary>
    public float Coming(float age) => Easing.OutCubic(age / Enter);

    /// <summary>How far the thing has gone: 0 until it leaves, 1 at the end. It leaves faster than it came.</summary>
    public float Going(float age) => Easing.InQuad((age - LeavesAt) / (LeavingShare * Enter));
}
