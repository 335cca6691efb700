namespace Draskel.Accounts;

/// What a new player is told and asked to do. The story's index says how far he is.
[AssetFolder("story")]
public sealed class StoryScript : Asset, IChecked
{
    /// What happens by itself on a map, by the map's name.
    public required OrderedDictionary<string, TriggerAction[]> Triggers { get; init; }

    /// Supplies that calls can drop, by their place.
    public required AssetRefItemConfig[] listItemToSpawn { get; init; }

    /// Calls, as soon as the player has chosen his looks and his name.
    public required string[] OnNameChosen { get; init; }

    // The loadout.
    public required TriggerMission _openLoadoutMission { get; init; }
    public required TriggerMission missionWeaponEquip { get; init; }

    /// For whoever holds his best weapon already.
    public required TriggerMission missionArmorEquip { get; init; }
    public required TriggerMission MissionCloseLoadout { get; init; }
    public required Dialogue dialogueFirstArmorLoadout { get; init; }
    public required Dialogue dialogueFirstItemLoadout { get; init; }
    public required Dialogue dialogueFirstGearLoadout { get; init; }

    // The first raid, and how to get out of it.
    public required TriggerMission FirstMissionStartRaid { get; init; }
    public required Chapter _indexStoryForExtractInfo { get; init; }
    public required Chapter _indexStoryForFirstRaid { get; init; }
    public required Dialogue FirstDropInRaidDialogue { get; init; }
    public required TriggerMission _finishFirstRaidMission { get; init; }
    public required TriggerEvent FirstBoxLesson { get; init; }
    public required Dialogue _firstDropPodReach { get; init; }
    public required Dialogue _goToFirstExtractDialogue { get; init; }
    public required Dialogue FirstEndScreenloot { get; init; }

    public required TriggerMission _openSkillTreeMission { get; init; }

    // The second raid, with the card that opens the next map.
    public required TriggerMission _startRaidForKeys { get; init; }
    public required Chapter _indexStoryForKeyCardInfo { get; init; }
    public required Chapter _indexStoryForSecondRaid { get; init; }
    public required Dialogue SecondDropInRaidDialogue { get; init; }
    public required Dialogue _DropPodReach { get; init; }
    public required Dialogue _ExtractReach { get; init; }
    public required TriggerMission DropPodKeyReach { get; init; }

    /// Whenever a map has opened without one.
    public required Dialogue NextMapWithoutCard { get; init; }

    /// Whenever he keeps falling on a later one: it takes a better kit, which he won't earn there.
    public required Dialogue EasierMap { get; init; }

    // The next map.
    public required TriggerMission _goToSelectRaidMission { get; init; }
    public required TriggerMission SelectRaidWithoutCard { get; init; }
    public required TriggerMission _startRaidApoMission { get; init; }

    // Shop and battle pass.
    public required TriggerMission _shopDialogueOpen { get; init; }
    public required Dialogue _shopDialogueEntry { get; init; }
    public required TriggerMission _shopDialogueLeave { get; init; }
    public required TriggerMission _openBattlePassMission { get; init; }
    public required TriggerMission _collectFirstRewardBP { get; init; }

    public void Check(CheckReport report)
    {
        StoryCall.Check(report, nameof(OnNameChosen), OnNameChosen);
        foreach (var map in Triggers.Keys)
        {
            if (report.Assets.Find<MapDrawing>(map) == null) report.Problem($"{nameof(Triggers)}.{map}", "is no map.");
        }
    }
}
