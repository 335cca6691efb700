namespace Draskel.Lockstep;

[Flags]
public enum EventFlags { None = 0, Synced = 1, Server = 2, Client = 4 }

/// <summary>A notice from the raid. The object is used again after its handlers returned: a handler that needs its values later copies them.</summary>
public abstract class EventBase(int id, EventFlags flags)
{
    public int Id { get; } = id;
    public EventFlags Flags { get; } = flags;

    /// <summary>The tick that raised it.</summary>
    public int Tick { get; internal set; }

    /// <summary>The session that delivers it: frames read through it show the newest state.</summary>
    public Game Game { get; internal set; } = null!;

    /// <summary>Where the object rests between its uses.</summary>
    internal Stack<EventBase>? Pool { get; init; }
}
