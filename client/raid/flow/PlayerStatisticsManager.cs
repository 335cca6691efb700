using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>What the player has done in this raid, and how many raids he has behind him.</summary>
public sealed class PlayerStatisticsManager : Manager<PlayerStatisticsManager>
{
    public record struct PlayerStatistics(int Kills, int DamageDealt, int DamageSuffered, int Deaths, float Duration);

    public record struct GameStatistics(int RaidStarted, int RaidPlayed, int RaidCompleted);

    private PlayerStatistics _raid;
    private GameStatistics _all;

    public PlayerStatistics LocalPlayersCurrentRaidStatistics => _raid;
    public GameStatistics LocalPlayersGameStatistics => _all;

    /// <summary>The tutorial's raids don't count.</summary>
    private static bool Counts => GameManager.Instance!.Story.HasReached(Chapter.FirstRaid) || GameManager.Instance.AvoidFTUE;

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "GameStatistics", Write, Read);
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Begin());
        SimulationEvents.SubscribeTrue<EventDamaged>(this, NoteDamage);
        SimulationEvents.SubscribeTrue<EventKilled>(this, NoteKill);
        RaidEndManager.OnOver.Subscribe(this, End);
    }

    private void Begin()
    {
        if (RaidEndManager.Instance is { HasReturned: true }) return;
        if (Counts) _all.RaidStarted++;
        _raid = default;
    }

    private void NoteDamage(EventDamaged damaged)
    {
        var damage = damaged.DamageInfo;
        if (Q.IsMe(damage.Target)) _raid.DamageSuffered += damage.Value;
        else if (Q.IsMe(damage.Source)) _raid.DamageDealt += damage.Value;
    }

    /// <summary>Counts only kills of characters that can take aim. Pots, barrels and practice targets can't.</summary>
    private void NoteKill(EventKilled killed)
    {
        if (!Q.IsMe(killed.Character) && Q.IsMe(killed.Killer) && Q.FV.Has<TargetProvider>(killed.Character)) _raid.Kills++;
    }

    private void End(RaidResult ended)
    {
        if (ended.End == RaidEnd.CalledOff) return;
        if (ended.End == RaidEnd.Fallen) _raid.Deaths++;
        // In a match, `NoteKill` misses kills: the dead are removed before it can see what they were. So the raid's own count is taken.
        if (!ended.Mode.IsForLoot) _raid.Kills = ended.Fate.Kills;
        _raid.Duration = ended.Fate.Seconds;
        if (!Counts) return;
        _all.RaidPlayed++;
        if (ended.End == RaidEnd.Won) _all.RaidCompleted++;
    }

    private JsonObject Write() => new()
    {
        ["RaidStarted"] = _all.RaidStarted, ["RaidPlayed"] = _all.RaidPlayed, ["RaidCompleted"] = _all.RaidCompleted,
    };

    private void Read(JsonNode? saved) =>
        _all = new((int?)saved?["RaidStarted"] ?? 0, (int?)saved?["RaidPlayed"] ?? 0, (int?)saved?["RaidCompleted"] ?? 0);
}
