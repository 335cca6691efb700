namespace Draskel.Lockstep;

/// <summary>What a game hands to the framework: its records, its systems, and how it reads what players send.</summary>
public abstract class SimulationDefinition
{
    public abstract Schema Schema { get; }

    public abstract CommandRegistry Commands { get; }

    /// <summary>The systems in the order in which every tick runs them. Called once a session.</summary>
    public abstract SystemBase[] CreateSystems(SessionConfig config);

    public abstract SessionConfig CreateConfig();

    public abstract PlayerData CreatePlayerData();

    /// <summary>The events that the game's agents know. State machines in designers' data can name them.</summary>
    public virtual AgentEvents AgentEvents => new();

    /// <summary>Whether a player's command is allowed now. Each tick checks its commands before its systems run, and no system sees a command that was
    /// refused.</summary>
    public virtual bool Accepts(Frame frame, PlayerHandle sender, Command command) => true;

    /// <summary>Whether a frame from another machine can be one of this session. Its entities and lists have been checked before.</summary>
    public virtual bool IsSound(Frame frame) => true;

    /// <summary>Stores a slot's input in the frame.</summary>
    public abstract void ApplyInput(Frame frame, int slot, PlayerInput input);
}
