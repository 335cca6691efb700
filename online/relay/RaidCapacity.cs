namespace Draskel.Online;

/// How many raids this machine can carry, measured by what its present ones take. Those that have yet to begin count in full, though they take little. `used`:
/// how long this program has kept processor cores busy so far, all added up.
internal sealed class RaidCapacity(int cores, Func<TimeSpan> used)
{
    /// How many raids a core carries, as long as too few have run here to measure it.
    private const int OnOneCore = 110;

    /// How many raids have to run for a measurement. With fewer, the program's other work would count for too much.
    private const int Fewest = 20;

    private static readonly TimeSpan Period = TimeSpan.FromSeconds(30);

    /// For how long a program still compiles itself after its start. Until then, raids seem dearer than they are.
    private static readonly TimeSpan TimeToCompile = TimeSpan.FromMinutes(3);

    /// The part of the whole machine that one raid takes.
    private double _share = 1.0 / OnOneCore / cores;
    private TimeSpan _used, _since;

    public bool Allow(int raids) => raids * _share <= 1;

    /// Must be called all the time. `begun`: how many of the raids have run since the last measurement.
    public void Measure(int raids, int begun, TimeSpan now)
    {
        if (now - _since < Period) return;
        var before = _used;
        _used = used();
        if (now > TimeToCompile && begun >= Fewest && begun > raids * 0.8) _share = (_used - before) / (now - _since) / cores / raids;
        _since = now;
    }
}
