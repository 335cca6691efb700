using Draskel.Engine.Figures;
using static Draskel.Client.IKController;
using static Draskel.Client.WeaponAnimationData;

namespace Draskel.Client;

// Shows the character's weapon, and the hands that carry, aim and reload it.
public sealed partial class CharacterView
{
    const float HandSeconds = .125f;

    Target _aimedTarget;
    Tween? _recoilTween;
    Node? _accessoryInOffHand;

    public WeaponView? WeaponView
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            TakeWeapon();
        }
    }

    WeaponAnimationData? Hold => WeaponView?.AnimationData;
    IKSetting MainHand => IKController.GetIKSetting(GetMainHandIKGoal())!;
    IKSetting OffHand => IKController.GetIKSetting(GetOffHandIKGoal())!;

    public IKGoal GetMainHandIKGoal() => Hold?.mainHand ?? IKGoal.RightHand;
    public IKGoal GetOffHandIKGoal() => GetMainHandIKGoal() == IKGoal.RightHand ? IKGoal.LeftHand : IKGoal.RightHand;

    /// <summary>Plays the recoil of one shot. Returns its first half.</summary>
    public Tween? Recoil() => Hold is not { } hold ? null : MainHand
        .SetTargetPosition(hold.recoilForce, isLocal: true, hold.backRecoilDuration)!.Relative().Ease(hold.backRecoilEase)
        .OnComplete(EndRecoil);

    /// <summary>Puts the off hand back on the weapon, if the weapon needs it now.</summary>
    public void GripWithOffHand()
    {
        var grips = Hold is { shallUseOffHandIK: true } hold && (hold.offHandHandle != null || IsAiming && !IsReloading);
        SetHandWeight(OffHand, grips);
    }

    /// <summary>Lets animation clips move this hand instead of the weapon's pose.</summary>
    public void FreeHand(IKGoal hand)
    {
        SetHandWeight(IKController.GetIKSetting(hand)!, false);
        Animator.Set("isRightHand", hand == IKGoal.RightHand);
    }

    // Moves the hand back after the recoil. Where to depends on whether the character still aims now.
    void EndRecoil()
    {
        if (Hold is not { } hold) return;
        var pose = IsAiming ? hold.aimingMainHandPose : hold.idleMainHandPose;
        MainHand.SetTargetPosition(pose.mainHandOffset, isLocal: true, hold.forthRecoilDuration)!.Ease(hold.forthRecoilEase);
    }

    void TakeWeapon()
    {
        IsAiming = false;
        IsReloading = false;
        _accessoryInOffHand?.Destroy();
        _accessoryInOffHand = null;
        foreach (var hand in (ReadOnlySpan<IKSetting>)[MainHand, OffHand])
        {
            hand.SetTransformToMimic(null);
            hand.SetTransformToLookAt(null);
            SetHandWeight(hand, false);
        }
        Animator.Controller = Hold?.animatorOverrideController ?? InitialAnimatorController;
        ShowWeapon(!IsBusy(~KeepsWeapon));
        if (WeaponView is not { AnimationData: var hold } weapon) return;

        Attach(weapon.Node, hold.isInBack ? SpineBone : IsInGrip(hold) ? skeleton[Part.Weapon] : MainHand.Bone, default, default);
        if (weapon.Node.Children is [var model, ..])
        {
            model.LocalPosition = hold.weaponOffsetInMainHand;
            model.LocalEuler = hold.weaponRotationInMainHand;
        }
        if (weapon.OffHandAccessory is { } accessory)
            Attach(_accessoryInOffHand = accessory(), OffHand.Bone, hold.accessoryOffsetInOffHand, hold.accessoryRotationInOffHand);

        if (hold.shallUseOffHandIK) OffHand.SetTransformToMimic(hold.offHandHandle);
        PlaceOffHand(hold);
        SetMainHandWeight();
        if (hold.shallUseMainHandIK) Pose(hold.idleMainHandPose);
    }

    /// <summary>Shows or hides the weapon. Clips close the hands around the model in <c>skeleton.Held</c>, so <c>Held</c> is null while the weapon is
    /// hidden.</summary>
    void ShowWeapon(bool shows)
    {
        WeaponView?.Node.Active = shows;
        _accessoryInOffHand?.Active = shows;
        skeleton.Held = shows && WeaponView is { MeshRenderers: [var model, ..] } && IsInGrip(Hold!) ? model.Mesh : null;
    }

    void FollowAiming()
    {
        if (IsReloading || Hold is not { } hold) return;
        PlaceOffHand(hold);
        if (!hold.shallUseMainHandIK) return;
        if (IsAiming) Pose(hold.aimingMainHandPose).OnComplete(() => MainHand.SetTransformToLookAt(null));
        else Lower(hold.idleMainHandPose);
    }

    void FollowReloading()
    {
        if (IsReloading) _recoilTween?.Kill(complete: true);
        if (Hold is not { shallUseMainHandIK: true } hold) return;
        if (IsReloading)
        {
            Lower(hold.reloadingMainHandPose);

            // The clip "reload" moves the off hand, which fetches the magazine.
            SetHandWeight(OffHand, false);
            Animator.Trigger("reload");
            return;
        }
        SetMainHandWeight();
        Pose(IsAiming ? hold.aimingMainHandPose : hold.idleMainHandPose);
        PlaceOffHand(hold);
    }

    void FollowSprinting()
    {
        if (Hold is not { shallUseMainHandIK: true, shallDeactivateIkOnSprint: true }) return;
        if (IsSprinting && WeaponView!.ItemConfig is WeaponConfig config)
            Animator.Set("sprintSpeedMultiplier", config.BaseMoveSpeedMultiplier.ToFloat());
        SetMainHandWeight();
    }

    void FollowTarget(EntityHandle target)
    {
        var seen = EntityViews.Find(target)?.Node;
        if (seen == null || !Q.FV.TryGet(target, out _aimedTarget))
        {
            _aimedTarget = default;
            seen = null;
        }
        var offset = _aimedTarget.Offset.ToVector();
        IKController.LookAtIkSetting.SetTransformToFollow(seen, offset);
        if (seen == null) IKController.LookAtIkSetting.SetWeight(0, 0);

        // A weapon that is being reloaded points at nobody.
        if (IsReloading || Hold is not { shallUseMainHandIK: true } hold) return;
        if (seen == null && !IsAiming) Lower(hold.idleMainHandPose);
        else Pose(hold.aimingMainHandPose);
        MainHand.SetTransformToLookAt(IsAiming && hold.shallRotateMainHandTowardTarget ? seen : null, offset);
        PlaceOffHand(hold);
        SetMainHandWeight();
    }

    /// <summary>Moves the weapon into a pose in which it points at nobody, whatever the hand was doing.</summary>
    void Lower(MainHandPose pose)
    {
        Pose(pose, shallOverride: true);
        MainHand.SetTransformToLookAt(null);
        SetHandWeight(MainHand, IsReloading || !IsSprinting || !Hold!.shallDeactivateIkOnSprint);
    }

    Tween Pose(MainHandPose pose, bool shallOverride = false)
    {
        var move = MainHand.SetTargetPosition(pose.mainHandOffset, isLocal: true, HandSeconds, shallOverride)!;
        MainHand.SetTargetRotation(Angles.Rotation(pose.mainHandRotation), isLocal: true, HandSeconds);
        return move;
    }

    void PlaceOffHand(WeaponAnimationData hold)
    {
        if (!hold.shallUseOffHandIK) return;
        GripWithOffHand();
        if (hold.offHandHandle != null) return;
        OffHand.SetTargetPosition(hold.offHandOffset, isLocal: true, HandSeconds);
        OffHand.SetTargetRotation(Angles.Rotation(hold.offHandRotation), isLocal: true, HandSeconds);
    }

    void SetMainHandWeight()
    {
        var isPosed = Hold is { shallUseMainHandIK: true } hold && !(hold.shallDeactivateIkOnSprint && IsSprinting);
        SetHandWeight(MainHand, isPosed);
    }

    /// <summary>Whether the weapon hangs on the skeleton's bone for weapons, which is in the right hand. This bone can turn by itself, while a hand only turns
    /// with its forearm.</summary>
    static bool IsInGrip(WeaponAnimationData hold) => hold is { isInBack: false, mainHand: IKGoal.RightHand };

    static void SetHandWeight(IKSetting hand, bool isPosed) => hand.SetWeight(isPosed ? 1 : 0, isPosed ? 1 : 0);

    static void Attach(Node thing, Node bone, Vector3 position, Vector3 euler)
    {
        thing.SetParent(bone, keepWorld: false);
        thing.LocalPosition = position;
        thing.LocalEuler = euler;
        thing.LocalScale = Vector3.One;
        thing.SetLayer(bone.Layer, withChildren: true);
    }
}
