namespace Draskel.Lockstep;

/// <summary>A state or group as it runs. Numbers stand for names: each is a state's place in <c>MachinePlan.States</c>.</summary>
internal sealed class State
{
    public required string Name { get; init; }
    public required string Label { get; init; }

    /// <summary>From the outermost group down to the state itself.</summary>
    public required int[] Path { get; init; }

    /// <summary>Where a group starts; -1 for a state that is no group.</summary>
    public int FirstChild { get; set; } = -1;

    public LeafAction[] Enter { get; set; } = [];
    public LeafAction[] Tick { get; set; } = [];
    public LeafAction[] Exit { get; set; } = [];
    public Transition[] Next { get; set; } = [];

    /// <summary>All transitions out of the state, in the order in which they are tried: the machine's, those of the groups around it, its own.</summary>
    public Transition[] Transitions { get; set; } = [];

    public IEnumerable<LeafAction> Steps => Enter.Concat(Tick).Concat(Exit);
}

internal sealed record Transition(Condition If, int Target);

/// <summary>The event was raised for the agent since its last turn.</summary>
internal sealed class EventPending(ulong bit) : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => (context.Events & bit) != 0;
}
