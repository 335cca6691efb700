namespace Draskel.Client;

/// <summary>How a character holds a weapon. The poses of the main hand and <c>OffHandOffset</c> are measured from his feet: x right, y up, z forward. Rotations
/// are in degrees. To change a single value, start from one of the methods below: <c>WeaponAnimationData.Pistol() with { RecoilForce = … }</c>.</summary>
public sealed record WeaponAnimationData
{
    public readonly record struct MainHandPose(Vector3 MainHandOffset, Vector3 MainHandRotation);

    /// <summary>The character's clips while it holds this weapon.</summary>
    public MotionController? AnimatorOverrideController { get; init; }
    public bool IsInBack { get; init; }
    public IKGoal MainHand { get; init; } = IKGoal.RightHand;

    /// <summary>An attack with the weapon moves the legs, too.</summary>
    public bool AnimateBottom { get; init; }
    public Vector3 WeaponOffsetInMainHand { get; init; }
    public Vector3 WeaponRotationInMainHand { get; init; }

    public bool ShallUseMainHandIK { get; init; }
    public bool ShallRotateMainHandTowardTarget { get; init; } = true;
    public bool ShallDeactivateIKOnSprint { get; init; } = true;
    public MainHandPose IdleMainHandPose { get; init; }
    public MainHandPose AimingMainHandPose { get; init; }
    public MainHandPose ReloadingMainHandPose { get; init; }

    public bool ShallUseOffHandIK { get; init; }

    /// <summary>The node on the weapon that the off hand grips. Null: the off hand moves to <c>OffHandOffset</c> while the character aims.</summary>
    public Node? OffHandHandle { get; init; }
    public Vector3 OffHandOffset { get; init; }
    public Vector3 OffHandRotation { get; init; }
    public Vector3 AccessoryOffsetInOffHand { get; init; }
    public Vector3 AccessoryRotationInOffHand { get; init; }

    /// <summary>How far a shot pushes the main hand.</summary>
    public Vector3 RecoilForce { get; init; }
    public float BackRecoilDuration { get; init; }
    public Ease BackRecoilEase { get; init; }
    public float ForthRecoilDuration { get; init; }
    public Ease ForthRecoilEase { get; init; }

    /// <summary>A weapon for two hands: across the chest, and at the shoulder when the character aims. <c>offHandHandle</c>: a node on the weapon's
    /// fore-grip.</summary>
    public static WeaponAnimationData TwoHanded(Node offHandHandle) => Gun with
    {
        AnimatorOverrideController = MotionController.Of("rifleMotion"), OffHandHandle = offHandHandle,
        IdleMainHandPose = new(new(.17f, .83f, .21f), new(22, -40, 0)),
        AimingMainHandPose = new(new(.11f, .97f, .28f), default),
        ReloadingMainHandPose = new(new(.13f, .91f, .32f), new(-48, -14, -24)),
    };

    /// <summary>A weapon for one hand, which hangs down. When the character aims, he holds it with both hands.</summary>
    public static WeaponAnimationData Pistol() => Gun with
    {
        AnimatorOverrideController = MotionController.Of("pistolMotion"), OffHandOffset = new(-.04f, 1, .46f),
        IdleMainHandPose = new(new(.36f, .74f, .22f), new(40, 0, 0)),
        AimingMainHandPose = new(new(.07f, 1.04f, .5f), default),
        ReloadingMainHandPose = new(new(.12f, .96f, .36f), new(-45, -14, -20)),
    };

    /// <summary>A blade, which only clips move.</summary>
    public static WeaponAnimationData Melee() => new() { AnimatorOverrideController = MotionController.Of("bladeMotion") };

    private static WeaponAnimationData Gun => new()
    {
        ShallUseMainHandIK = true, ShallUseOffHandIK = true, RecoilForce = new(0, 0, -.08f),
        BackRecoilDuration = .04f, BackRecoilEase = Ease.OutQuad, ForthRecoilDuration = .12f, ForthRecoilEase = Ease.InOutSine,
    };
}
