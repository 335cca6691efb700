namespace Draskel.Client;

/// <summary>How a character holds a weapon. The poses of the main hand and <c>offHandOffset</c> are measured from his feet: x right, y up, z forward. Rotations
/// are in degrees. To change a single value, start from one of the methods below: <c>WeaponAnimationData.Pistol() with { recoilForce = … }</c>.</summary>
public sealed record WeaponAnimationData
{
    public readonly record struct MainHandPose(Vector3 mainHandOffset, Vector3 mainHandRotation);

    /// <summary>The character's clips while it holds this weapon.</summary>
    public MotionController? animatorOverrideController { get; init; }
    public bool isInBack { get; init; }
    public IKGoal mainHand { get; init; } = IKGoal.RightHand;

    /// <summary>An attack with the weapon moves the legs, too.</summary>
    public bool animateBottom { get; init; }
    public Vector3 weaponOffsetInMainHand { get; init; }
    public Vector3 weaponRotationInMainHand { get; init; }

    public bool shallUseMainHandIK { get; init; }
    public bool shallRotateMainHandTowardTarget { get; init; } = true;
    public bool shallDeactivateIkOnSprint { get; init; } = true;
    public MainHandPose idleMainHandPose { get; init; }
    public MainHandPose aimingMainHandPose { get; init; }
    public MainHandPose reloadingMainHandPose { get; init; }

    public bool shallUseOffHandIK { get; init; }

    /// <summary>The node on the weapon that the off hand grips. Null: the off hand moves to <c>offHandOffset</c> while the character aims.</summary>
    public Node? offHandHandle { get; init; }
    public Vector3 offHandOffset { get; init; }
    public Vector3 offHandRotation { get; init; }
    public Vector3 accessoryOffsetInOffHand { get; init; }
    public Vector3 accessoryRotationInOffHand { get; init; }

    /// <summary>How far a shot pushes the main hand.</summary>
    public Vector3 recoilForce { get; init; }
    public float backRecoilDuration { get; init; }
    public Ease backRecoilEase { get; init; }
    public float forthRecoilDuration { get; init; }
    public Ease forthRecoilEase { get; init; }

    /// <summary>A weapon for two hands: across the chest, and at the shoulder when the character aims. <c>offHandHandle</c>: a node on the weapon's
    /// fore-grip.</summary>
    public static WeaponAnimationData TwoHanded(Node offHandHandle) => Gun with
    {
        animatorOverrideController = MotionController.Of("rifleMotion"), offHandHandle = offHandHandle,
        idleMainHandPose = new(new(.17f, .83f, .21f), new(22, -40, 0)),
        aimingMainHandPose = new(new(.11f, .97f, .28f), default),
        reloadingMainHandPose = new(new(.13f, .91f, .32f), new(-48, -14, -24)),
    };

    /// <summary>A weapon for one hand, which hangs down. When the character aims, he holds it with both hands.</summary>
    public static WeaponAnimationData Pistol() => Gun with
    {
        animatorOverrideController = MotionController.Of("pistolMotion"), offHandOffset = new(-.04f, 1, .46f),
        idleMainHandPose = new(new(.36f, .74f, .22f), new(40, 0, 0)),
        aimingMainHandPose = new(new(.07f, 1.04f, .5f), default),
        reloadingMainHandPose = new(new(.12f, .96f, .36f), new(-45, -14, -20)),
    };

    /// <summary>A blade, which only clips move.</summary>
    public static WeaponAnimationData Melee() => new() { animatorOverrideController = MotionController.Of("bladeMotion") };

    static WeaponAnimationData Gun => new()
    {
        shallUseMainHandIK = true, shallUseOffHandIK = true, recoilForce = new(0, 0, -.08f),
        backRecoilDuration = .04f, backRecoilEase = Ease.OutQuad, forthRecoilDuration = .12f, forthRecoilEase = Ease.InOutSine,
    };
}
