namespace Draskel.Simulation;

/// Something that a character can use: a station, a box, a mate who lies on the ground.
[Component]
public partial struct Interactable
{
    public int InteractionsCount;
    public Bool32 IsInteractionOccurring;
    public AssetRefInteractableConfig Config;
    public EntityHandle User;
    public Fixed TimeSinceInteractionAnticipationStarted;
    public Fixed TimeSinceInteractionStarted;
}

[AssetReference(typeof(InteractableConfig))] public partial struct AssetRefInteractableConfig;

[Command(9, Sender.Anybody)]
public partial class InteractCommand
{
    public EntityHandle Interactable;
}

[Command(10, Sender.Anybody)]
public partial class StopInteractingCommand
{
    public EntityHandle Interactable;
}

/// Part of a raid's content: things to use, and where they stand.
[Command(31, Sender.Alone)]
public partial class SpawnInteractableCommand
{
    public AssetRefMapAsset Map;
    public SpawnData<AssetGuid>[] InteractableData = [];
}

/// A player's character is near enough to use the entity.
[Event(191)] public partial class EventInteractableTriggerEnter { public EntityHandle Actor; public EntityHandle Entity; }

/// The character went away again.
[Event(192)] public partial class EventInteractableTriggerExit { public EntityHandle Actor; public EntityHandle Entity; }

/// A character can't use something now, because another one does, for example. `reason` is shown to its player, unless it is empty.
[Event(193)] public partial class EventCantInteract { public string reason = ""; public FixedVector3 position; public EntityHandle actor; }

/// The actor begins to use the entity, which takes a moment.
[Event(194)] public partial class EventInteractionAnticipationStarted { public EntityHandle Actor; public EntityHandle Entity; }

/// The actor used the entity.
[Event(195)] public partial class EventInteraction { public EntityHandle Actor; public EntityHandle Entity; }

/// The actor is done, or stopped.
[Event(196)] public partial class EventInteractionEnded { public EntityHandle Actor; }
