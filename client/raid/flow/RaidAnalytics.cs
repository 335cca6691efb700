using System.Text.Json;
using Facts = System.Collections.Generic.Dictionary<string, object>;

namespace Draskel.Client;

/// <summary>Reports raids to the publisher, who reads the facts by their names and in their order.</summary>
internal static class RaidAnalytics
{
    private const string FirstRaid = "desert_FTUE";

    private static GameManager Progress => GameManager.Instance!;
    private static PlayData Mode => Progress.PlayData;
    private static float TimeSpent => GlobalAccessor.TryGetTimeSpentInRaid(out var seconds) ? seconds : 0;

    public static void Started()
    {
        if (Mode.RaidId != PlayData.Intro)
        {
            Send("Raid_Started", Raid(Mode, MapName), Loadout(), Company(), Tables(), Targets(Mode));
            Tracking.AddUserProperty("RAID_Started_nb", 1);
        }
        if (Mode.RaidId == FirstRaid) Tracking.SetUserProperty("FTUE_3_desert1_drop", 1);
        Tracking.SetUserProperty("INGAME_kills_current", 0);
        Tracking.SetUserProperty("INGAME_raid_current", Mode.RaidId);
        var world = Progress.CurrentWorldIndex;
        Tracking.AddUserProperty(world < 0 ? $"MAP_{Mode.RaidId}_nb_played" : $"MAP_{world + 1}_{Mode.RaidId}_nb_played", 1);
    }

    public static void GoalCompleted()
    {
        if (!Q.FP.TryGet(Q.Me, out PlayerLink me) || !GlobalAccessor.TryGetRaidTimer(out var left)) return;
        Facts goal = new()
        {
            ["id_raid"] = Mode.RaidId, ["raid_map"] = MapName, ["gold_collected"] = me.Gold, ["goal"] = Mode.GetLimitScore(),
            ["time_spent"] = TimeSpent, ["time_to_draskel"] = left,
        };
        Send("Raid_Goal_Completed", goal, Tables());
    }

    public static void ItemLooted(InventoryItem item) =>
        Tracking.TrackEvent("Raid_Item_Looted", new() { ["item_name"] = ItemConfigs.ConfigOf(item)?.ItemId ?? "" });

    public static void KeyCardCollected()
    {
        if (Mode.RaidId != PlayData.Intro) Tracking.TrackEvent("Key_Card_Collected", new() { ["time_in_raid"] = TimeSpent });
    }

    public static void Succeeded(RaidResult raid)
    {
        if (raid.Mode.RaidId != PlayData.Intro)
        {
            Facts outcome = new()
            {
                ["Draskel_%_target_kills"] = KillsOf(raid.Mode, 1), ["Goal_%_2_target_kills"] = KillsOf(raid.Mode, 2),
                ["HP_draskeled"] = raid.Fate.Health, ["HP_draskeled_%"] = Percent(raid.Fate.Health, raid.Fate.MostHealth),
                ["nb_items_looted"] = Progress.NumberOfItemsLooted, ["time_spent"] = raid.Fate.Seconds,
                ["xp_earned"] = LevelManager.Instance!.GetTotalXpBonus(),
            };
            Facts loot = new() { ["gold_collected"] = raid.Fate.Gold, ["goal_2_unlocked"] = Progress.Goal2Unlocked };
            Send("Raid_Succeed", Raid(raid), loot, Targets(raid.Mode), outcome, Tables(raid));
            Tracking.AddUserProperty("RAID_Succed_nb", 1);
            Tracking.AddUserProperty("RAID_Time_Spent_total", raid.Fate.Seconds);
        }
        FinishFirstRaid(raid, hasSucceeded: true);
        if (raid.Mode.RaidId == "apo") Tracking.SetUserProperty("FTUE_8a_apo_succeed", 1);
    }

