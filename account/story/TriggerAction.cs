namespace Draskel.Accounts;

/// <summary>Something that happens at a moment of the game, if all requirements are met then.</summary>
public abstract class TriggerAction : IChecked
{
    public enum TriggerKind
    {
        /// <summary>The raid begins. If the raid already runs when the map is loaded, the action is triggered at once.</summary>
        OnMapLoad = 0,
        OnStart = 1,
        OnActivation = 2,

        // The player's own character enters or leaves `Volume`. Others don't count.
        OnVolumeEnter = 3,
        OnVolumeExit = 4,

        /// <summary>Nothing in the game triggers the action by itself. It starts only if code calls <c>StoryTrigger.CheckIfCanAction</c>.</summary>
        OnManualCheck = 5,

        /// <summary>The requirements are checked again and again, until they are met.</summary>
        OnUpdate = 6,
    }

    public TriggerKind TypeTrigger { get; init; } = TriggerKind.OnManualCheck;

    /// <summary>The area of the map that the player has to enter or leave.</summary>
    public string Volume { get; init; } = "";

    // Seconds. `DelayCheck`: from the trigger until the requirements are checked. `DelayStart`: from then until the action. `DelayCheckUpdateAction`:
    // between two checks for `OnUpdate`.
    public float DelayCheck { get; init; }
    public float DelayStart { get; init; }
    public float DelayCheckUpdateAction { get; init; } = 1;
    public bool IsOneTime { get; init; }
    public Requirement[] Requirements { get; init; } = [];

    public virtual void Check(CheckReport report)
    {
        if (TypeTrigger is not (TriggerKind.OnVolumeEnter or TriggerKind.OnVolumeExit)) return;
        if (!report.Assets.All.OfType<MapDefinition>().Any(map => map.Triggers.Any(box => box.Name == Volume)))
            report.Problem(nameof(Volume), $"is \"{Volume}\", which no map has among its triggers.");
    }
}

/// <summary>Shows dialogues. The first of them ends the dialogue that was shown before.</summary>
public sealed class TriggerDialogue : TriggerAction
{
    public required Dialogue[] Dialogue { get; init; }
}

public sealed class TriggerEvent : TriggerAction
{
    public required string[] EventStart { get; init; }

    /// <summary>Seconds from the calls of <c>EventStart</c> to those of <c>EventEnd</c>.</summary>
    public float DelayEnd { get; init; }
    public string[] EventEnd { get; init; } = [];

    public override void Check(CheckReport report)
    {
        base.Check(report);
        StoryCall.Check(report, nameof(EventStart), EventStart);
        StoryCall.Check(report, nameof(EventEnd), EventEnd);
    }
}

public sealed class TriggerMission : TriggerAction
{
    public required AssetRefMissionScriptable Mission { get; init; }
}
