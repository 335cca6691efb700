namespace Draskel.Client;

// The sounds of a fight that no view plays: drums in the music, blows that land, the player's heartbeat when he is badly hurt, and his fall.
public sealed partial class AudioManager
{
    /// <summary>How many seconds the fight's music goes on after the last shot, and the music for giants after the last attack that a giant has announced.
    /// Both count only within <c>Earshot</c>, in units.</summary>
    private const float FightSeconds = 8, BossSeconds = 14, Earshot = 16;

    /// <summary>How loud each layer of the music is when several play together. <c>LayeredLoop</c> decides how fast they fade in.</summary>
    private const float Together = .7f;

    private const float LowHealth = .3f, HeartbeatSeconds = 1;

    private static readonly Clip Heartbeat = new("ui.heartbeat");
    private static readonly Clip Down = new("player.down"), BackUp = new("player.revive"), Death = new("player.death");
    private static readonly Clip[] OnFlesh = [new("impact.flesh")], OnArmour = [new("impact.armour")];

    private float _fightLeft, _bossLeft, _untilHeartbeat;

    private void HearFight()
    {
        SimulationEvents.Subscribe<EventWeaponAction>(this, e => { if (IsNear(e.Source)) _fightLeft = FightSeconds; });
        SimulationEvents.Subscribe<EventEnemyStartedAttackAnticipation>(this, e =>
        {
            // Players' dogs announce their leaps, too.
            if (Q.FP.Has<Enemy>(e.Entity) && IsNear(e.Entity)) _bossLeft = BossSeconds;
        });
        SimulationEvents.Subscribe<EventDamaged>(this, PlayBlow);
        SimulationEvents.Subscribe<EventPlayerBarked>(this, PlayBark);
        SimulationEvents.Subscribe<EventLastStandStarted>(this, e => { if (Q.IsMe(e.Source)) Play(Down); });
        SimulationEvents.Subscribe<EventRecoveredFromLastStand>(this, e => { if (Q.IsMe(e.Source)) Play(BackUp); });
        SimulationEvents.Subscribe<EventRevived>(this, e => { if (Q.IsMe(e.Character)) Play(BackUp); });

        // Plays this sound only if a defibrillator will revive the player. A final death has a piece of music instead.
        SimulationEvents.Subscribe<EventKilled>(this, e => { if (Q.IsMe(e.Character) && e.HasActiveDefibrillator) Play(Death); });
    }

    /// <summary>Plays a bark of the player or of a teammate. Opponents' barks are only shown as text.</summary>
    private void PlayBark(EventPlayerBarked barked)
    {
        if (GameManager.Instance?.IsInSameTeamAsLocal(barked.Source) != true) return;
        var bark = ScreenPinsManager.GetBarkData(barked.BarkType);
        var isWoman = Q.FP.Has<PlayerCharacter>(barked.Source) && Q.FP.Ref<PlayerCharacter>(barked.Source).Gender;
        _globalSoundEffectsSource.PlayWithRandomPitch(isWoman ? bark.FemaleAudioClips : bark.MaleAudioClips);
    }

    /// <summary>Plays blows on other bodies. Those on the player himself sound when their damage is shown.</summary>
    private static void PlayBlow(EventDamaged damaged)
    {
        var target = damaged.DamageInfo.Target;
        if (Q.IsMe(target) || EntityViews.Find(target) is not { } view) return;
        if (Q.FP.Has<Enemy>(target) || Q.FP.Has<PlayerCharacter>(target))
            (damaged.IsArmorHit ? OnArmour : OnFlesh).PlayAt(view.Node.Position);
    }

    private static bool IsNear(EntityHandle entity) => EntityViews.Find(entity) is { } other && EntityViews.Find(Q.Me) is { } me
        && Vector3.Distance(other.Node.Position, me.Node.Position) < Earshot;

    private void FollowFight()
    {
        _fightLeft = Math.Max(_fightLeft, _bossLeft) - Clock.Delta;
        _bossLeft -= Clock.Delta;
        if (_song.Length > 2)
        {
            Sounds.Fade(0, _fightLeft > 0 ? Together : 1);
            Sounds.Fade(1, _fightLeft > 0 ? Together : 0);
            Sounds.Fade(2, _bossLeft > 0 ? Together : 0);
        }

        if (!IsNearDeath() || (_untilHeartbeat -= Clock.Delta) > 0) return;
        _untilHeartbeat = HeartbeatSeconds;
        Play(Heartbeat);
    }

    private static bool IsNearDeath()
    {
        if (!Q.IsPlaying || !Q.FP.TryGet(Q.Me, out PlayerCharacter me) || me.Extracted) return false;
        if (!Q.FP.TryGet(Q.Me, out Health health) || health.IsDead) return false;
        return health.CurrentValue <= LowHealth * health.GetMaxHealth(Q.FP, Q.Me);
    }
}
