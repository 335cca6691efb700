namespace Draskel.Lockstep;

[Flags]
public enum EventFlags { None = 0, Synced = 1, Server = 2, Client = 4 }

/// <summary>Notifies the client of something that happened in the raid. The object is reused after its handlers have returned: a handler that needs its values
/// later has to copy them.</summary>
public abstract class EventBase(int id, EventFlags flags)
{
    public int Id { get; } = id;
    public EventFlags Flags { get; } = flags;

    /// <summary>The tick in which the event was raised.</summary>
    public int Tick { get; internal set; }

    /// <summary>The session that delivers the event. Its frames show the newest state, not that of the event's tick.</summary>
    public Game Game { get; internal set; } = null!;

    /// <summary>The pool to which the object returns after its use.</summary>
    internal Stack<EventBase>? Pool { get; init; }
}
