namespace Draskel.Lockstep;

/// <summary>The names of the events that agents know. Each has a bit of its own, in ordinal order of the names, the same on every peer.</summary>
public sealed class AgentEvents
{
    private readonly string[] _names;

    public AgentEvents(params string[] names)
    {
        _names = [.. names.Order(StringComparer.Ordinal)];
        if (names.Length > 64) throw new ArgumentException("An agent can't be told more than 64 kinds of events.");
    }

    public IReadOnlyList<string> Names => _names;

    /// <summary>The bit of the event with this name. 0: agents know no such event.</summary>
    public ulong Bit(string name)
    {
        var index = Array.BinarySearch(_names, name, StringComparer.Ordinal);
        return index < 0 ? 0 : 1UL << index;
    }
}
