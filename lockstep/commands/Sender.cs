namespace Draskel.Lockstep;

/// <summary>In which sessions players may send a kind of command. The game checks this in <c>SimulationDefinition.Accepts</c>.</summary>
public enum Sender
{
    /// <summary>Every player may send the command. The system that handles it decides what the command may change: mostly only what belongs to the
    /// sender.</summary>
    Anybody,

    /// <summary>The command only counts in the headquarters, and in sessions that no other player can join.</summary>
    Headquarters,

    /// <summary>The command only counts in sessions that no other player can join. Examples are the commands of testers' tools, and the one that pauses the
    /// raid.</summary>
    Alone,
}
