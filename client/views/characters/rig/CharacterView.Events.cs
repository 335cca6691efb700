namespace Draskel.Client;

// Shows the simulation's events about this character.
public sealed partial class CharacterView
{
    private const float HintHeight = 2, OffHandBackSeconds = .875f;

    public void Crouch()
    {
        SetHandWeight(MainHand, false);
        SetHandWeight(OffHand, false);
        SetBusy(Busy.Crouching, true);
    }

    public void StandUp()
    {
        SetBusy(Busy.Crouching, false);
        IKController.LookAt.SetWeight(0, 0);
        IKController.LookAt.SetTransformToFollow(null);
        _aimedTarget = default;
        TakeWeapon();
    }

    protected override void OnStarted()
    {
        if (_entityView is not { } view) return;
        var own = new EntityEvents(this, view);
        own.Hear<EventTargetChanged>(static e => e.Source, e => FollowTarget(e.NewTarget));
        own.Hear<EventDashAttempted>(static e => e.Source, _ => RefuseDash());
        own.Hear<EventDashStarted>(static e => e.Source, _ => BeginDash());
        own.HearTrue<EventDashStarted>(static e => e.Source, static _ => Tracking.TrackEvent("Raid_Dash_Started"));
        own.HearTrue<EventDashEnded>(static e => e.Source, static _ => Tracking.TrackEvent("Raid_Dash_Done"));
        own.Hear<EventWeaponAnticipation>(static e => e.Source, _ => Strike());
        own.Hear<EventWeaponAction>(static e => e.Source, _ => Fire());
        own.Hear<EventWeaponReloadingStarted>(static e => e.Source, StartReloading);

        // The character kneels only when the event is confirmed. After a wrong prediction, no event would let him get up again.
        own.HearTrue<EventInventoryOpened>(static e => e.Owner, _ => Crouch());
        own.HearTrue<EventPlayerBagOpened>(static e => e.Character, _ => Crouch());
        own.HearTrue<EventPlayerBagClosed>(static e => e.Character, _ => StandUp());
        own.HearTrue<EventInteractionEnded>(static e => e.Actor, _ => StandUp());
        HearQuickActions(own);
        HearFalls(own);
        HearMoves(own);
        if (Q.IsRunning) OnResynced(Q.Game);
    }

