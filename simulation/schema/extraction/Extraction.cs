namespace Draskel.Simulation;

/// <summary>A team's way out: a helicopter that has to be called, waited for and boarded.</summary>
[Component]
public partial struct Extraction
{
    public short TeamId;
    private readonly short _gap;
    public ExtractionState State;
    public HeapList<EntityHandle> ExtractedPlayers;   // in the order in which they boarded

    /// <summary>The characters of the team that are in the zone. Their times aren't used and stay 0.</summary>
    public HeapDictionary<EntityHandle, Fixed> PlayerTimeSpentInExtractionZonePairs;

    [Allowed(0, 3600)] public Fixed DelayBeforeLeaving;        // 0: it waits for ever
    [Allowed(0, 300)] public Fixed DelayBeforeReady;
    [WithoutRule] public Fixed DelayBeforeTriggerable;
    [WithoutRule] public Fixed DelayToCommitExtraction;
    [WithoutRule] public Fixed ElapsedTimeSinceClosed;
    public Fixed ElapsedTimeSinceReady;
    public Fixed ElapsedTimeSinceTriggered;
}

public enum ExtractionState
{
    Hidden,
    Waiting,     // for the call
    Triggered,   // on its way
    Ready,       // to be boarded
    Closed,
}

/// <summary>Calls the helicopter, or boards it once it is there.</summary>
[Command(40, Sender.Anybody)]
public partial class TriggerExtractionCommand
{
    public EntityHandle ExtractionEntity;
}

/// <summary>A team's extraction was placed.</summary>
[Event(159)] public partial class EventDraskelSpawned { public EntityHandle Draskel; public int TeamId; }

/// <summary>A character called the helicopter.</summary>
[Event(163)]
public partial class EventExtractionTriggered
{
    public EntityHandle ExtractionEntity;
    public EntityHandle PlayerEntity;
    public Extraction Extraction;
}

/// <summary>The helicopter can be boarded.</summary>
[Event(164)] public partial class EventExtractionReady { public EntityHandle ExtractionEntity; public Extraction Extraction; }

/// <summary>A character entered the zone around its team's exit.</summary>
[Event(165)]
public partial class EventPlayerEnteredExtractionZone
{
    public EntityHandle ExtractionEntity;
    public EntityHandle PlayerEntity;
    public Extraction Extraction;
}

/// <summary>A character left the zone around its team's exit.</summary>
[Event(166)]
public partial class EventPlayerExitedExtractionZone
{
    public EntityHandle ExtractionEntity;
    public EntityHandle PlayerEntity;
    public Extraction Extraction;
}

/// <summary>The state of a team's exit was set. It may be the state that the exit already had.</summary>
[Event(167)] public partial class EventExtractionChangedState { public EntityHandle ExtractionEntity; public ExtractionState State; }

[Event(168, Silent = true)] public partial class EventPlayerStartedCommittingExtraction { public EntityHandle PlayerEntity; }

[Event(169, Silent = true)]
public partial class EventPlayerCommittingExtraction
{
    public EntityHandle ExtractionEntity;
    public EntityHandle PlayerEntity;
    public Extraction Extraction;
}

/// <summary>A character boarded the helicopter, and so left the raid alive.</summary>
[Event(170)]
public partial class EventPlayerCommittedExtraction
{
    public EntityHandle ExtractionEntity;
    public EntityHandle PlayerEntity;
    public Extraction Extraction;
}

[Event(171, Silent = true)]
public partial class EventPlayerCancelledExtraction
{
    public EntityHandle ExtractionEntity;
    public EntityHandle PlayerEntity;
}

/// <summary>The exit is closed: the helicopter's time was up, or nobody of the team is left to board it.</summary>
[Event(172)]
public partial class EventExtractionClosed
{
    public EntityHandle ExtractionEntity;
    public Extraction Extraction;
    public Bool32 TimedOut;
}
