namespace Draskel.Online;

/// <summary>Estimates how many raids this machine can run, by measuring how much processor time the present ones take. Raids that haven't begun yet count as if
/// they had. <c>used</c>: how much processor time this program has used so far, on all cores together.</summary>
internal sealed class RaidCapacity(int cores, Func<TimeSpan> used)
{
    /// <summary>How many raids a core carries, as long as too few have run here to measure it.</summary>
    private const int OnOneCore = 110;

    /// <summary>How many raids have to run for a measurement. With fewer, the program's other work would count for too much.</summary>
    private const int Fewest = 20;

    private static readonly TimeSpan Period = TimeSpan.FromSeconds(30);

    /// <summary>How long the runtime still compiles the program's methods after its start. Until then, raids seem to cost more than they do.</summary>
    private static readonly TimeSpan TimeToCompile = TimeSpan.FromMinutes(3);

    /// <summary>The part of the whole machine that one raid takes.</summary>
    private double _share = 1.0 / OnOneCore / cores;
    private TimeSpan _used, _since;

    public bool Allow(int raids) => raids * _share <= 1;

    /// <summary>Measures again every <c>Period</c>. Must be called often. <c>begun</c>: how many of the raids have run since the last measurement.</summary>
    public void Measure(int raids, int begun, TimeSpan now)
    {
        if (now - _since < Period) return;
        var before = _used;
        _used = used();
        if (now > TimeToCompile && begun >= Fewest && begun > raids * 0.8) _share = (_used - before) / (now - _since) / cores / raids;
        _since = now;
    }
}
