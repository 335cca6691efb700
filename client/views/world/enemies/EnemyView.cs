namespace Draskel.Client;

/// <summary>Shows one enemy: how it walks, aims, is hit and dies. Its handlers are called for its own events only.</summary>
public partial class EnemyView(EnemyBody body) : RaidObjectView
{
    /// <summary>Seconds. How far into the clip of an attack the blow hits.</summary>
    private const float BlowInClip = .35f;

    /// <summary>How much the weight of a hand changes in a second. At weight 0, the hand follows its clip, and at 1 it is at its target.</summary>
    protected const float WeightSpeed = 8;

    private const float SecondsBetweenLooks = .2f;

    private float _initialMaxSpeed, _lastHitAt, _announcedAt, _nextLook;
    private Tween? _recoilTween;

    public string DisplayName => body.Look.Name;
    public float BarHeight => body.HealthDisplayer.Node.LocalPosition.Y;

    /// <summary>True: the wind-up of the weapon has an animation. That of a gun has none.</summary>
    public bool IsWeaponAttackAnimated { get; init; } = body.Look.IsWeaponSwung;
    public int AttackAnimationLayer { get; init; } = 1;
    public Clip DroppedLootAudioClip { get; init; } = new("coins");

    protected EnemyBody Body => body;
    protected Animator Animator => body.Animator;
    protected IKController IKController => body.IKController;
    protected WeaponView? WeaponView => body.WeaponView;

    /// <summary>The hand that holds the enemy's gun. Null: the enemy has no gun, or it is a drone.</summary>
    private IKController.IKSetting? GunHand => IsWeaponAttackAnimated || body.Look.Height > 0 || WeaponView == null
        ? null
        : IKController.GetIKSetting(WeaponView.AnimationData.MainHand);

    protected override void OnCreated()
    {
        Hear<EventDamaged>(static e => e.DamageInfo.Target, OnDamaged);
        HearTrue<EventKilled>(static e => e.Character, Die);
        Hear<EventWeaponEquipped>(static e => e.Owner, _ => WeaponView?.Node.Active = true);
        Hear<EventWeaponAnticipation>(static e => e.Source, OnWeaponAnticipation);
        Hear<EventWeaponAction>(static e => e.Source, OnWeaponAction);
        Hear<EventEnemyStartedAttackAnticipation>(static e => e.Entity, attack => OnEnemyStartedAttackAnticipation(attack.AttackType));
        Hear<EventEnemyStartedAttack>(static e => e.Entity, attack => OnEnemyStartedAttack(attack.AttackType));
        Hear<EventEnemyStartedAttackRemission>(static e => e.Entity, attack => OnEnemyStartedAttackRemission(attack.AttackType));
        Hear<EventDamageOverTimeStarted>(static e => e.Entity, started =>
        {
            body.Statuses.Begin(started.Element);
            _lastHitAt = Clock.Time;
        });
        Hear<EventDamageOverTimeEnded>(static e => e.Entity, ended => body.Statuses.End(ended.Element));
        Hear<EventOnPatternSpawned>(static e => e.Enemy, _ => OnPatternSpawned());
        Hear<EventKnockedDown>(static e => e.KnockDownInfo.Target, _ => OnKnockedDown());
        Hear<EventRecoveredFromKnockDown>(static e => e.Source, _ => IKController.Enabled = !IsDead);
        Hear<EventStunned>(static e => e.StunInfo.Target, stunned => OnStunned(stunned.StunInfo.Element));
        Hear<EventRecoveredFromStun>(static e => e.Source, _ => OnRecoveredFromStun());
        Hear<EventInventoryItemDropped>(static e => e.SourceInventory.Owner, _ => body.AudioSource.PlayOnce(DroppedLootAudioClip));
        Hear<EventEnemyAsleep>(static e => e.Entity, _ => Animator.Enabled = false);
        Hear<EventEnemyWokeUp>(static e => e.Entity, _ => Animator.Enabled = true);
    }

    protected override void OnStarted()
    {
        if (WeaponView?.ItemConfig is WeaponConfig { Anticipation.Raw: > 0 } weapon)
            Animator.Set("attackSpeedFactor", BlowInClip / weapon.Anticipation.ToFloat());
        GunHand?.SetTargetPosition(WeaponView!.AnimationData.AimingMainHandPose.MainHandOffset, isLocal: true);

        // Reads from the frame whether the enemy sleeps or is dead: a player who joins a raid late has missed these events.
        if (!Q.IsRunning) return;
        if (Q.FP.TryGet(Entity, out Enemy enemy) && enemy.IsAsleep) Animator.Enabled = false;
        if (Q.FV.IsDead(Entity)) Invoke(RemoveIfDead, 0);
    }

    /// <summary>Shows how the enemy moves and aims. Sleeping enemies have no steering agent, and stay as they are.</summary>
    protected override void OnViewUpdate(Game game)
    {
        var suffers = body.Statuses.Any || !IKController.Enabled;
        if (!IsDead && suffers && Clock.Time > _lastHitAt + SecondsToConfirm) EndWrongPredictions(game.Verified);
        if (_announcedAt > 0 && Clock.Time > _announcedAt + SecondsToConfirm) EndAnnouncement(game.Verified);
        if (IsDead || !game.Verified.TryGet(Entity, out NavMeshSteeringAgent agent)) return;
        ShowMovement(game, agent.Velocity.ToVector().XOY());
        if (game.Predicted.Has<Enemy>(Entity)) ShowAiming(game.Predicted.Ref<Enemy>(Entity));
        IKController.UpdateIKTargets();
        if (Clock.Time < _nextLook) return;
        _nextLook = Clock.Time + SecondsBetweenLooks;
        body.HealthDisplayer.AlwaysVisible = StrikesUnseen(game.Predicted);
    }

