namespace Draskel.Simulation;

/// <summary>What a player can call out to the others.</summary>
public enum BarkType
{
    Affirmative, Negative, GroupUp, WhiteFlag, Help, Love, Danger, NeedMoreLoot, NeedHealing, TakeThis, LetsDraskel,
}

[Command(50, Sender.Anybody)]
public partial class BarkCommand
{
    public EntityHandle Source;
    public BarkType Type;
}

/// <summary>A player called something out.</summary>
[Event(92)] public partial class EventPlayerBarked { public EntityHandle Source; public BarkType BarkType; }
