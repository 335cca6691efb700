using System.Numerics;
using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>A tween that takes a value to <c>end</c>. It starts from what the value is when the tween begins, unless <c>From</c> has set a start.</summary>
sealed class ValueTween<T>(object? target, Func<T> get, Action<T> set, T end, float seconds) : Tween(target, seconds)
{
    static readonly Interpolation<T> blend = Interpolations.Of<T>();

    T start = default!, end = end;
    bool hasStart, isRelative;

    public override Tween From<TStart>(TStart value)
    {
        if (value is not T first) throw new ArgumentException($"This tween's value is a {typeof(T).Name}, not a {typeof(TStart).Name}.");
        start = first;
        hasStart = true;
        set(first);
        return this;
    }

    public override Tween Relative()
    {
        isRelative = true;
        return this;
    }

    private protected override void Begin()
    {
        if (!hasStart) start = get();
        if (isRelative) end = blend.Sum(start, end);
    }

    private protected override void Show(float way) => set(way == 1 ? end : blend.Between(start, end, way));
}

sealed record Interpolation<T>(Func<T, T, float, T> Between, Func<T, T, T> Sum);

/// <summary>The kinds of values that can be tweened.</summary>
static class Interpolations
{
    static readonly object[] all =
    [
        new Interpolation<float>((from, to, way) => from + (to - from) * way, (one, other) => one + other),
        new Interpolation<int>((from, to, way) => (int)(from + (to - from) * way), (one, other) => one + other),
        new Interpolation<Vector2>(Vector2.Lerp, (one, other) => one + other),
        new Interpolation<Vector3>(Vector3.Lerp, (one, other) => one + other),
        new Interpolation<Vector4>(Vector4.Lerp, (one, other) => one + other),
        // Rotations go the short way.
        new Interpolation<Quaternion>(Quaternion.Slerp, (one, other) => other * one),
        new Interpolation<Color>(Colors.Mix, (one, other) =>
            new(Sum(one.R, other.R), Sum(one.G, other.G), Sum(one.B, other.B), Sum(one.A, other.A))),
    ];

    public static Interpolation<T> Of<T>() =>
        all.OfType<Interpolation<T>>().FirstOrDefault()
        ?? throw new NotSupportedException($"There is no way between two values of type {typeof(T).Name}.");

    static byte Sum(byte one, byte other) => (byte)Math.Min(255, one + other);
}
