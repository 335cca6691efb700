namespace Draskel.Client;

// What the raid tells about this character.
public sealed partial class CharacterView
{
    const float HintHeight = 2, OffHandBackSeconds = .875f;

    public void Crouch()
    {
        Weigh(MainHand, false);
        Weigh(OffHand, false);
        SetBusy(Busy.Crouching, true);
    }

    public void StandUp()
    {
        SetBusy(Busy.Crouching, false);
        IKController.LookAtIkSetting.SetWeight(0, 0);
        IKController.LookAtIkSetting.SetTransformToFollow(null);
        _aimedTarget = default;
        TakeWeapon();
    }

    protected override void OnStarted()
    {
        if (_entityView is not { } view) return;
        var own = new OwnEvents(this, view);
        own.Hear<EventTargetChanged>(static e => e.Source, e => FollowTarget(e.NewTarget));
        own.Hear<EventDashAttempted>(static e => e.Source, _ => RefuseDash());
        own.Hear<EventDashStarted>(static e => e.Source, _ => BeginDash());
        own.Hear<EventDashEnded>(static e => e.Source, _ => EndDash());
        own.Hear<EventWeaponAnticipation>(static e => e.Source, _ => Strike());
        own.Hear<EventWeaponAction>(static e => e.Source, _ => Fire());
        own.Hear<EventWeaponReloadingStarted>(static e => e.Source, Refill);
        own.Hear<EventInventoryOpened>(static e => e.owner, _ => Crouch());
        own.Hear<EventPlayerBagOpened>(static e => e.Character, _ => Crouch());
        own.Hear<EventPlayerBagClosed>(static e => e.Character, _ => StandUp());
        own.Hear<EventInteractionEnded>(static e => e.Actor, _ => StandUp());
        HearQuickActions(own);
        HearFalls(own);
        HearMoves(own);
        if (Q.IsRunning) OnResynced(Q.Game);
    }

