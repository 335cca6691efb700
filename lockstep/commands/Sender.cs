namespace Draskel.Lockstep;

/// <summary>Which players may send a kind of command. The game checks it in <c>GameDefinition.Accepts</c>.</summary>
public enum Sender
{
    /// <summary>Every player may send the command. The system that handles it decides what it may change: mostly only things of the sender.</summary>
    Anybody,

    /// <summary>The command only counts in the headquarters, and in sessions that no other player can join.</summary>
    Headquarters,

    /// <summary>The command only counts in sessions that no other player can join. For testers' tools, and for commands that stop the game's world.</summary>
    Alone,
}
