namespace Draskel.Client;

/// <summary>Shows one enemy: how it walks, aims, is hit and dies. Its handlers are called for its own events only.</summary>
public partial class EnemyView(EnemyBody body) : RaidObjectView
{
    /// <summary>Seconds. How far into the clip of an attack the blow hits.</summary>
    const float BlowInClip = .35f;

    /// <summary>How much the weight of a hand changes in a second. At weight 0, the hand follows its clip, and at 1 it is at its target.</summary>
    protected const float WeightSpeed = 8;

    const float SecondsBetweenLooks = .2f;

    float _initialMaxSpeed, lastHitAt, announcedAt, nextLook;
    Tween? _recoilTween;

    public string displayName => body.Look.Name;
    public float BarHeight => body.HealthDisplayer.Node.LocalPosition.Y;

    /// <summary>True: the wind-up of the weapon has an animation. That of a gun has none.</summary>
    public bool _isWeaponAttackAnimated { get; init; } = body.Look.IsWeaponSwung;
    public int _attackAnimationLayer { get; init; } = 1;
    public Clip _droppedLootAudioClip { get; init; } = new("coins");

    protected EnemyBody Body => body;
    protected Animator _animator => body.Animator;
    protected IKController _ikController => body.IKController;
    protected WeaponView? _weaponView => body.WeaponView;

    /// <summary>The hand that holds the enemy's gun. Null: the enemy has no gun, or it is a drone.</summary>
    IKController.IKSetting? GunHand => _isWeaponAttackAnimated || body.Look.Height > 0 || _weaponView == null
        ? null
        : _ikController.GetIKSetting(_weaponView.AnimationData.mainHand);

    protected override void OnCreated()
    {
        Hear<EventDamaged>(static e => e.damageInfo.Target, OnDamaged);
        HearTrue<EventKilled>(static e => e.character, Die);
        Hear<EventWeaponEquipped>(static e => e.owner, _ => _weaponView?.Node.Active = true);
        Hear<EventWeaponAnticipation>(static e => e.Source, OnWeaponAnticipation);
        Hear<EventWeaponAction>(static e => e.Source, OnWeaponAction);
        Hear<EventEnemyStartedAttackAnticipation>(static e => e.Entity, attack => OnEnemyStartedAttackAnticipation(attack.AttackType));
        Hear<EventEnemyStartedAttack>(static e => e.Entity, attack => OnEnemyStartedAttack(attack.AttackType));
        Hear<EventEnemyStartedAttackRemission>(static e => e.Entity, attack => OnEnemyStartedAttackRemission(attack.AttackType));
        Hear<EventDamageOverTimeStarted>(static e => e.Entity, started =>
        {
            body.Statuses.Begin(started.Element);
            lastHitAt = Clock.Time;
        });
        Hear<EventDamageOverTimeEnded>(static e => e.Entity, ended => body.Statuses.End(ended.Element));
        Hear<EventOnPatternSpawned>(static e => e.enemy, _ => OnPatternSpawned());
        Hear<EventKnockedDown>(static e => e.KnockDownInfo.Target, _ => OnKnockedDown());
        Hear<EventRecoveredFromKnockDown>(static e => e.Source, _ => _ikController.Enabled = !IsDead);
        Hear<EventStunned>(static e => e.StunInfo.Target, stunned => OnStunned(stunned.StunInfo.Element));
        Hear<EventRecoveredFromStun>(static e => e.Source, _ => OnRecoveredFromStun());
        Hear<EventInventoryItemDropped>(static e => e.sourceInventory.Owner, _ => body.AudioSource.PlayOnce(_droppedLootAudioClip));
        Hear<EventEnemyAsleep>(static e => e.Entity, _ => _animator.Enabled = false);
        Hear<EventEnemyWokeUp>(static e => e.Entity, _ => _animator.Enabled = true);
    }

