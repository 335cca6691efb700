namespace Draskel.Engine;

/// <summary>Calls methods of components after a delay, once or again and again.</summary>
static class DelayedCalls
{
    sealed class Call(Component owner, Action method, double due, float every)
    {
        public readonly Component Owner = owner;
        public readonly Action Method = method;
        public readonly float Every = every;
        public readonly long AskedIn = Clock.Frame;
        public double Due = due;
        public bool IsOver;
    }

    static readonly List<Call> calls = [];

    public static void Add(Component owner, Action method, float seconds, float every)
    {
        if (!owner.IsDead) calls.Add(new(owner, method, Clock.Now + seconds, every));
    }

    public static void Cancel(Action method)
    {
        for (var i = 0; i < calls.Count; i++)
            if (calls[i].Method.Equals(method)) calls[i].IsOver = true;
    }

    /// <summary>No call runs in the frame in which it was asked for.</summary>
    public static void Step()
    {
        for (int i = 0, count = calls.Count; i < count; i++)
        {
            if (RaidPause.Holds(calls[i].Owner)) calls[i].Due += Clock.Delta;
            else if (calls[i].AskedIn < Clock.Frame) Step(calls[i]);
        }
        calls.RemoveAll(static call => call.IsOver || call.Owner.IsDead);
    }

    public static void Reset() => calls.Clear();

    static void Step(Call call)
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
