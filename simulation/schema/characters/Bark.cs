namespace Draskel.Simulation;

/// <summary>What a player can call out to the others.</summary>
public enum BarkType
{
    AFFIRMATIVE, NEGATIVE, GROUP_UP, WHITE_FLAG, HELP, LOVE, DANGER, NEED_MORE_LOOT, NEED_HEALING, TAKE_THIS, LETS_DRASKEL,
}

[Command(50, Sender.Anybody)]
public partial class BarkCommand
{
    public EntityHandle Source;
    public BarkType Type;
}

/// <summary>A player called something out.</summary>
[Event(92)] public partial class EventPlayerBarked { public EntityHandle Source; public BarkType BarkType; }