    protected override void OnStarted()
    {
        if (_weaponView?.ItemConfig is WeaponConfig { Anticipation.Raw: > 0 } weapon)
            _animator.Set("attackSpeedFactor", BlowInClip / weapon.Anticipation.ToFloat());
        GunHand?.SetTargetPosition(_weaponView!.AnimationData.aimingMainHandPose.mainHandOffset, isLocal: true);

        // Reads from the frame whether the enemy sleeps or is dead: a player who joins a raid late has missed these events.
        if (!Q.IsRunning) return;
        if (Q.FP.TryGet(Entity, out Enemy enemy) && enemy.IsAsleep) _animator.Enabled = false;
        if (Q.FV.IsDead(Entity)) Invoke(RemoveIfDead, 0);
    }

    /// <summary>Shows how the enemy moves and aims. Sleeping enemies have no steering agent, and stay as they are.</summary>
    protected override void OnViewUpdate(Game game)
    {
        var suffers = body.Statuses.Any || !_ikController.Enabled;
        if (!IsDead && suffers && Clock.Time > lastHitAt + SecondsToConfirm) EndWrongPredictions(game.Verified);
        if (announcedAt > 0 && Clock.Time > announcedAt + SecondsToConfirm) EndAnnouncement(game.Verified);
        if (IsDead || !game.Verified.TryGet(Entity, out NavMeshSteeringAgent agent)) return;
        ShowMovement(game, agent.Velocity.ToVector().XOY());
        if (game.Predicted.Has<Enemy>(Entity)) ShowAiming(game.Predicted.Ref<Enemy>(Entity));
        _ikController.UpdateIKTargets();
        if (Clock.Time < nextLook) return;
        nextLook = Clock.Time + SecondsBetweenLooks;
        body.HealthDisplayer._alwaysVisible = StrikesUnseen(game.Predicted);
    }

    protected virtual void ShowMovement(Game game, Vector3 velocity)
    {
        if (_initialMaxSpeed == 0 && game.Verified.TryGet(Entity, out NavMeshPathfinder path))
            _initialMaxSpeed = game.Predicted.FindAsset<NavAgentConfig>(path.Config)?.Speed.ToFloat() ?? 0;
        _animator.Set("speed", _initialMaxSpeed > 0 ? velocity.Length() / _initialMaxSpeed : 0);
        _animator.Set("moveLookAngle", ViewPieces.SignedAngle(Node.Forward, velocity));
    }

    protected virtual void OnEnemyStartedAttackAnticipation(AttackType type) => Announce();
    protected virtual void OnEnemyStartedAttack(AttackType type) { }
    protected virtual void OnEnemyStartedAttackRemission(AttackType type) { }

    /// <summary>Removes the marks of an announced attack, for example when the enemy is stunned or dies.</summary>
    protected virtual void CancelAttack() { }

    protected virtual void OnWeaponAnticipation(EventWeaponAnticipation anticipation)
    {
        if (_isWeaponAttackAnimated) _animator.Play("Attack", _attackAnimationLayer);
        Announce();
    }

    protected virtual void OnWeaponAction(EventWeaponAction action)
    {
        if (_recoilTween.IsNotNullAndPlaying()) _recoilTween!.Kill(complete: true);
        _recoilTween = Recoil();
    }

    protected virtual Tween? Recoil()
    {
        if (GunHand is not { Target: var hand }) return null;
        var data = _weaponView!.AnimationData;

        // Stops the hand if it is still coming back from the last shot. Otherwise, it would move against the new recoil.
        Tweens.Kill(hand);
        return hand.LocalMove(data.recoilForce, data.backRecoilDuration).Relative().Ease(data.backRecoilEase)
            .OnComplete(() => hand.LocalMove(data.aimingMainHandPose.mainHandOffset, data.forthRecoilDuration).Ease(data.forthRecoilEase));
    }

    protected virtual void OnDamaged(EventDamaged damaged)
    {
        if (!IsDead && Q.FV.TryGet(Entity, out Health health) && health.CurrentValue > 0) body.Flickerer.Flicker();
    }

