namespace Draskel.Engine;

/// <summary>Changes values over time. Tweens also run on inactive nodes, and end without callbacks when their node is destroyed.</summary>
public static class Tweens
{
    private static readonly List<Tween> All = [];

    /// <summary>Takes a value to its end. It may be a float, an int (rounded towards 0), a vector, a rotation (which goes the short way) or a colour.</summary>
    public static Tween To<T>(object? target, Func<T> get, Action<T> set, T end, float seconds) =>
        new ValueTween<T>(target, get, set, end, seconds);

    /// <summary>Calls <c>action</c> after some seconds. The call belongs to no object, so <c>action</c> must test whether the objects that it uses still
    /// exist.</summary>
    public static Tween Call(float seconds, Action action) => new CallbackTween(null, seconds, () => _ => { }).OnComplete(action);

    public static Sequence Sequence() => new();

    /// <summary>Kills the tweens of an object. In a sequence, only those that are moving are killed. <c>complete</c>: values jump to their ends, and the
    /// callbacks that remain run at once. Tweens that the callbacks start aren't killed.</summary>
    public static void Kill(object target, bool complete = false)
    {
        for (int i = 0, count = All.Count; i < count; i++)
        {
            if (All[i] is Sequence sequence) sequence.KillParts(target, complete);
            else if (Equals(All[i].Target, target) && !All[i].IsPart) All[i].Kill(complete);
        }
    }

    /// <summary>Kills all tweens without completing them, and returns how many there were. Delayed calls count, too, and a sequence counts as one.</summary>
    public static int KillAll()
    {
        var killed = 0;
        for (int i = 0, count = All.Count; i < count; i++)
        {
            if (!All[i].Alive || All[i].IsPart) continue;
            All[i].Kill();
            killed++;
        }
        return killed;
    }

    internal static void Add(Tween tween) => All.Add(tween);

    /// <summary>Tweens that start while this runs wait for the next frame.</summary>
    internal static void Step()
    {
        for (int i = 0, count = All.Count; i < count; i++)
        {
            var tween = All[i];
            if (!tween.Alive || tween.IsPart) continue;
            if (tween.HasLostTarget) tween.Drop();
            else if (!RaidPause.Holds(tween)) Step(tween);
        }
        All.RemoveAll(static tween => !tween.Alive || tween.IsPart);
    }

    private static void Step(Tween tween)
    {
        try
        {
            tween.Advance(Clock.Delta);
        }
        catch (Exception e)
        {
            // Drops a tween that has failed, because it would fail again in every frame.
            tween.Drop();
            Log.Exception(e, tween.Target as Node ?? (tween.Target as Component)?.Node);
        }
    }
}
