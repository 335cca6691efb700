namespace Draskel.Engine;

/// <summary>Calls methods of components after a delay, once or again and again.</summary>
internal static class DelayedCalls
{
    private sealed class Call(Component owner, Action method, double due, float every)
    {
        public readonly Component Owner = owner;
        public readonly Action Method = method;
        public readonly float Every = every;
        public readonly long AskedIn = Clock.Frame;
        public double Due = due;
        public bool IsOver;
    }

    private static readonly List<Call> Calls = [];

    public static void Add(Component owner, Action method, float seconds, float every)
    {
        if (!owner.IsDead) Calls.Add(new(owner, method, Clock.Now + seconds, every));
    }

    public static void Cancel(Action method)
    {
        for (var i = 0; i < Calls.Count; i++)
            if (Calls[i].Method.Equals(method)) Calls[i].IsOver = true;
    }

    /// <summary>No call runs in the frame in which it was asked for.</summary>
    public static void Step()
    {
        for (int i = 0, count = Calls.Count; i < count; i++)
        {
            if (RaidPause.Holds(Calls[i].Owner)) Calls[i].Due += Clock.Delta;
            else if (Calls[i].AskedIn < Clock.Frame) Step(Calls[i]);
        }
        Calls.RemoveAll(static call => call.IsOver || call.Owner.IsDead);
    }

    public static void Reset() => Calls.Clear();

    private static void Step(Call call)
    {
        while (!call.IsOver && !call.Owner.IsDead && call.Due <= Clock.Now)
        {
            if (call.Every > 0) call.Due += call.Every;
            else call.IsOver = true;
            try { call.Method(); }
            catch (Exception e) { Log.Exception(e, call.Owner.Node); }
        }
    }
}
