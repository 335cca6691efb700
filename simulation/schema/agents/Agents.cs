namespace Draskel.Simulation;

/// <summary>Thinks by itself: an enemy, a bot or a companion that a state machine drives.</summary>
[Component]
public partial struct HFSMAgent : IAgent<HFSMAgent>
{
    public AgentState State;

    static ref AgentState IAgent<HFSMAgent>.State(ref HFSMAgent agent) => ref agent.State;
}

// Components for other AI techniques. No entity uses them: they only keep their places in the order of components.

[Component] public partial struct AIBlackboardComponent;
[Component] public partial struct BTAgent;
[Component] public partial struct CompoundBTAgent;
[Component] public partial struct GOAPAgent;
[Component] public partial struct UTAgent;
