using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Colours along a way, from 0 to 1.</summary>
public sealed class Gradient(params Gradient.Key[] keys)
{
    public readonly record struct Key(float At, Color Color);

    public Color At(float place)
    {
        if (keys.Length == 0) return Color.White;
        var next = 0;
        while (next < keys.Length && keys[next].At <= place) next++;
        if (next == 0) return keys[0].Color;
        if (next == keys.Length) return keys[^1].Color;
        var (from, to) = (keys[next - 1], keys[next]);
        return Colors.Mix(from.Color, to.Color, (place - from.At) / (to.At - from.At));
    }
}