    protected virtual void ShowMovement(Game game, Vector3 velocity)
    {
        if (_initialMaxSpeed == 0 && game.Verified.TryGet(Entity, out NavMeshPathfinder path))
            _initialMaxSpeed = game.Predicted.FindAsset<NavAgentConfig>(path.Config)?.Speed.ToFloat() ?? 0;
        Animator.Set("speed", _initialMaxSpeed > 0 ? velocity.Length() / _initialMaxSpeed : 0);
        Animator.Set("moveLookAngle", ViewPieces.SignedAngle(Node.Forward, velocity));
    }

    protected virtual void OnEnemyStartedAttackAnticipation(AttackType type) => Announce();
    protected virtual void OnEnemyStartedAttack(AttackType type) { }
    protected virtual void OnEnemyStartedAttackRemission(AttackType type) { }

    /// <summary>Removes the marks of an announced attack, for example when the enemy is stunned or dies.</summary>
    protected virtual void CancelAttack() { }

    protected virtual void OnWeaponAnticipation(EventWeaponAnticipation anticipation)
    {
        if (IsWeaponAttackAnimated) Animator.Play("Attack", AttackAnimationLayer);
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
        var data = WeaponView!.AnimationData;

        // Stops the hand if it is still coming back from the last shot. Otherwise, it would move against the new recoil.
        Tweens.Kill(hand);
        return hand.LocalMove(data.RecoilForce, data.BackRecoilDuration).Relative().Ease(data.BackRecoilEase)
            .OnComplete(() => hand.LocalMove(data.AimingMainHandPose.MainHandOffset, data.ForthRecoilDuration).Ease(data.ForthRecoilEase));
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
    private bool StrikesUnseen(Frame frame)
    {
        if (!IsAttacking(frame) || !GameManager.Instance!.IsInSameTeamAsLocal(frame.Ref<TargetProvider>(Entity).TargetEntity)) return false;
        if (CameraRig.Game.OrNone() is not { } camera) return false;
        var eye = camera.Node.Position.ToFixed();
        var chest = (Node.Position + Vector3.UnitY).ToFixed();
        return frame.Physics.LineCast(eye, chest, Layers.Sight, QueryOptions.Statics, out _);
    }

    private void ShowAiming(in Enemy enemy)
    {
        if (GunHand is not { } hand) return;
        bool isAiming = enemy.IsTryingToUseWeapon || enemy.IsUsingWeapon;
        Animator.Set("isAiming", isAiming);
        hand.PositionWeight = ViewPieces.MoveTowards(hand.PositionWeight, isAiming ? 1 : 0, WeightSpeed * Clock.Delta);
    }

    /// <summary>Ends states that a wrong prediction has started, since no event does.</summary>
    private void EndWrongPredictions(Frame verified)
    {
        if (body.Statuses.IsStunned && !(verified.TryGet(Entity, out Stun stun) && stun.IsActive)) OnRecoveredFromStun();
        var isKnockedDown = verified.TryGet(Entity, out KnockDown fall) && (fall.IsActive || fall.IsRecovering);
        if (!body.Statuses.IsStunned && !isKnockedDown) IKController.Enabled = true;
        if (!verified.Has<DamageOverTime>(Entity)) return;
        ref readonly var effects = ref verified.Ref<DamageOverTime>(Entity);
        if (effects.FireDot.Element == Element.Neutral) body.Statuses.End(Element.Fire);
        if (verified.Heap.List(effects.PoisonDots).Count == 0) body.Statuses.End(Element.Poison);
    }

    private void Announce()
    {
        _announcedAt = Clock.Time;
        PlayVoice();
    }

    /// <summary>Removes the marks of an announced attack that is over, or that was a wrong prediction.</summary>
    private void EndAnnouncement(Frame verified)
    {
        if (!verified.Has<Enemy>(Entity)) return;
        ref readonly var enemy = ref verified.Ref<Enemy>(Entity);
        if (enemy.CurrentAttackAnticipationHasStarted || enemy.IsUsingWeapon) return;
        _announcedAt = 0;

        // Waits until this frame's events were handled: one of them may say that the enemy has just fired, and then the mark stays.
        Invoke(CancelUnlessAnnounced, 0);
    }

    private void CancelUnlessAnnounced()
    {
        if (_announcedAt == 0) CancelAttack();
    }

    private void OnKnockedDown()
    {
        Animator.Trigger("knockDown");
        _lastHitAt = Clock.Time;
        IKController.Enabled = false;
        CancelAttack();
    }

    private void OnStunned(Element element)
    {
        if (IsDead) return;
        _lastHitAt = Clock.Time;
        IKController.Enabled = false;
        Animator.Set("isElectrified", element == Element.Electricity);
        Animator.Set("isStunned", element != Element.Electricity);
        body.Statuses.Stun(element);
        CancelAttack();
    }

    private void OnRecoveredFromStun()
    {
        IKController.Enabled = !IsDead;
        Animator.Set("isElectrified", false);
        Animator.Set("isStunned", false);
        body.Statuses.Recover();
    }
}
