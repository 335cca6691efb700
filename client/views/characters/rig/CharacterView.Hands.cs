using Draskel.Engine.Figures;
using static Draskel.Client.IKController;
using static Draskel.Client.WeaponAnimationData;

namespace Draskel.Client;

// Shows the character's weapon, and the hands that carry, aim and reload it.
public sealed partial class CharacterView
{
    private const float HandSeconds = .125f;

    private Target _aimedTarget;
    private Tween? _recoilTween;
    private Node? _accessoryInOffHand;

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

    private WeaponAnimationData? Hold => WeaponView?.AnimationData;
    private IKSetting MainHand => IKController.GetIKSetting(GetMainHandIKGoal())!;
    private IKSetting OffHand => IKController.GetIKSetting(GetOffHandIKGoal())!;

    public IKGoal GetMainHandIKGoal() => Hold?.MainHand ?? IKGoal.RightHand;
    public IKGoal GetOffHandIKGoal() => GetMainHandIKGoal() == IKGoal.RightHand ? IKGoal.LeftHand : IKGoal.RightHand;

    /// <summary>Plays the recoil of one shot. Returns its first half.</summary>
    public Tween? Recoil() => Hold is not { } hold ? null : MainHand
        .SetTargetPosition(hold.RecoilForce, isLocal: true, hold.BackRecoilDuration)!.Relative().Ease(hold.BackRecoilEase)
        .OnComplete(EndRecoil);

    /// <summary>Puts the off hand back on the weapon, if the weapon needs it now.</summary>
    public void GripWithOffHand()
    {
        var grips = Hold is { ShallUseOffHandIK: true } hold && (hold.OffHandHandle != null || IsAiming && !IsReloading);
        SetHandWeight(OffHand, grips);
    }

    /// <summary>Lets animation clips move this hand instead of the weapon's pose.</summary>
    public void FreeHand(IKGoal hand)
    {
        SetHandWeight(IKController.GetIKSetting(hand)!, false);
        Animator.Set("isRightHand", hand == IKGoal.RightHand);
    }

    // Moves the hand back after the recoil. Where to depends on whether the character still aims now.
    private void EndRecoil()
    {
        if (Hold is not { } hold) return;
        var pose = IsAiming ? hold.AimingMainHandPose : hold.IdleMainHandPose;
        MainHand.SetTargetPosition(pose.MainHandOffset, isLocal: true, hold.ForthRecoilDuration)!.Ease(hold.ForthRecoilEase);
    }

    private void TakeWeapon()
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
        Animator.Controller = Hold?.AnimatorOverrideController ?? InitialAnimatorController;
        ShowWeapon(!IsBusy(~KeepsWeapon));
        if (WeaponView is not { AnimationData: var hold } weapon) return;

        Attach(weapon.Node, hold.IsInBack ? SpineBone : IsInGrip(hold) ? _skeleton[Part.Weapon] : MainHand.Bone, default, default);
        if (weapon.Node.Children is [var model, ..])
        {
            model.LocalPosition = hold.WeaponOffsetInMainHand;
            model.LocalEuler = hold.WeaponRotationInMainHand;
        }
        if (weapon.OffHandAccessory is { } accessory)
            Attach(_accessoryInOffHand = accessory(), OffHand.Bone, hold.AccessoryOffsetInOffHand, hold.AccessoryRotationInOffHand);

