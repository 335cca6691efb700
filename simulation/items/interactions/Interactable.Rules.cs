namespace Draskel.Simulation;

public partial struct Interactable
{
    /// <summary>Uses the thing at once, or starts a use that takes time.</summary>
    internal void Begin(Frame frame, InteractableConfig config, EntityHandle actor, EntityHandle entity)
    {
        User = actor;
        if (config.InteractionAnticipationDuration <= 0)
        {
            Complete(frame, config, actor, entity);
            return;
        }

        config.InteractionAnticipation(frame, actor, entity);
        frame.Events.InteractionAnticipationStarted(actor, entity);
        IsInteractionOccurring = true;
    }

    internal void Complete(Frame frame, InteractableConfig config, EntityHandle actor, EntityHandle entity)
    {
        config.Interact(frame, actor, entity);
        frame.Events.Interaction(actor, entity);
        InteractionsCount++;
    }

    /// <summary>Ends the use, so that other characters can use the thing.</summary>
    internal void Stop(Frame frame)
    {
        frame.Events.InteractionEnded(User);
        User = EntityHandle.None;
        IsInteractionOccurring = false;
        TimeSinceInteractionAnticipationStarted = 0;
    }
}
