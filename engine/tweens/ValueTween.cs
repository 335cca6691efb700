using System.Numerics;
using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>A tween that takes a value to <c>end</c>. It starts from what the value is when the tween begins, unless <c>From</c> has set a start.</summary>
internal sealed class ValueTween<T>(object? target, Func<T> get, Action<T> set, T end, float seconds) : Tween(target, seconds)
{
    private static readonly Interpolation<T> Blend = Interpolations.Of<T>();

    private T _start = default!, _end = end;
    private bool _hasStart, _isRelative;

    public override Tween From<TStart>(TStart value)
    {
        if (value is not T first) throw new ArgumentException($"This tween's value is a {typeof(T).Name}, not a {typeof(TStart).Name}.");
        _start = first;
        _hasStart = true;
        set(first);
        return this;
    }

    public override Tween Relative()
    {
        _isRelative = true;
        return this;
    }

    private protected override void Begin()
    {
        if (!_hasStart) _start = get();
        if (_isRelative) _end = Blend.Sum(_start, _end);
    }

    private protected override void Show(float way) => set(way == 1 ? _end : Blend.Between(_start, _end, way));
}

internal sealed record Interpolation<T>(Func<T, T, float, T> Between, Func<T, T, T> Sum);

/// <summary>The kinds of values that can be tweened.</summary>
internal static class Interpolations
{
    private static readonly object[] All =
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
        All.OfType<Interpolation<T>>().FirstOrDefault()
        ?? throw new NotSupportedException($"There is no way between two values of type {typeof(T).Name}.");

    private static byte Sum(byte one, byte other) => (byte)Math.Min(255, one + other);
}