    /// Whoever joins late has heard of no fall.
    protected override void OnResynced(Game game)
    {
        if (!IsBusy(Busy.Down)) GoDown(game.Verified);
        if (!IsBusy(Busy.Dead)) Die(game.Verified);
    }

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);

    void HearQuickActions(OwnEvents own)
    {
        own.Hear<EventQuickActionItemAnticipation>(static e => e.Owner, e =>
        {
            FreeHand(GetOffHandIKGoal());
            _accessoryInOffHand?.Active = false;
            Gesture(AnimationOf(e.Config));
        });
        own.Hear<EventQuickActionItemRecovery>(static e => e.Owner, _ => PutItemAway());
        own.Hear<EventQuickActionItemActivated>(static e => e.Owner, e =>
        {
            FreeHand(GetOffHandIKGoal());
            Cast(e.Config, true);
        });
        own.Hear<EventQuickActionItemDeactivated>(static e => e.Owner, e =>
        {
            Cast(e.Config, false);
            PutItemAway();
        });
    }

    void HearFalls(OwnEvents own)
    {
        own.Hear<EventKnockedDown>(static e => e.KnockDownInfo.Target, _ =>
        {
            Animator.Trigger("knockDown");
            SetBusy(Busy.KnockedDown, true);
        });
        own.Hear<EventRecoveredFromKnockDown>(static e => e.Source, _ => SetBusy(Busy.KnockedDown, false));
        own.Hear<EventStartedRecoveringFromLastStand>(static e => e.Source, _ => Animator.Set("horizontalVelocityMagnitude", 0));

        // Nothing would take back a fall that was only guessed. What ends one waits too, or it might overtake it.
        own.HearTrue<EventLastStandStarted>(static e => e.Source, _ => GoDown(Q.FV));
        own.HearTrue<EventRecoveredFromLastStand>(static e => e.Source, _ => Rise(Q.FV));
        own.HearTrue<EventGotUpAfterLastStand>(static e => e.Source, _ => SetBusy(Busy.Down, false));
        own.HearTrue<EventKilled>(static e => e.character, _ => Die(Q.FV));
        own.HearTrue<EventReviveStarted>(static e => e.character, _ => ComeBack());
        own.HearTrue<EventRecoveredFromRevive>(static e => e.character, _ =>
        {
            SetBusy(~Busy.None, false);
            TakeWeapon();
        });
    }

    void RefuseDash()
    {
        if (Q.IsMe(Entity)) Hint("Dash not ready");
    }

    void BeginDash()
    {
        ShowDash(true);
        _audioSource.PlayWithRandomPitch(_dodgeAudioClips);
        Tracking.TrackEvent("Raid_Dash_Started");
        if (Q.IsMe(Entity)) OnLocalPlayerStartDash.Raise();
    }

    void EndDash()
    {
        ShowDash(false);
        Tracking.TrackEvent("Raid_Dash_Done");
    }

    void ShowDash(bool dashes)
    {
        Animator.Set("isDodging", dashes);
        SetBusy(Busy.Dashing, dashes);
        ShowDust();
    }

    void Strike()
    {
        FreeHand(Hold == null ? IKGoal.RightHand : GetOffHandIKGoal());
        Animator.Set("shallAnimateBottom", Hold is { animateBottom: true });
        Animator.Trigger("attack");
    }

    void Fire()
    {
        if (IsReloading) return;

        // A blade that isn't wound up first has to be swung now.
        if (Hold is { shallUseMainHandIK: false } && WeaponView!.ItemConfig is WeaponConfig config && config.Anticipation <= 0) Strike();
        _recoilTween?.Kill(complete: true);
        _recoilTween = Recoil();
    }

    /// Some weapons throw something away when they are empty.
    void Refill(EventWeaponReloadingStarted reload)
    {
        if (reload.Weapon.CurrentAmmo != 0) return;
        if (reload.Weapon.Config.Find(Q.FV) is { OnReloadingStartedSubEntityPrototype.IsNone: false } config)
        {
            FreeHand(GetOffHandIKGoal());
            if (config.OnReloadingStartedAnimation != QuickActionItemAnimation.CLICK) Gesture(config.OnReloadingStartedAnimation);
        }
        Invoke(GripWithOffHand, OffHandBackSeconds);
    }

    void Gesture(QuickActionItemAnimation animation)
    {
        var trigger = animation switch
        {
            QuickActionItemAnimation.THROW => "throw",
            QuickActionItemAnimation.SLAM_DOWN => "cast",
            QuickActionItemAnimation.CLICK => "click",
            QuickActionItemAnimation.INGEST => "ingest",
            QuickActionItemAnimation.SELF_INJECTION => "selfInjection",
            QuickActionItemAnimation.SLASH => "slash",
            _ => null,
        };
        if (trigger != null) Animator.Trigger(trigger);
    }

    void Cast(AssetGuid item, bool casts)
    {
        if (AnimationOf(item) != QuickActionItemAnimation.CASTING) return;
        Animator.Set("isCasting", casts);
        SetBusy(Busy.Casting, casts);
    }

    void PutItemAway()
    {
        GripWithOffHand();
        _accessoryInOffHand?.Active = !IsBusy(~KeepsWeapon);
    }

    void GoDown(Frame verified)
    {
        if (!verified.TryGet(Entity, out LastStand stand) || !stand.IsActive) return;
        Animator.Set("isDown", true);
        Animator.Trigger("lastStand");
        SetBusy(Busy.Down, true);
    }

    void Rise(Frame verified)
    {
        if (!verified.TryGet(Entity, out LastStand stand)) return;
        Animator.Set("isDown", false);
        Hint($"{stand.CurrentCharges} revive{(stand.CurrentCharges < 2 ? "" : "s")} left");
    }

    void Die(Frame verified)
    {
        if (!verified.TryGet(Entity, out Health health) || !health.IsDead) return;
        SetBusy(Busy.Dead, true);
        if (Animator.StateOf() == "Executed") return;
        Animator.Controller = InitialAnimatorController;
        Animator.Set("isStunned", false);
        Animator.Set("isElectrified", false);
        Animator.Set("isDead", true);
    }

    /// A defibrillator works in the very tick of the death, before anybody has fallen: its clip begins with the fall.
    void ComeBack()
    {
        if (!IsBusy(Busy.Dead)) return;
        Animator.CrossFade(Animator.StateOf() is "Dead" or "Collapsed" or "Executed" ? "GetUp" : "Revive", .05f);
        Animator.Set("isDead", false);
        Animator.Set("isDown", false);
    }

    void Hint(string text) => DamageNumbersDisplayer.Instance?.DisplayHint(text, Node.Position + Vector3.UnitY * HintHeight);

    static QuickActionItemAnimation AnimationOf(AssetGuid item) =>
        Q.FV.FindAsset<QuickActionItemConfig>(item)?.Animation ?? QuickActionItemAnimation.NONE;
}