    public static void Failed(RaidResult raid)
    {
        var gold = raid.Raid.Seen?.Gold ?? 0;
        Facts lost = new()
        {
            ["gold_collected"] = gold, ["time_spent"] = raid.Fate.Seconds, ["xp_earned"] = LevelManager.Instance!.GetTotalXpBonus(),
        };
        Facts reached = new()
        {
            ["nb_items_looted"] = Progress.NumberOfItemsLooted, ["goal_1_unlocked"] = Progress.Goal1Unlocked,
            ["goal_2_unlocked"] = Progress.Goal2Unlocked, ["draskel_unlocked"] = Progress.DraskelUnlocked,
        };
        Facts kills = new()
        {
            ["Goal_%_1_target_kills"] = KillsOf(raid.Mode, 0),
            ["Draskel_%_target_kills"] = KillsOf(raid.Mode, 1),
            ["Goal_%_2_target_kills"] = KillsOf(raid.Mode, 2),
        };
        Send("Raid_Failed", Raid(raid), lost, Tables(raid), reached, Targets(raid.Mode), kills);
        Tracking.AddUserProperty("RAID_Failed_nb", 1);
        Tracking.AddUserProperty("RAID_Time_Spent_total", raid.Fate.Seconds);
        Tracking.AddUserProperty("HQ_Gold_collected", gold);
        FinishFirstRaid(raid, hasSucceeded: false);
    }

    private static void FinishFirstRaid(RaidResult raid, bool hasSucceeded)
    {
        if (raid.Mode.RaidId != FirstRaid) return;
        Tracking.SetUserProperty("FTUE_4_desert1_finished", 1);
        Tracking.SetUserProperty("FTUE_4a_desert1_succeed", hasSucceeded ? 1 : 0);
        Tracking.SetUserProperty("FTUE_4b_desert1_failed", hasSucceeded ? 0 : 1);
    }

    private static void Send(string name, params Facts[] groups) => Tracking.TrackEvent(name, new(groups.SelectMany(facts => facts)));

    private static string MapName => Q.FP.MapAsset?.Name ?? "";

    private static Facts Raid(RaidResult raid) => Raid(raid.Mode, GameAssets.All.Find<MapAsset>(raid.Fate.Map)?.Name ?? "");

    private static Facts Raid(PlayData mode, string map) => new()
    {
        ["id_raid"] = mode.RaidId, ["raid_map"] = map,
        ["raid_difficulty"] = JsonNamingPolicy.SnakeCaseUpper.ConvertName($"{mode.Difficulty}"),
    };

    private static Facts Tables() => Tables(Mode, Q.FV.Global.EnemyTableIndex, Q.FV.Global.LootTableIndex);

    private static Facts Tables(RaidResult raid) => Tables(raid.Mode, raid.Fate.EnemyTable, raid.Fate.LootTable);

    private static Facts Tables(PlayData mode, int enemies, int loot) =>
        new() { ["enemy_table"] = RaidManager.EnemiesOf(mode, enemies).Name, ["loot_table"] = RaidManager.LootOf(mode, loot).Name };

    private static Facts Targets(PlayData mode) => new()
    {
        ["Goal_1_target_kills"] = Target(mode, 0), ["Draskel_target_kills"] = Target(mode, 1), ["Goal_2_target_kills"] = Target(mode, 2),
    };

    private static Facts Loadout()
    {
        var worn = PlayerDataManager.Instance!.LoadoutInfo;
        return new(LoadoutSlot.All.Where(static slot => slot.Fact != "")
            .Select(slot => KeyValuePair.Create($"loadout_id_{slot.Fact}", (object)(ItemConfigs.ConfigOf(worn[slot.Slot])?.ItemId ?? ""))));
    }

    private static Facts Company()
    {
        Q.TryGetAllPlayers(out var all);
        var bots = all.Count(link => link.Player.IsNone);
        var mates = all.FindAll(link => !Q.IsMe(link.Character) && Progress.IsInSameTeamAsLocal(link.TeamId));
        return new()
        {
            ["num_total_players"] = all.Count, ["num_real_players"] = all.Count - bots, ["num_bots"] = bots,
            ["matchmaking_duration"] = (float)SocialManager.Instance!.Matchmaking.Duration.TotalSeconds,
            ["num_squadmates"] = mates.Count, ["num_teammates"] = mates.Count(link => !link.Player.IsNone),
            ["map_loading_time"] = (float)(Clock.SinceStart - Progress.MapLoadingStartTime),
        };
    }

    /// <summary>How many kills a reward takes. <c>place</c>: the reward's index in the mode's <c>ScoreStreakActions</c>. Returns 0 if the mode has fewer
    /// rewards.</summary>
    private static int Target(PlayData mode, int place) => mode.ScoreStreakActions.ElementAtOrDefault(place).Score;

    private static float KillsOf(PlayData mode, int target) => Percent(Progress.NumberOfEnemiesKilled, Target(mode, target));

    private static float Percent(int part, int whole) => whole == 0 ? 0 : 100f * part / whole;
}