        if (hold.ShallUseOffHandIK) OffHand.SetTransformToMimic(hold.OffHandHandle);
        PlaceOffHand(hold);
        SetMainHandWeight();
        if (hold.ShallUseMainHandIK) Pose(hold.IdleMainHandPose);
    }

    /// <summary>Shows or hides the weapon. Clips close the hands around the model in <c>_skeleton.Held</c>, so <c>Held</c> is null while the weapon is
    /// hidden.</summary>
    private void ShowWeapon(bool shows)
    {
        WeaponView?.Node.Active = shows;
        _accessoryInOffHand?.Active = shows;
        _skeleton.Held = shows && WeaponView is { MeshRenderers: [var model, ..] } && IsInGrip(Hold!) ? model.Mesh : null;
    }

    private void FollowAiming()
    {
        if (IsReloading || Hold is not { } hold) return;
        PlaceOffHand(hold);
        if (!hold.ShallUseMainHandIK) return;
        if (IsAiming) Pose(hold.AimingMainHandPose).OnComplete(() => MainHand.SetTransformToLookAt(null));
        else Lower(hold.IdleMainHandPose);
    }

    private void FollowReloading()
    {
        if (IsReloading) _recoilTween?.Kill(complete: true);
        if (Hold is not { ShallUseMainHandIK: true } hold) return;
        if (IsReloading)
        {
            Lower(hold.ReloadingMainHandPose);

            // The clip "reload" moves the off hand, which fetches the magazine.
            SetHandWeight(OffHand, false);
            Animator.Trigger("reload");
            return;
        }
        SetMainHandWeight();
        Pose(IsAiming ? hold.AimingMainHandPose : hold.IdleMainHandPose);
        PlaceOffHand(hold);
    }

    private void FollowSprinting()
    {
        if (Hold is not { ShallUseMainHandIK: true, ShallDeactivateIKOnSprint: true }) return;
        if (IsSprinting && WeaponView!.ItemConfig is WeaponConfig config)
            Animator.Set("sprintSpeedMultiplier", config.BaseMoveSpeedMultiplier.ToFloat());
        SetMainHandWeight();
    }

    private void FollowTarget(EntityHandle target)
    {
        var seen = EntityViews.Find(target)?.Node;
        if (seen == null || !Q.FV.TryGet(target, out _aimedTarget))
        {
            _aimedTarget = default;
            seen = null;
        }
        var offset = _aimedTarget.Offset.ToVector();
        IKController.LookAt.SetTransformToFollow(seen, offset);
        if (seen == null) IKController.LookAt.SetWeight(0, 0);

        // A weapon that is being reloaded points at nobody.
        if (IsReloading || Hold is not { ShallUseMainHandIK: true } hold) return;
        if (seen == null && !IsAiming) Lower(hold.IdleMainHandPose);
        else Pose(hold.AimingMainHandPose);
        MainHand.SetTransformToLookAt(IsAiming && hold.ShallRotateMainHandTowardTarget ? seen : null, offset);
        PlaceOffHand(hold);
        SetMainHandWeight();
    }

    /// <summary>Moves the weapon into a pose in which it points at nobody, whatever the hand was doing.</summary>
    private void Lower(MainHandPose pose)
    {
        Pose(pose, shallOverride: true);
        MainHand.SetTransformToLookAt(null);
        SetHandWeight(MainHand, IsReloading || !IsSprinting || !Hold!.ShallDeactivateIKOnSprint);
    }

    private Tween Pose(MainHandPose pose, bool shallOverride = false)
    {
        var move = MainHand.SetTargetPosition(pose.MainHandOffset, isLocal: true, HandSeconds, shallOverride)!;
        MainHand.SetTargetRotation(Angles.Rotation(pose.MainHandRotation), isLocal: true, HandSeconds);
        return move;
    }

    private void PlaceOffHand(WeaponAnimationData hold)
    {
        if (!hold.ShallUseOffHandIK) return;
        GripWithOffHand();
        if (hold.OffHandHandle != null) return;
        OffHand.SetTargetPosition(hold.OffHandOffset, isLocal: true, HandSeconds);
        OffHand.SetTargetRotation(Angles.Rotation(hold.OffHandRotation), isLocal: true, HandSeconds);
    }

    private void SetMainHandWeight()
    {
        var isPosed = Hold is { ShallUseMainHandIK: true } hold && !(hold.ShallDeactivateIKOnSprint && IsSprinting);
        SetHandWeight(MainHand, isPosed);
    }

    /// <summary>Whether the weapon hangs on the skeleton's bone for weapons, which is in the right hand. This bone can turn by itself, while a hand only turns
    /// with its forearm.</summary>
    private static bool IsInGrip(WeaponAnimationData hold) => hold is { IsInBack: false, MainHand: IKGoal.RightHand };

    private static void SetHandWeight(IKSetting hand, bool isPosed) => hand.SetWeight(isPosed ? 1 : 0, isPosed ? 1 : 0);

    private static void Attach(Node thing, Node bone, Vector3 position, Vector3 euler)
    {
        thing.SetParent(bone, keepWorld: false);
        thing.LocalPosition = position;
        thing.LocalEuler = euler;
        thing.LocalScale = Vector3.One;
        thing.SetLayer(bone.Layer, withChildren: true);
    }
}
