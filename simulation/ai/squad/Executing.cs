/*
 * Lets a bot go to an opponent it can execute and finish him off. The move, the action and the
 * condition all search with `Teammates.FindExecutable`, but each with its own `Threshold`, so they
 * can disagree about a victim. `ExecutePlayer` and `StopExecutingEnemy` share
 * `TimeSinceStartedExecuting` in `PlayerCharacter`: zero means that the attempt is still open.
 */
namespace Draskel.Simulation;

public sealed class MoveTowardNearestExecutablePlayer : MoveTowardGoal
{
    [Allowed(0, 1000)] public Param<Fixed> Threshold;

    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal) =>
        TryGetPlace(frame, Teammates.FindExecutable(frame, entity, Threshold.Resolve(context)), out goal);
}

/// <summary>Finishes off the nearest opponent on the ground. The bot tries it once, and again only after <c>StopExecutingEnemy</c>.</summary>
public sealed class ExecutePlayer : LeafAction
{
    [Allowed(0, 1000)] public Param<Fixed> Threshold;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<PlayerCharacter>(entity)) return;
        // A run that finds no victim uses up the attempt, too, since the time is added below in
        // either case. With ticks of 0.02 seconds the value is 0 in the first run and 0.02 in the
        // second, which skips the search.
        if (frame.Ref<PlayerCharacter>(entity).TimeSinceStartedExecuting == 0)
        {
            var victim = Teammates.FindExecutable(frame, entity, Threshold.Resolve(context));
            if (frame.Has<Interactable>(victim) && frame.Ref<Interactable>(victim).Config.Find(frame) is { } config)
                Begin(frame, entity, victim, config);
        }

        frame.Ref<PlayerCharacter>(entity).TimeSinceStartedExecuting += frame.DeltaTime;
    }

    private static void Begin(Frame frame, EntityHandle entity, EntityHandle victim, InteractableConfig config)
    {
        ref var interactable = ref frame.Ref<Interactable>(victim);
        interactable.User = entity;
        interactable.InteractionsCount++;
        frame.Events.Interaction(entity, victim);
        // Whoever joins while the interaction runs replaces `User` and is counted, but doesn't
        // become the victim's damage source.
        if (!interactable.IsInteractionOccurring)
        {
            interactable.IsInteractionOccurring = true;
            if (frame.Has<PlayerCharacter>(victim)) frame.Ref<PlayerCharacter>(victim).LastDamageSource = entity;
        }

        // Comes last, so that the config finds the user, the count and the flag already set.
        config.Interact(frame, entity, victim);
    }
}

public sealed class StopExecutingEnemy : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<PlayerCharacter>(entity)) frame.Ref<PlayerCharacter>(entity).TimeSinceStartedExecuting = 0;
    }
}

public sealed class IsNearExecutableEnemy : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> Threshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Teammates.FindExecutable(frame, entity, Threshold.Resolve(context)).IsNone;
}
