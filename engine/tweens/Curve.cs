namespace Draskel.Engine;

/// <summary>A value over time, through keys; beyond the first and last it stands still. Straight between keys that aren't marked smooth.</summary>
public sealed class Curve(params Curve.Key[] keys)
{
    public readonly record struct Key(float Time, float Value, bool Smooth = false);

    public IReadOnlyList<Key> Keys => keys;

    /// <summary>Time of the last key.</summary>
    public float Length => keys.Length == 0 ? 0 : keys[^1].Time;

    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time >= keys[i].Time) continue;
            var (from, to) = (keys[i - 1], keys[i]);
            var share = (time - from.Time) / (to.Time - from.Time);
            if (from.Smooth || to.Smooth) share = share * share * (3 - 2 * share);
            return from.Value + (to.Value - from.Value) * share;
        }
        return keys[^1].Value;
    }
}
