using Draskel.Engine.Models;

namespace Draskel.Client;

// Builds the weapon's template. The first child is the model, which the character's rig poses. The muzzle and the grip for the other hand hang on the model.
public partial class WeaponView
{
    /// <summary>How far barrels lie above the hand.</summary>
    private const float BarrelHeight = .035f;

    /// <summary>How far ahead the muzzle lies if the model doesn't say it, such as on turrets and drones.</summary>
    private const float UsualMuzzle = .45f;

    /// <summary>A weapon whose kick is at least <c>HeavyKick</c> swells for a moment with each shot.</summary>
    private const float HeavyKick = .07f, Swelling = .18f;

    /// <summary>How long most lasers are. Only an enemy sniper's is as long as his shots reach.</summary>
    protected const float AimingLineLength = 3.75f;

    private const float HudWidth = 170;

    private readonly AudioSource _discreteAudioSource = new() { SpatialBlend = 1 };
    private readonly AudioSource _continuousAudioSource = new() { SpatialBlend = 1, Loop = true };
    private readonly CameraShake _impulseSource = new();
    private readonly PunchFeedback _feedbackPlayer = new();
    private EffectsVersion _allyEffects, _enemyEffects;
    private ParticleEffect? _muzzleSmokeEffect;

    public WeaponAnimationData AnimationData { get; private set; } = null!;

    /// <summary>Where shots leave the weapon. It looks along the barrel.</summary>
    public Node Muzzle { get; } = new("Muzzle");
    public Line? Laser { get; protected set; }
    public Light? FlashLight { get; private set; }
    public Renderer[] MeshRenderers { get; protected set; } = [];

    /// <summary>Makes the object in the other hand. Null: that hand holds the weapon, or nothing.</summary>
    public Func<Node>? OffHandAccessory { get; protected set; }

    /// <summary>The weapon is held like a pistol.</summary>
    public bool IsShort => Values.Grip == WeaponGrip.Pistol;

    /// <summary>How the HUD shows the weapon: from the side, in the units of the canvas.</summary>
    public PreviewTransform HUDPreviewTransform =>
        field ??= PreviewTransform.Fitted(PreviewTransform.Preview, HudWidth * (IsShort ? .6f : 1), new(0, 90, 0));

    protected ParticleEffect? AnticipationEffect { get; set; }

    /// <summary>Degrees. On the ground, a weapon lies on its side.</summary>
    protected override Vector3 RotationOnGround => new(0, 90, 55);
    protected override float SizeOnGround => IsShort ? .9f : 1.6f;

    /// <summary>False: shots make no flash and no smoke at the muzzle.</summary>
    protected virtual bool HasMuzzleFlash => true;

    private bool IsHeld => Values.Grip != WeaponGrip.PartOfOwner;

    protected override void BuildParts()
    {
        var shape = Catalogues.Models[Model].Info as WeaponAttribute;
        var foreGrip = new Node("Fore-grip") { LocalPosition = new(0, 0, shape?.OtherHand ?? 0) };
        var model = new Node("Model") { PreviewTransform.Preview, Muzzle, foreGrip };
        Muzzle.LocalPosition = new(0, BarrelHeight, shape?.Muzzle ?? UsualMuzzle);
        PreviewTransform.Preview.Active = IsHeld;
        if (IsHeld) MeshRenderers = [PreviewTransform.Preview.Get<Renderer>()!];

        _feedbackPlayer.Punch = Values.Kick >= HeavyKick ? Swelling : 0;
        PreviewTransform.Preview.Add(_feedbackPlayer);
        Node.Add(model);
        Node.Add(_discreteAudioSource);
        Node.Add(_continuousAudioSource);
        Node.Add(_impulseSource);
        AnimationData = Values.Grip switch
        {
            WeaponGrip.Pistol => WeaponAnimationData.Pistol(),
            WeaponGrip.Melee => WeaponAnimationData.Melee(),
            _ => WeaponAnimationData.TwoHanded(foreGrip),
        };
        BuildEffects(model);
        if (Values.Grip is WeaponGrip.TwoHanded or WeaponGrip.Pistol) BuildSights();
    }

    /// <summary>An aiming line ahead of the muzzle, which waits until it is enabled.</summary>
    protected Line AddLaser(float length, Color start, Color end)
    {
        _laserLength = length;
        var laser = new Line { World = false, Points = { default, new(0, 0, length) }, Width = .04f, Enabled = false };
        laser.Start = start;
        laser.End = end;
        Muzzle.Add(new Node("Laser") { laser });
        return laser;
    }

    private void BuildEffects(Node model)
    {
        var hasCasings = IsHeld && Values.BulletsEmissionEffectMode != BulletsEmissionEffectMode.None;
        var casings = Values.BulletsEmissionEffectMode == BulletsEmissionEffectMode.OnFire ? ShotLooks.Casing : ShotLooks.Casings;
        var breech = Muzzle.LocalPosition * .35f;
        if (HasMuzzleFlash) _muzzleSmokeEffect = Muzzle.AddEffect(EffectLooks.MuzzleSmoke);

        // The muzzle flash has the same colour for both teams. The colour of the shots shows which team fires.
        _allyEffects = _enemyEffects = new(
            HasMuzzleFlash ? Muzzle.AddEffect(EffectLooks.MuzzleFlash) : null,
            hasCasings ? model.AddEffect(casings, breech) : null,
            Config.CanOverHeat ? model.AddEffect(ShotLooks.Cooling, breech, loops: true) : null,
            Config.CanOverHeat ? Muzzle.AddEffect(ShotLooks.Overheating, loops: true) : null);
    }

    private void BuildSights()
    {
        Laser = AddLaser(AimingLineLength, new(63, 240, 208, 230), new(63, 240, 208, 20));
        // The flashlight: a small glow ahead of the barrel.
        FlashLight = new() { Range = 2.5f, Intensity = .35f, Color = new(255, 240, 214), Enabled = false };
        Muzzle.Add(new Node("Flashlight") { LocalPosition = new(0, 0, 1.4f), Components = { FlashLight } });
    }
}
