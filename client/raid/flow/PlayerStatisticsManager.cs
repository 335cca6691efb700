using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>What the player has done in this raid, and how many raids he has behind him.</summary>
public sealed class PlayerStatisticsManager : Manager<PlayerStatisticsManager>
{
    public record struct PlayerStatistics(int Kills, int DamageDealt, int DamageSuffered, int Deaths, float Duration);

    public record struct GameStatistics(int RaidStarted, int RaidPlayed, int RaidCompleted);

    PlayerStatistics raid;
    GameStatistics all;

    public PlayerStatistics LocalPlayersCurrentRaidStatistics => raid;
    public GameStatistics LocalPlayersGameStatistics => all;

    /// <summary>The tutorial's raids don't count.</summary>
    static bool Counts => GameManager.Instance!.Story.HasReached(Chapter.FirstRaid) || GameManager.Instance.AvoidFTUE;

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "GameStatistics", Write, Read);
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Begin());
        SimulationEvents.SubscribeTrue<EventDamaged>(this, NoteDamage);
        SimulationEvents.SubscribeTrue<EventKilled>(this, NoteKill);
        RaidEndManager.OnOver.Subscribe(this, End);
    }

    void Begin()
    {
        if (RaidEndManager.Instance is { HasReturned: true }) return;
        if (Counts) all.RaidStarted++;
        raid = default;
    }

    void NoteDamage(EventDamaged damaged)
    {
        var damage = damaged.damageInfo;
        if (Q.IsMe(damage.Target)) raid.DamageSuffered += damage.Value;
        else if (Q.IsMe(damage.Source)) raid.DamageDealt += damage.Value;
    }

    /// <summary>Counts only kills of characters that can take aim. Pots, barrels and practice targets can't.</summary>
    void NoteKill(EventKilled killed)
    {
        if (!Q.IsMe(killed.character) && Q.IsMe(killed.killer) && Q.FV.Has<TargetProvider>(killed.character)) raid.Kills++;
    }

    void End(RaidResult ended)
    {
        if (ended.End == RaidEnd.CalledOff) return;
        if (ended.End == RaidEnd.Fallen) raid.Deaths++;
        // In a match, `NoteKill` misses kills: the dead are removed before it can see what they were. So the raid's own count is taken.
        if (!ended.Mode.IsForLoot) raid.Kills = ended.Fate.Kills;
        raid.Duration = ended.Fate.Seconds;
        if (!Counts) return;
        all.RaidPlayed++;
        if (ended.End == RaidEnd.Won) all.RaidCompleted++;
    }

    JsonObject Write() => new()
    {
        ["RaidStarted"] = all.RaidStarted, ["RaidPlayed"] = all.RaidPlayed, ["RaidCompleted"] = all.RaidCompleted,
    };

    void Read(JsonNode? saved) =>
        all = new((int?)saved?["RaidStarted"] ?? 0, (int?)saved?["RaidPlayed"] ?? 0, (int?)saved?["RaidCompleted"] ?? 0);
}