    /// <summary>Reads from the frame whether the character is down or dead: a player who joins late has missed these events.</summary>
    protected override void OnResynced(Game game)
    {
        if (!IsBusy(Busy.Down)) GoDown(game.Verified);
        if (!IsBusy(Busy.Dead)) Die(game.Verified);
    }

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);

    private void HearQuickActions(EntityEvents own)
    {
        own.Hear<EventQuickActionItemAnticipation>(static e => e.Owner, e =>
        {
            FreeHand(GetOffHandIKGoal());
            _accessoryInOffHand?.Active = false;
            Gesture(AnimationOf(e.Config));
        });
        own.Hear<EventQuickActionItemRecovery>(static e => e.Owner, _ => PutItemAway());
        own.Hear<EventQuickActionItemActivated>(static e => e.Owner, _ => FreeHand(GetOffHandIKGoal()));
        own.Hear<EventQuickActionItemDeactivated>(static e => e.Owner, _ => PutItemAway());
    }

    private void HearFalls(EntityEvents own)
    {
        own.Hear<EventStartedRecoveringFromLastStand>(static e => e.Source, _ => Animator.Set("horizontalVelocityMagnitude", 0));

        // A fall is only shown when it is confirmed, since no event would take back a wrong prediction. Events that end a fall wait, too. Otherwise, they could
        // come before it.
        own.HearTrue<EventLastStandStarted>(static e => e.Source, _ => GoDown(Q.FV));
        own.HearTrue<EventRecoveredFromLastStand>(static e => e.Source, _ => Rise(Q.FV));
        own.HearTrue<EventGotUpAfterLastStand>(static e => e.Source, _ => SetBusy(Busy.Down, false));
        own.HearTrue<EventKilled>(static e => e.Character, _ => Die(Q.FV));
        own.HearTrue<EventReviveStarted>(static e => e.Character, _ => ComeBack());
        own.HearTrue<EventRecoveredFromRevive>(static e => e.Character, _ =>
        {
            SetBusy(~Busy.None, false);
            TakeWeapon();
        });
    }

    private void RefuseDash()
    {
        if (Q.IsMe(Entity)) Hint("Dash not ready");
    }

    private void BeginDash()
    {
        _audioSource.PlayWithRandomPitch(DodgeAudioClips);
        if (Q.IsMe(Entity)) OnLocalPlayerStartDash.Raise();
    }

    /// <summary>Shows whether the character dashes, is knocked down or casts. This is read from the frame: if an event of a wrong prediction started one of
    /// these states, no other event would end it.</summary>
    private void ShowStates(Game game)
    {
        var verified = game.Verified;

        // The local player's character dashes at once, as predicted. For others, the dash is shown when it is confirmed. Otherwise, they would start and stop
        // after each wrong prediction.
        var newest = Q.IsMe(Entity) ? game.Predicted : verified;
        if (TrySetBusy(Busy.Dashing, newest.TryGet(Entity, out Dash dash) && dash.IsDashing))
        {
            Animator.Set("isDodging", dash.IsDashing);
            ShowDust();
        }
        var isThrown = verified.TryGet(Entity, out KnockDown fall) && fall.IsActive;
        if (TrySetBusy(Busy.KnockedDown, isThrown) && isThrown) Animator.Trigger("knockDown");
        if (TrySetBusy(Busy.Casting, IsCasting(verified))) Animator.Set("isCasting", IsBusy(Busy.Casting));
    }

    private bool TrySetBusy(Busy reason, bool holds)
    {
        if (IsBusy(reason) == holds) return false;
        SetBusy(reason, holds);
        return true;
    }

    private bool IsCasting(Frame frame) =>
        frame.Has<QuickActionItemSlot1>(Entity) && IsCasting(frame.Ref<QuickActionItemSlot1>(Entity).QuickActionInventoryItem)
        || frame.Has<QuickActionItemSlot2>(Entity) && IsCasting(frame.Ref<QuickActionItemSlot2>(Entity).QuickActionInventoryItem);

    private static bool IsCasting(in InventoryItem item) =>
        !item.IsNull() && item.Data.QuickActionItem.IsInUse && AnimationOf(item.Config.Id) == QuickActionItemAnimation.Casting;

    private void Strike()
    {
        FreeHand(Hold == null ? IKGoal.RightHand : GetOffHandIKGoal());
        Animator.Set("shallAnimateBottom", Hold is { AnimateBottom: true });
        Animator.Trigger("attack");
    }

    private void Fire()
    {
        if (IsReloading) return;

        // Swings a blade that has no wind-up. Others are swung when they wind up.
        if (Hold is { ShallUseMainHandIK: false } && WeaponView!.ItemConfig is WeaponConfig config && config.Anticipation <= 0) Strike();
        _recoilTween?.Kill(complete: true);
        _recoilTween = Recoil();
    }

    /// <summary>Shows what the off hand does when an empty weapon is reloaded. If the weapon leaves something behind then, such as a mine, the hand first lets
    /// go of the weapon.</summary>
    private void StartReloading(EventWeaponReloadingStarted reload)
    {
        if (reload.Weapon.CurrentAmmo != 0) return;
        if (reload.Weapon.Config.Find(Q.FV) is { OnReloadingStartedSubEntityPrototype.IsNone: false } config)
        {
            FreeHand(GetOffHandIKGoal());
            if (config.OnReloadingStartedAnimation != QuickActionItemAnimation.Click) Gesture(config.OnReloadingStartedAnimation);
        }
        Invoke(GripWithOffHand, OffHandBackSeconds);
    }

    private void Gesture(QuickActionItemAnimation animation)
    {
        var trigger = animation switch
        {
            QuickActionItemAnimation.Throw => "throw",
            QuickActionItemAnimation.SlamDown => "cast",
            QuickActionItemAnimation.Click => "click",
            QuickActionItemAnimation.Ingest => "ingest",
            QuickActionItemAnimation.SelfInjection => "selfInjection",
            QuickActionItemAnimation.Slash => "slash",
            _ => null,
        };
        if (trigger != null) Animator.Trigger(trigger);
    }

    private void PutItemAway()
    {
        GripWithOffHand();
        _accessoryInOffHand?.Active = !IsBusy(~KeepsWeapon);
    }

    private void GoDown(Frame verified)
    {
        if (!verified.TryGet(Entity, out LastStand stand) || !stand.IsActive) return;
        Animator.Set("isDown", true);
        Animator.Trigger("lastStand");
        SetBusy(Busy.Down, true);
    }

    private void Rise(Frame verified)
    {
        if (!verified.TryGet(Entity, out LastStand stand)) return;
        Animator.Set("isDown", false);

        // Waits until the ring of the character's last seconds has vanished, since it would cover the words.
        var left = $"{stand.CurrentCharges} revive{(stand.CurrentCharges < 2 ? "" : "s")} left";
        Invoke(() => Hint(left), LastStandTimerView.PopSeconds);
    }

    private void Die(Frame verified)
    {
        if (!verified.TryGet(Entity, out Health health) || !health.IsDead) return;
        SetBusy(Busy.Dead, true);
        if (Animator.StateOf() == "Executed") return;
        Animator.Controller = InitialAnimatorController;
        Animator.Set("isStunned", false);
        Animator.Set("isElectrified", false);
        Animator.Set("isDead", true);
    }

    /// <summary>Lets a dead character get up. A defibrillator works in the tick of the death, before the figure has fallen, so the clip "Revive" begins with
    /// the fall.</summary>
    private void ComeBack()
    {
        if (!IsBusy(Busy.Dead)) return;
        Animator.CrossFade(Animator.StateOf() is "Dead" or "Collapsed" or "Executed" ? "GetUp" : "Revive", .05f);
        Animator.Set("isDead", false);
        Animator.Set("isDown", false);
    }

    private void Hint(string text) => DamageNumbersDisplayer.Instance?.DisplayHint(text, Node.Position + Vector3.UnitY * HintHeight);

    private static QuickActionItemAnimation AnimationOf(AssetGuid item) =>
        Q.FV.FindAsset<QuickActionItemConfig>(item)?.Animation ?? QuickActionItemAnimation.None;
}
