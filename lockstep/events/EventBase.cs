namespace Draskel.Lockstep;

[Flags]
public enum EventFlags { None = 0, Synced = 1, Server = 2, Client = 4 }

/// A notice from the raid. The object is used again after its handlers returned: a handler that needs its values later copies them.
public abstract class EventBase(int id, EventFlags flags)
{
    public int Id { get; } = id;
    public EventFlags Flags { get; } = flags;

    /// The tick that raised it.
    public int Tick { get; internal set; }

    /// The session that delivers it: frames read through it show the newest state.
    public Game Game { get; internal set; } = null!;

    /// Where the object rests between its uses.
    internal Stack<EventBase>? Pool { get; init; }
}
