namespace Draskel.Lockstep;

/// <summary>How a body that walks is moved, and how other objects push it.</summary>
[AssetFolder("bodies"), ByName]
public sealed class CharacterControllerConfig : Asset
{
    public static CharacterControllerConfig Default { get; } = new();

    [Allowed(Above = "0", To = "30")] public Fixed MaxSpeed = Fixed.Ratio(45, 10);
    [Allowed(0, 5)] public Fixed Radius = Fixed.Ratio(4, 10);
    public bool AirControl;

    /// <summary>How fast a falling body loses its horizontal speed. In each tick it loses this part of it, multiplied by the tick's length in
    /// seconds.</summary>
    [Allowed(0, 1000)] public Fixed Braking = 5;
    public Fixed BaseJumpImpulse;

    /// <summary>How strongly a falling body is pulled. Values above zero pull it down.</summary>
    [Allowed(-100, 100)] public Fixed Gravity = 10;

    /// <summary>If the body is deeper than this inside of an obstacle, it is moved out at once. Otherwise, each tick moves it by the part
    /// <c>PenetrationCorrection</c> of the way.</summary>
    public Fixed MaxPenetration = Fixed.Ratio(1, 10);
    public Fixed PenetrationCorrection = Fixed.Half;
    public LayerMask LayerMask = Layers.Solid;
}

[AssetReference(typeof(CharacterControllerConfig))] public partial struct AssetRefCharacterControllerConfig;

/// <summary>A body that a player steers.</summary>
[Component(FrameworkIndex = 4)]
public partial struct CharacterController3D
{
    public AssetRefCharacterControllerConfig Config;

    /// <summary>The body's greatest speed, without effects that make it faster or slower. It is copied from the configuration.</summary>
    [Allowed(0, 30)] public Fixed MaxSpeed;
    public FixedVector3 Velocity;
    public Bool32 Grounded;
    public Bool32 Jumped;

    public readonly CharacterControllerConfig ConfigOf(Frame frame) => Config.Find(frame) ?? CharacterControllerConfig.Default;

    /// <summary>Finds out where the body can go. This doesn't move it.</summary>
    public static CharacterMovement ComputeRawMovement(Frame frame, EntityHandle entity, FixedVector3 direction)
    {
        var config = frame.Ref<CharacterController3D>(entity).ConfigOf(frame);
        return CharacterMovement.Compute(frame, entity, config, direction);
    }
}
