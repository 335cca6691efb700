namespace Draskel.Lockstep;

/// <summary>A state or a group of states in the form in which it runs. It refers to other states by their index in <c>MachinePlan.States</c>.</summary>
internal sealed class State
{
    public required string Name { get; init; }
    public required string Label { get; init; }

    /// <summary>The way to this state: the groups around it, from the outermost one inwards, then the state itself.</summary>
    public required int[] Path { get; init; }

    /// <summary>The state in which a group starts. -1: this state is no group.</summary>
    public int FirstChild { get; set; } = -1;

    public LeafAction[] Enter { get; set; } = [];
    public LeafAction[] Tick { get; set; } = [];
    public LeafAction[] Exit { get; set; } = [];
    public Transition[] Next { get; set; } = [];

    /// <summary>All transitions out of the state, in the order in which they are tried: those of the whole state machine, those of the groups around the state,
    /// then its own.</summary>
    public Transition[] Transitions { get; set; } = [];

    public IEnumerable<LeafAction> Steps => Enter.Concat(Tick).Concat(Exit);
}

internal sealed record Transition(Condition If, int Target);

/// <summary>True if the event was raised for the agent since its last update.</summary>
internal sealed class EventPending(ulong bit) : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => (context.Events & bit) != 0;
}
