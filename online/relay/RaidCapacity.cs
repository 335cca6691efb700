namespace Draskel.Online;

/// How many raids this machine can carry, by what its present ones take. Those that have yet to begin count in full, though they take little.
/// `used`: for so long its cores, taken together, have worked for this program.
internal sealed class RaidCapacity(int cores, Func<TimeSpan> used)
{
    /// As long as too few have run here to know better, a core carries so many.
    private const int OnOneCore = 110;

    /// What else the program does would count for too much.
    private const int Fewest = 20;

    private static readonly TimeSpan Period = TimeSpan.FromSeconds(30);

    /// Until then a program still compiles itself, and raids seem dearer than they are.
    private static readonly TimeSpan TimeToCompile = TimeSpan.FromMinutes(3);

    /// Of all that the machine can do, for each raid.
    private double _share = 1.0 / OnOneCore / cores;
    private TimeSpan _used, _since;

    public bool Allow(int raids) => raids * _share <= 1;

    /// To be called all the time. `begun`: so many of the raids were there all the while.
    public void Measure(int raids, int begun, TimeSpan now)
    {
        if (now - _since < Period) return;
        var before = _used;
        _used = used();
        if (now > TimeToCompile && begun >= Fewest && begun > raids * 0.8) _share = (_used - before) / (now - _since) / cores / raids;
        _since = now;
    }
}
