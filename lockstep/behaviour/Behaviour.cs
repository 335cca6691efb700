using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>What a frame remembers of an agent's state machine, above all the current state.</summary>
[Record]
[StructLayout(LayoutKind.Sequential)]
public partial struct AgentState
{
    public AssetGuid Root;
    public AssetGuid Config;

    /// <summary>The events that were raised for the agent since its last update, a bit each.</summary>
    public ulong PendingEvents;
    public Fixed TimeInState;

    /// <summary>The current state's index in <c>MachinePlan.States</c>, plus one. 0: the agent is in no state.</summary>
    public int StatePlusOne;
    private readonly int _gap;
}

/// <summary>The component by which a game gives an entity a state machine.</summary>
public interface IAgent<TSelf> : IComponent<TSelf> where TSelf : unmanaged, IAgent<TSelf>
{
    static abstract ref AgentState State(ref TSelf agent);
}

/// <summary>Runs the state machines of agents. An event doesn't run the state machine at once: it waits for the agent's next <c>Update</c>.</summary>
public static class Behaviour<TAgent> where TAgent : unmanaged, IAgent<TAgent>
{
    /// <summary>Puts the agent into its initial state. Runs the <c>Enter</c> steps of the groups around that state, the outermost first, then those of the
    /// state itself. Does nothing for an entity without a state machine.</summary>
    public static void Start(Frame frame, EntityHandle entity)
    {
        if (PlanOf(frame, entity) is not { Initial: >= 0 } plan) return;
        Enter(frame, entity, plan, plan.Initial, shared: 0, ContextOf(frame, entity));
    }

    /// <summary>Runs the agent's state machine for one tick: it takes at most one transition, then runs the <c>Tick</c> steps of the groups around the agent's
    /// state and those of the state itself.</summary>
    public static void Update(Frame frame, EntityHandle entity)
    {
        if (PlanOf(frame, entity) is not { } plan) return;
        ref var state = ref TAgent.State(ref frame.Ref<TAgent>(entity));
        if (state.StatePlusOne == 0) return;

        state.TimeInState += frame.DeltaTime;
        var context = ContextOf(frame, entity) with { Events = state.PendingEvents };
        state.PendingEvents = 0;

        var current = state.StatePlusOne - 1;
        foreach (var transition in plan.States[current].Transitions)
        {
            if (!transition.If.Test(frame, entity, ref context)) continue;
            if (!Change(frame, entity, plan, current, transition.Target, context)) return;
            break;
        }

        var path = plan.States[TAgent.State(ref frame.Ref<TAgent>(entity)).StatePlusOne - 1].Path;
        foreach (var place in path)
        {
            if (!Run(frame, entity, plan.States[place].Tick, context)) return;
        }
    }

    /// <summary>Raises an event for an agent, which sees it in its next <c>Update</c>. Does nothing for an entity that is no agent.</summary>
    public static void Raise(Frame frame, EntityHandle entity, string name)
    {
        if (!frame.Has<TAgent>(entity)) return;
        TAgent.State(ref frame.Ref<TAgent>(entity)).PendingEvents |= frame.Context.Assets.AgentEvents.Bit(name);
    }

    /// <summary>The current state's label, by which other code sees what the agent is doing. Empty: it has no state, or the state has no label.</summary>
    public static string Label(Frame frame, EntityHandle entity) => Current(frame, entity)?.Label ?? "";

    /// <summary>The current state's own name. Empty: the agent has no state.</summary>
    public static string StateName(Frame frame, EntityHandle entity) => Current(frame, entity)?.Name ?? "";

    /// <summary>Finds a step of this kind in the agent's current state or in the groups around it, to read the values that the designer gave it. Null: there is
    /// none.</summary>
    public static T? Find<T>(Frame frame, EntityHandle entity) where T : LeafAction =>
        PlanOf(frame, entity) is { } plan && Current(frame, entity) is { } state
            ? state.Path.Reverse().SelectMany(place => plan.States[place].Steps).OfType<T>().FirstOrDefault()
            : null;

    public static bool IsInInitialState(Frame frame, EntityHandle entity) =>
        PlanOf(frame, entity) is { Initial: >= 0 } plan && Current(frame, entity) is { } state
        && state == plan.States[Innermost(plan, plan.Initial)];

    private static State? Current(Frame frame, EntityHandle entity)
    {
        if (PlanOf(frame, entity) is not { } plan) return null;
        var place = TAgent.State(ref frame.Ref<TAgent>(entity)).StatePlusOne - 1;
        return place < 0 ? null : plan.States[place];
    }

    private static MachinePlan? PlanOf(Frame frame, EntityHandle entity) =>
        frame.Has<TAgent>(entity) ? frame.FindAsset<StateMachine>(TAgent.State(ref frame.Ref<TAgent>(entity)).Root)?.Plan : null;

    private static AgentContext ContextOf(Frame frame, EntityHandle entity) =>
        new(frame.FindAsset<AgentConfig>(TAgent.State(ref frame.Ref<TAgent>(entity)).Config));

    /// <summary>Moves an agent to another state. False: a step that ran on leaving or entering has destroyed the agent, or moved it to yet another
    /// state.</summary>
    private static bool Change(Frame frame, EntityHandle entity, MachinePlan plan, int from, int target, AgentContext context)
    {
        var old = plan.States[from].Path;
        var goal = plan.States[target].Path;
        var shared = 0;
        while (shared < goal.Length - 1 && shared < old.Length && old[shared] == goal[shared]) shared++;

        for (var i = old.Length - 1; i >= shared; i--)
        {
            if (!Run(frame, entity, plan.States[old[i]].Exit, context)) return false;
        }

        return Enter(frame, entity, plan, target, shared, context);
    }

    private static bool Enter(Frame frame, EntityHandle entity, MachinePlan plan, int target, int shared, AgentContext context)
    {
        var place = Innermost(plan, target);
        ref var state = ref TAgent.State(ref frame.Ref<TAgent>(entity));
        state.StatePlusOne = place + 1;
        state.TimeInState = 0;

        var path = plan.States[place].Path;
        for (var i = shared; i < path.Length; i++)
        {
            if (!Run(frame, entity, plan.States[path[i]].Enter, context)) return false;
        }

        return true;
    }

    private static int Innermost(MachinePlan plan, int place)
    {
        while (plan.States[place].FirstChild >= 0) place = plan.States[place].FirstChild;
        return place;
    }

    /// <summary>Runs steps in order. False: a step has destroyed the agent or moved it to another state, and the steps after it weren't run.</summary>
    private static bool Run(Frame frame, EntityHandle entity, LeafAction[] steps, AgentContext context)
    {
        var before = TAgent.State(ref frame.Ref<TAgent>(entity)).StatePlusOne;
        foreach (var step in steps)
        {
            step.Run(frame, entity, ref context);
            if (!frame.Has<TAgent>(entity) || TAgent.State(ref frame.Ref<TAgent>(entity)).StatePlusOne != before) return false;
        }

        return true;
    }
}
