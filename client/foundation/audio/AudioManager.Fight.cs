namespace Draskel.Client;

// How the player's own fight sounds: drums come in, his hits are confirmed, and his heart beats when it goes badly.
public sealed partial class AudioManager
{
    /// The music stays excited for a while after the last shot, or a giant's last blow, within so many units.
    const float FightSeconds = 8, BossSeconds = 14, Earshot = 16;

    /// Layers are a little quieter together than the first one alone.
    const float Together = .7f;

    const float LowHealth = .3f, HeartbeatSeconds = 1;

    static readonly Clip hit = new("ui.hit"), criticalHit = new("ui.critical"), heartbeat = new("ui.heartbeat");

    float fightLeft, bossLeft, untilHeartbeat;

    void HearFight()
    {
        SimulationEvents.Subscribe<EventWeaponAction>(this, fired => { if (IsNear(fired.Source)) fightLeft = FightSeconds; });
        SimulationEvents.Subscribe<EventEnemyStartedAttackAnticipation>(this, attack => { if (IsNear(attack.Entity)) bossLeft = BossSeconds; });
        SimulationEvents.Subscribe<EventDamaged>(this, damaged =>
        {
            if (Q.IsMe(damaged.damageInfo.Source) && !Q.IsMe(damaged.damageInfo.Target)) Play(damaged.damageInfo.IsCritical ? criticalHit : hit);
        });
    }

    static bool IsNear(EntityHandle entity) => EntityViews.Find(entity) is { } other && EntityViews.Find(Q.Me) is { } me
        && Vector3.Distance(other.Node.Position, me.Node.Position) < Earshot;

    void FollowFight()
    {
        (fightLeft, bossLeft) = (Math.Max(fightLeft, bossLeft) - Clock.Delta, bossLeft - Clock.Delta);
        if (song.Length > 2)
        {
            Sounds.Fade(0, fightLeft > 0 ? Together : 1);
            Sounds.Fade(1, fightLeft > 0 ? Together : 0);
            Sounds.Fade(2, bossLeft > 0 ? Together : 0);
        }

        if (!IsNearDeath() || (untilHeartbeat -= Clock.Delta) > 0) return;
        untilHeartbeat = HeartbeatSeconds;
        Play(heartbeat);
    }

    static bool IsNearDeath() => Q.IsPlaying && Q.FP.TryGet(Q.Me, out PlayerCharacter me) && !me.Extracted
        && Q.FP.TryGet(Q.Me, out Health health) && !health.IsDead && health.CurrentValue <= LowHealth * health.GetMaxHealth(Q.FP, Q.Me);
}
