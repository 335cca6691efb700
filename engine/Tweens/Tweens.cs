namespace Draskel.Engine;

/// Values that move by themselves. They run on inactive nodes too, and end silently with a destroyed one.
public static class Tweens
{
    static readonly List<Tween> all = [];

    /// Numbers, whole numbers (cut), vectors, rotations (the short way) and colours.
    public static Tween To<T>(object? target, Func<T> get, Action<T> set, T end, float seconds) =>
        new ValueTween<T>(target, get, set, end, seconds);

    /// Belongs to no object: test what you touch.
    public static Tween Call(float seconds, Action action) => new FreeTween(null, seconds, () => _ => { }).OnComplete(action);

    public static Sequence Sequence() => new();

    /// Complete: values jump to their ends and the callbacks that remain run at once. What these start is spared.
    public static void Kill(object target, bool complete = false)
    {
        for (int i = 0, count = all.Count; i < count; i++)
        {
            if (all[i] is Sequence sequence) sequence.KillParts(target, complete);
            else if (Equals(all[i].Target, target) && !all[i].IsPart) all[i].Kill(complete);
        }
    }

    /// Without completing them. Answers how many there were, calls included.
    public static int KillAll()
    {
        var killed = 0;
        for (int i = 0, count = all.Count; i < count; i++)
        {
            if (!all[i].Alive || all[i].IsPart) continue;
            all[i].Kill();
            killed++;
        }
        return killed;
    }

    internal static void Add(Tween tween) => all.Add(tween);

    /// Those that start meanwhile wait for the next frame.
    internal static void Step()
    {
        for (int i = 0, count = all.Count; i < count; i++)
        {
            var tween = all[i];
            if (!tween.Alive || tween.IsPart) continue;
            if (tween.HasLostTarget) tween.Drop();
            else if (!RaidPause.Holds(tween)) Step(tween);
        }
        all.RemoveAll(static tween => !tween.Alive || tween.IsPart);
    }

    static void Step(Tween tween)
    {
        try
        {
            tween.Advance(Clock.Delta);
        }
        catch (Exception e)
        {
            // It would fail again in every frame.
            tween.Drop();
            Log.Exception(e, tween.Target as Node ?? (tween.Target as Component)?.Node);
        }
    }
}
