namespace Draskel.Simulation;

/// <summary>What happens when a character uses a thing. Each subclass is a kind of use.</summary>
[AssetFolder("interactables"), ByName]
public abstract class InteractableConfig : Asset
{
    /// <summary>True: used on request. False: used by walking into it.</summary>
    public bool IsManual { get; init; }
    public bool CanBeUsedByMultipleActorsAtOnce { get; init; }

    /// <summary>How often it works by being walked into. 0 or less: always.</summary>
    [Allowed(-1, 1000)] public int MaxInteractionsCount { get; init; } = -1;

    /// <summary>Seconds from the request to the use.</summary>
    [Allowed(0, 60)] public Fixed InteractionAnticipationDuration { get; init; }

    /// <summary>Not used: <c>InteractionAnticipationDuration</c> alone says how long a use takes.</summary>
    [WithoutRule] public Fixed InteractionDuration { get; init; }

    /// <summary>Whether there is anything to do for this character now.</summary>
    public virtual bool IsOfUse(Frame frame, EntityHandle actor, EntityHandle entity) => true;

    public virtual void InteractionAnticipation(Frame frame, EntityHandle actor, EntityHandle entity) { }

    public abstract void Interact(Frame frame, EntityHandle actor, EntityHandle entity);
}
