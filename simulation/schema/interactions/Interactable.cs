namespace Draskel.Simulation;

/// <summary>Something that a character can use: a station, a box, a mate who lies on the ground.</summary>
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

/// <summary>Part of a raid's content: things to use, and where they stand.</summary>
[Command(31, Sender.Alone)]
public partial class SpawnInteractableCommand
{
    public AssetRefMapAsset Map;
    public SpawnData<AssetGuid>[] InteractableData = [];
}

/// <summary>A player's or bot's character came near the entity.</summary>
[Event(191)] public partial class EventInteractableTriggerEnter { public EntityHandle Actor; public EntityHandle Entity; }

/// <summary>A player's or bot's character is no longer near the entity.</summary>
[Event(192)] public partial class EventInteractableTriggerExit { public EntityHandle Actor; public EntityHandle Entity; }

/// <summary>A character can't use a thing or change its equipment now. <c>Reason</c> is shown to the character's player. Empty: nothing is shown.</summary>
[Event(193)] public partial class EventCantInteract { public string Reason = ""; public FixedVector3 Position; public EntityHandle Actor; }

/// <summary>The actor begins to use the entity, which takes a moment.</summary>
[Event(194)] public partial class EventInteractionAnticipationStarted { public EntityHandle Actor; public EntityHandle Entity; }

/// <summary>The actor used the entity.</summary>
[Event(195)] public partial class EventInteraction { public EntityHandle Actor; public EntityHandle Entity; }

/// <summary>The actor stopped using a thing, was interrupted, or has left a box to open by itself.</summary>
[Event(196)] public partial class EventInteractionEnded { public EntityHandle Actor; }
