namespace Draskel.Accounts;

/// <summary>Something that happens at a moment of the game, if all requirements are met then.</summary>
public abstract class TriggerAction : IChecked
{
    public enum TypeTrigger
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

    public TypeTrigger _typeTrigger { get; init; } = TypeTrigger.OnManualCheck;

    /// <summary>The area of the map that the player has to enter or leave.</summary>
    public string Volume { get; init; } = "";

    // Seconds. `_delayCheck`: from the trigger until the requirements are checked. `_delayStart`: from then until the action. `_delayCheckUpdateAction`:
    // between two checks for `OnUpdate`.
    public float _delayCheck { get; init; }
    public float _delayStart { get; init; }
    public float _delayCheckUpdateAction { get; init; } = 1;
    public bool _isOneTime { get; init; }
    public Requirement[] _requirements { get; init; } = [];

    public virtual void Check(CheckReport report)
    {
        if (_typeTrigger is not (TypeTrigger.OnVolumeEnter or TypeTrigger.OnVolumeExit)) return;
        if (!report.Assets.All.OfType<MapDefinition>().Any(map => map.triggers.Any(box => box.name == Volume)))
            report.Problem(nameof(Volume), $"is \"{Volume}\", which no map has among its triggers.");
    }
}

/// <summary>Shows dialogues. The first of them ends the dialogue that was shown before.</summary>
public sealed class TriggerDialogue : TriggerAction
{
    public required Dialogue[] _dialogue { get; init; }
}

public sealed class TriggerEvent : TriggerAction
{
    public required string[] _eventStart { get; init; }

    /// <summary>Seconds from the calls of <c>_eventStart</c> to those of <c>_eventEnd</c>.</summary>
    public float delayEnd { get; init; }
    public string[] _eventEnd { get; init; } = [];

    public override void Check(CheckReport report)
    {
        base.Check(report);
        StoryCall.Check(report, nameof(_eventStart), _eventStart);
        StoryCall.Check(report, nameof(_eventEnd), _eventEnd);
    }
}

public sealed class TriggerMission : TriggerAction
{
    public required AssetRefMissionScriptable Mission { get; init; }
}