    protected bool IsAttacking(Frame frame)
    {
        if (!frame.Has<HFSMAgent>(Entity) || !frame.Has<TargetProvider>(Entity)) return false;
        return !frame.Ref<TargetProvider>(Entity).TargetEntity.IsNone && Behaviour<HFSMAgent>.Label(frame, Entity) == "ATTACKING";
    }

    protected void PlayVoice()
    {
        if (body.Look.Voice is { } voice) Sounds.Play(voice.Id, Node.Position);
    }

    /// <summary>Whether the enemy attacks the local player's team from behind a house that hides it. Its health bar is seen over the roof.</summary>
    bool StrikesUnseen(Frame frame)
    {
        if (!IsAttacking(frame) || !GameManager.Instance!.IsInSameTeamAsLocal(frame.Ref<TargetProvider>(Entity).TargetEntity)) return false;
        if (CameraRig.Game.OrNone() is not { } camera) return false;
        var eye = camera.Node.Position.ToFixed();
        var chest = (Node.Position + Vector3.UnitY).ToFixed();
        return frame.Physics.LineCast(eye, chest, Layers.Sight, QueryOptions.Statics, out _);
    }

    void ShowAiming(in Enemy enemy)
    {
        if (GunHand is not { } hand) return;
        bool isAiming = enemy.IsTryingToUseWeapon || enemy.IsUsingWeapon;
        _animator.Set("isAiming", isAiming);
        hand.positionWeight = ViewPieces.MoveTowards(hand.positionWeight, isAiming ? 1 : 0, WeightSpeed * Clock.Delta);
    }

    /// <summary>Ends states that a wrong prediction has started, since no event does.</summary>
    void EndWrongPredictions(Frame verified)
    {
        if (body.Statuses.IsStunned && !(verified.TryGet(Entity, out Stun stun) && stun.IsActive)) OnRecoveredFromStun();
        var isKnockedDown = verified.TryGet(Entity, out KnockDown fall) && (fall.IsActive || fall.IsRecovering);
        if (!body.Statuses.IsStunned && !isKnockedDown) _ikController.Enabled = true;
        if (!verified.Has<DamageOverTime>(Entity)) return;
        ref readonly var effects = ref verified.Ref<DamageOverTime>(Entity);
        if (effects.FireDot.Element == Element.NEUTRAL) body.Statuses.End(Element.FIRE);
        if (verified.Heap.List(effects.PoisonDots).Count == 0) body.Statuses.End(Element.POISON);
    }

    void Announce()
    {
        announcedAt = Clock.Time;
        PlayVoice();
    }

    /// <summary>Removes the marks of an announced attack that is over, or that was a wrong prediction.</summary>
    void EndAnnouncement(Frame verified)
    {
        if (!verified.Has<Enemy>(Entity)) return;
        ref readonly var enemy = ref verified.Ref<Enemy>(Entity);
        if (enemy.CurrentAttackAnticipationHasStarted || enemy.IsUsingWeapon) return;
        announcedAt = 0;

        // Waits until this frame's events were handled: one of them may say that the enemy has just fired, and then the mark stays.
        Invoke(CancelUnlessAnnounced, 0);
    }

    void CancelUnlessAnnounced()
    {
        if (announcedAt == 0) CancelAttack();
    }

    void OnKnockedDown()
    {
        _animator.Trigger("knockDown");
        lastHitAt = Clock.Time;
        _ikController.Enabled = false;
        CancelAttack();
    }

    void OnStunned(Element element)
    {
        if (IsDead) return;
        lastHitAt = Clock.Time;
        _ikController.Enabled = false;
        _animator.Set("isElectrified", element == Element.ELECTRICITY);
        _animator.Set("isStunned", element != Element.ELECTRICITY);
        body.Statuses.Stun(element);
        CancelAttack();
    }

    void OnRecoveredFromStun()
    {
        _ikController.Enabled = !IsDead;
        _animator.Set("isElectrified", false);
        _animator.Set("isStunned", false);
        body.Statuses.Recover();
    }
}
