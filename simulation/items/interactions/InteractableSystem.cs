namespace Draskel.Simulation;

/// <summary>Lets characters use things, on request or by walking into them. All of it happens on verified frames.</summary>
public sealed class InteractableSystem : EntitySystem<Interactable>, IAdded<Container>, ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Container container)
    {
        container.Owner = entity;
        container.OpeningTimer = container.TimeToOpen;
    }

    public override void BeforeEntities(Frame frame)
    {
        if (!frame.IsVerified) return;

        foreach (var actor in frame.Each<PlayerLink>())
        {
            switch (frame.GetPlayerCommand(frame.Ref<PlayerLink>(actor).Player))
            {
                case StopInteractingCommand stop when frame.TryGet(stop.Interactable, out Interactable used) && used.User == actor:
                    frame.Ref<Interactable>(stop.Interactable).Stop(frame);
                    break;
                case InteractCommand use when frame.Has<Interactable>(use.Interactable):
                    if (frame.CanUse(actor, use.Interactable)) Use(frame, actor, use.Interactable);
                    else Refuse(frame, actor, frame.IsWalledOff(actor, use.Interactable) ? "A wall is in the way" : "");
                    break;
            }
        }
    }

    public override void Update(Frame frame, EntityHandle entity, ref Interactable interactable)
    {
        if (!frame.IsVerified || !interactable.IsInteractionOccurring || interactable.Config.Find(frame) is not { } config) return;

        // A box that was kicked always bursts, even if its user is dead or gone: it counts as open already, and nobody could kick it again.
        var needsUser = config.IsManual && !frame.Has<Container>(entity);
        if (needsUser && !(frame.CanGoOnUsing(interactable.User, entity) && config.IsOfUse(frame, interactable.User, entity)))
        {
            interactable.Stop(frame);
            return;
        }

        if (interactable.TimeSinceInteractionAnticipationStarted >= config.InteractionAnticipationDuration)
        {
            interactable.TimeSinceInteractionAnticipationStarted = 0;
            interactable.IsInteractionOccurring = false;
            interactable.Complete(frame, config, interactable.User, entity);
        }

        interactable.TimeSinceInteractionAnticipationStarted += frame.DeltaTime;
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        var entity = contact.Entity;
        var actor = contact.Other;
        if (!Concerns(frame, contact)) return;

        ref var interactable = ref frame.Ref<Interactable>(entity);
        if (interactable.Config.Find(frame) is not { } config) return;
        if (config.MaxInteractionsCount > 0 && interactable.InteractionsCount >= config.MaxInteractionsCount) return;
        if (!config.IsManual) interactable.Begin(frame, config, actor, entity);
        frame.Events.InteractableTriggerEnter(actor, entity);
    }

    public void OnTriggerExit3D(Frame frame, TriggerContact contact)
    {
        if (Concerns(frame, contact)) frame.Events.InteractableTriggerExit(contact.Other, contact.Entity);
    }

    private static void Use(Frame frame, EntityHandle actor, EntityHandle entity)
    {
        ref var interactable = ref frame.Ref<Interactable>(entity);
        if (interactable.Config.Find(frame) is not { } config || !config.IsOfUse(frame, actor, entity)) return;

        if (!config.CanBeUsedByMultipleActorsAtOnce && IsInUse(frame, entity, interactable))
        {
            // The user himself may ask again: on a slow connection, he doesn't see yet that it has worked, and one who comes back to the raid has no open box on his
            // screen any more. He is shown its content again, but this doesn't count as another opening.
            if (interactable.User != actor) Refuse(frame, actor, "Already in use by another player");
            else if (!interactable.IsInteractionOccurring) config.Interact(frame, actor, entity);
            return;
        }

        interactable.Begin(frame, config, actor, entity);
        if (!frame.Has<Container>(entity)) return;
        ref var container = ref frame.Ref<Container>(entity);
        if (container.AlreadyOpen || container.OpeningTimer > 0) return;
        container.AlreadyOpen = true;
        frame.Events.ContainerOpened(entity);
    }

    /// <summary>Tells a player that he can't use the thing. <c>reason</c>: what he is shown. Empty: he is shown nothing, for example because he is too far away
    /// or his hands aren't free.</summary>
    private static void Refuse(Frame frame, EntityHandle actor, string reason) =>
        frame.Events.CantInteract(reason, frame.TryGet(actor, out Transform3D here) ? here.Position : default, actor);

    /// <summary>Whether a character still uses the thing. A container is free again when its user has gone away or lost the connection: otherwise, a mate would
    /// have to wait for a minute. A user that has left the raid doesn't count.</summary>
    private static bool IsInUse(Frame frame, EntityHandle entity, in Interactable interactable)
    {
        if (!frame.Exists(interactable.User)) return false;
        return interactable.IsInteractionOccurring
            || (frame.IsLookingInto(interactable.User, entity) && frame.IsHeard(interactable.User));
    }

    private static bool Concerns(Frame frame, TriggerContact contact) =>
        frame.IsVerified && frame.Global.Playing && frame.Has<Interactable>(contact.Entity) && frame.Has<PlayerCharacter>(contact.Other);
}
