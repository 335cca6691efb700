namespace Draskel.Lockstep;

public enum LogLevel { Info, Warning, Error }

/// <summary>The simulation's log, for engineers. A line that comes again and again is written once a second at most.</summary>
public sealed class SimulationLog
{
    private readonly Dictionary<string, int> _lastTick = [];
    private readonly HashSet<string> _told = [];

    /// <summary>Called with each line. Null: nothing is logged.</summary>
    public Action<LogLevel, string>? Written { get; set; }

    /// <summary>The tick that is running now, to find out when a repeated line may be written again.</summary>
    internal int Tick { get; set; }

    public void Info(string line) => Write(LogLevel.Info, line);
    public void Warning(string line) => Write(LogLevel.Warning, line);
    public void Error(string line) => Write(LogLevel.Error, line);

    /// <summary>Logs an error once, for what would fail in the same way in every tick.</summary>
    public void ErrorOnce(string about, Exception error)
    {
        if (_told.Add(about)) Written?.Invoke(LogLevel.Error, $"{about} failed: {error}");
    }

    private void Write(LogLevel level, string line)
    {
        if (Written == null) return;
        if (_lastTick.TryGetValue(line, out var last) && Math.Abs(Tick - last) < 60) return;
        if (_lastTick.Count > 1000) _lastTick.Clear();
        _lastTick[line] = Tick;
        Written(level, line);
    }
}
