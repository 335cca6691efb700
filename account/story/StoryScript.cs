namespace Draskel.Accounts;

/// <summary>What a new player is told and asked to do. <c>Story.Chapter</c> says how far he is.</summary>
[AssetFolder("story")]
public sealed class StoryScript : Asset, IChecked
{
    /// <summary>What happens by itself on each map. The key is the map's name.</summary>
    public required OrderedDictionary<string, TriggerAction[]> Triggers { get; init; }

    /// <summary>Items that lessons can drop as supplies. The lesson call <c>SetItemForDropPod</c> picks one by its index.</summary>
    public required AssetRefItemConfig[] ListItemToSpawn { get; init; }

    /// <summary>Calls that are made as soon as the player has chosen his looks and his name.</summary>
    public required string[] OnNameChosen { get; init; }

    // These missions and dialogues teach how to use the loadout.
    public required TriggerMission OpenLoadoutMission { get; init; }
    public required TriggerMission MissionWeaponEquip { get; init; }

    /// <summary>The mission for a player who already carries his best weapon: he puts on armor instead.</summary>
    public required TriggerMission MissionArmorEquip { get; init; }
    public required TriggerMission MissionCloseLoadout { get; init; }
    public required Dialogue DialogueFirstArmorLoadout { get; init; }
    public required Dialogue DialogueFirstItemLoadout { get; init; }
    public required Dialogue DialogueFirstGearLoadout { get; init; }

    // These missions and dialogues belong to the first raid, and to the way out of it.
    public required TriggerMission FirstMissionStartRaid { get; init; }
    public required Chapter IndexStoryForExtractInfo { get; init; }
    public required Chapter IndexStoryForFirstRaid { get; init; }
    public required Dialogue FirstDropInRaidDialogue { get; init; }
    public required TriggerMission FinishFirstRaidMission { get; init; }
    public required TriggerEvent FirstBoxLesson { get; init; }
    public required Dialogue FirstDropPodReach { get; init; }
    public required Dialogue GoToFirstExtractDialogue { get; init; }
    public required Dialogue FirstEndScreenLoot { get; init; }

    public required TriggerMission OpenSkillTreeMission { get; init; }

    // These missions and dialogues belong to the second raid, in which the player looks for the keycard for the next map.
    public required TriggerMission StartRaidForKeys { get; init; }
    public required Chapter IndexStoryForKeyCardInfo { get; init; }
    public required Chapter IndexStoryForSecondRaid { get; init; }
    public required Dialogue SecondDropInRaidDialogue { get; init; }
    public required Dialogue DropPodReach { get; init; }
    public required Dialogue ExtractReach { get; init; }
    public required TriggerMission DropPodKeyReach { get; init; }

    /// <summary>What is said to a player who can play the next map without having found a keycard.</summary>
    public required Dialogue NextMapWithoutCard { get; init; }

    /// <summary>What is said to a player who keeps dying on a later map: he should first earn a better kit on an easier one.</summary>
    public required Dialogue EasierMap { get; init; }

    // These missions and dialogues lead the player to the next map.
    public required TriggerMission GoToSelectRaidMission { get; init; }
    public required TriggerMission SelectRaidWithoutCard { get; init; }
    public required TriggerMission StartRaidApoMission { get; init; }

    // These missions and dialogues explain the shop and the battle pass.
    public required TriggerMission ShopDialogueOpen { get; init; }
    public required Dialogue ShopDialogueEntry { get; init; }
    public required TriggerMission ShopDialogueLeave { get; init; }
    public required TriggerMission OpenBattlePassMission { get; init; }
    public required TriggerMission CollectFirstRewardBP { get; init; }

    public void Check(CheckReport report)
    {
        StoryCall.Check(report, nameof(OnNameChosen), OnNameChosen);
        foreach (var map in Triggers.Keys)
        {
            if (report.Assets.Find<MapDefinition>(map) == null) report.Problem($"{nameof(Triggers)}.{map}", "is no map.");
        }

        foreach (var map in report.Assets.All.OfType<MapDefinition>()) CheckGates(map, report);
    }

    /// <summary>The maps on which the player can get this mission. A trigger of the map starts it, or starts an earlier mission that leads to it.</summary>
    public static IEnumerable<MapDefinition> MapsOf(MissionScriptable mission, AssetDatabase assets) =>
        from story in assets.All.OfType<StoryScript>()
        from map in story.Triggers.Keys
        where story.MissionsOn(map, assets).Contains(mission)
        select assets.Find<MapDefinition>(map) into known
        where known != null
        select known;

    /// <summary>The ids of the raids that missions lead to, in the order of the missions.</summary>
    public static IEnumerable<string> RaidsOf(AssetDatabase assets) => assets.All.OfType<MissionScriptable>().SelectMany(all =>
    {
        var chosen = all.Mission.Calls.Select(call => StoryCall.TryRead(call, assets, out var known, out _) ? known : null)
            .Where(static call => call?.Operation.Name == nameof(ITutorialCalls.SetRaid)).Select(static call => (string)call!.Arguments[0]);
        return all.Mission is MissionSelectRaid { IdSelectRaid: var next } ? chosen.Append(next) : chosen;
    }).Distinct();

    private HashSet<MissionScriptable> MissionsOn(string map, AssetDatabase assets)
    {
        var all = new HashSet<MissionScriptable>();
        foreach (var first in Triggers.GetValueOrDefault(map, []).OfType<TriggerMission>())
            for (var next = Find(first.Mission); next != null && all.Add(next); next = Find(next.Mission.NextMission)) { }

        return all;

        MissionScriptable? Find(AssetRefMissionScriptable mission) => assets.Find<MissionScriptable>(mission.Id);
    }

    private void CheckGates(MapDefinition map, CheckReport report)
    {
        var missions = MissionsOn(map.Name, report.Assets);
        var calls = missions.SelectMany(static all => all.Mission.Calls)
            .Concat(Triggers.GetValueOrDefault(map.Name, []).OfType<TriggerEvent>().SelectMany(static all => all.EventStart.Concat(all.EventEnd)))
            .ToArray();
        foreach (var gate in map.Gates.Where(gate => !calls.Any(call => call.EndsWith($"Gates.Open {gate.Name}", StringComparison.Ordinal))))
        {
            report.Problem($"{nameof(Triggers)}.{map.Name}", $"never opens the gate \"{gate.Name}\", and nobody would get past it. Write \"Gates.Open {gate.Name}\" "
                + $"among the OnEventMissionCompleted of a mission there{(missions.Count > 0 ? $" ({string.Join(", ", missions.Select(static all => all.Name))})" : "")}.");
        }
    }
}
