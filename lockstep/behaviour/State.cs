namespace Draskel.Lockstep;

/// A state or group as it runs. Numbers stand for names: each is a state's place in `MachinePlan.States`.
internal sealed class State
{
    public required string Name { get; init; }
    public required string Label { get; init; }

    /// From the outermost group down to the state itself.
    public required int[] Path { get; init; }

    /// Where a group starts; -1 for a state that is no group.
    public int FirstChild { get; set; } = -1;

    public LeafAction[] Enter { get; set; } = [];
    public LeafAction[] Tick { get; set; } = [];
    public LeafAction[] Exit { get; set; } = [];
    public Transition[] Next { get; set; } = [];

    /// All transitions out of the state, in the order in which they are tried: the machine's, those of the groups around it, its own.
    public Transition[] Transitions { get; set; } = [];

    public IEnumerable<LeafAction> Steps => Enter.Concat(Tick).Concat(Exit);
}

internal sealed record Transition(Condition If, int Target);

/// The event was raised for the agent since its last turn.
internal sealed class EventPending(ulong bit) : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => (context.Events & bit) != 0;
}
