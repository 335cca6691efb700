namespace Draskel.Simulation;

/// What happens when a character uses a thing. Each subclass is a kind of use.
[AssetFolder("interactables"), ByName]
public abstract class InteractableConfig : Asset
{
    /// True: used on request. False: used by walking into it.
    public bool IsManual { get; init; }
    public bool CanBeUsedByMultipleActorsAtOnce { get; init; }

    /// How often it works by being walked into. 0 or less: always.
    [Allowed(-1, 1000)] public int MaxInteractionsCount { get; init; } = -1;

    /// Seconds from the request to the use.
    [Allowed(0, 60)] public Fixed InteractionAnticipationDuration { get; init; }

    /// Without effect: a use takes no time.
    [WithoutRule] public Fixed InteractionDuration { get; init; }

    /// Whether there is anything to do for this character now.
    public virtual bool IsOfUse(Frame frame, EntityHandle actor, EntityHandle entity) => true;

    public virtual void InteractionAnticipation(Frame frame, EntityHandle actor, EntityHandle entity) { }

    public abstract void Interact(Frame frame, EntityHandle actor, EntityHandle entity);
}
