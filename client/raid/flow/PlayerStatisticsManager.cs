using System.Text.Json.Nodes;

namespace Draskel.Client;

/// What the player has done in this raid, and how many raids he has behind him.
public sealed class PlayerStatisticsManager : Manager<PlayerStatisticsManager>
{
    public record struct PlayerStatistics(int Kills, int DamageDealt, int DamageSuffered, int Deaths, float Duration);

    public record struct GameStatistics(int RaidStarted, int RaidPlayed, int RaidCompleted);

    const int StoryAfterTutorial = 2;

    PlayerStatistics raid;
    GameStatistics all;

    /// Who has died for good, or is out, stays in the raid as a watcher.
    bool hasEnded = true;

    public PlayerStatistics LocalPlayersCurrentRaidStatistics => raid;
    public GameStatistics LocalPlayersGameStatistics => all;

    /// The tutorial's raids don't count.
    static bool Counts => GameManager.Instance!.StoryIndex >= StoryAfterTutorial || GameManager.Instance.AvoidFTUE;

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "GameStatistics", Write, Read);
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Begin());
        SimulationEvents.SubscribeTrue<EventDamaged>(this, NoteDamage);
        SimulationEvents.SubscribeTrue<EventKilled>(this, NoteDeath);
        SimulationEvents.SubscribeTrue<EventPlayerCommittedExtraction>(this, NoteExtraction);
    }

    void Begin()
    {
        var isKnown = !hasEnded && MultiplayerManager.Instance is { HasReturned: true };
        if (Counts && !isKnown) all.RaidStarted++;
        if (isKnown && MultiplayerManager.Instance is { ContinuesRaid: true }) return;
        (hasEnded, raid) = (false, default);
    }

    void NoteDamage(EventDamaged damaged)
    {
        var damage = damaged.damageInfo;
        if (Q.IsMe(damage.Target)) raid.DamageSuffered += damage.Value;
        else if (Q.IsMe(damage.Source)) raid.DamageDealt += damage.Value;
    }

    void NoteDeath(EventKilled killed)
    {
        if (!Q.IsMe(killed.character))
        {
            // Pots, barrels and practice targets break: only who takes aim can be killed.
            if (Q.IsMe(killed.killer) && Q.FV.Has<TargetProvider>(killed.character)) raid.Kills++;
        }
        else if (!killed.HasActiveDefibrillator)
        {
            raid.Deaths++;
            End(isCompleted: false);
        }
    }

    void NoteExtraction(EventPlayerCommittedExtraction left)
    {
        if (!Q.IsMe(left.PlayerEntity)) return;
        GlobalAccessor.TryGetTimeSpentInRaid(out var spent);
        raid.Duration = spent;
        End(isCompleted: true);
    }

    void End(bool isCompleted)
    {
        if (hasEnded || !Counts) return;
        hasEnded = true;
        all.RaidPlayed++;
        if (isCompleted) all.RaidCompleted++;
    }

    JsonObject Write() => new()
    {
        ["RaidStarted"] = all.RaidStarted, ["RaidPlayed"] = all.RaidPlayed, ["RaidCompleted"] = all.RaidCompleted,
    };

    void Read(JsonNode? saved) =>
        all = new((int?)saved?["RaidStarted"] ?? 0, (int?)saved?["RaidPlayed"] ?? 0, (int?)saved?["RaidCompleted"] ?? 0);
}
