/*
 * Builds the node trees in which projectiles appear, one template for each prototype name in the
 * Looks table. A look holds factories instead of nodes: All registers a function for each row, and
 * each call of it builds a new entity view and a projectile view that shares the row's look. The
 * small builders, such as Bullet, Ball and Rocket, make a look for both sides in their two
 * colours, and "with" then changes single properties on a copy. FromBarrel wraps a finished look
 * so that its shots seem to leave the muzzle.
 */
namespace Draskel.Client;

/// <summary>What all projectiles of one prototype share.</summary>
public sealed record ProjectileLook(ProjectileView.EffectsVersion AllyVersion, ProjectileView.EffectsVersion OpponentVersion)
{
    /// <summary>
    /// Makes Build choose RollingProjectileView over ProjectileView.
    /// </summary>
    public bool Rolls { get; init; }

    /// <summary>True: the projectile is shown as large as the radius in which it hits, times <c>ScaleFactor</c>.</summary>
    public bool ScaleEffectWithRadius { get; init; }
    /// <summary>
    /// Ball sets 3.6 and charge_ball replaces it with 2.6, so at a radius of .5 a charge ball is
    /// shown at 1.3 instead of 1.8.
    /// </summary>
    public float ScaleFactor { get; init; } = 1;

    /// <summary>How far above its entity the projectile is shown. Orbs that circle a character are at his feet in the simulation, but are shown at his
    /// chest.</summary>
    public float Height { get; init; }

    /// <summary>The effect of a hit is shown at its victim, instead of at the point of contact.</summary>
    public bool SpawnHitEffectOnTarget { get; init; }
    /// <summary>
    /// Zero unless set. The orb raises its effect by one unit, as it does the orb itself through
    /// Height.
    /// </summary>
    public Vector3 HitEffectOffset { get; init; }

    /// <summary>
    /// The sound lists default to empty instead of null, so a look names only the sounds it has.
    /// </summary>
    public Clip[] OnSpawnAudioClips { get; init; } = [];
    public Clip[] FlyByAudioClips { get; init; } = [];
    public Clip[] OnHitAudioClips { get; init; } = [];
    public Clip[] OnDestroyAudioClips { get; init; } = [];
}

/// <summary>The templates of all projectiles. Their blasts are entities with views of their own.</summary>
public static class ProjectileLooks
{
    /// <summary>
    /// Must stay above Looks: static fields are initialized in the order of the text, and Bullet
    /// reads this one while Looks is being filled. Below it, bullets would get null.
    /// ProjectileEvents uses it too, for hits without a view and thus without a look.
    /// </summary>
    public static readonly Clip[] WallSounds = [new("impact.wall")];

    /// <summary>
    /// A "with" after a builder replaces only what it names: charge_ball keeps
    /// ScaleEffectWithRadius from Ball, but not its ScaleFactor.
    /// </summary>
    private static readonly (string Prototype, ProjectileLook Look)[] Looks =
    [
        ("bullet", Bullet(length: 1.9f, width: .34f)),
        ("pellet", Bullet(length: 1.1f, width: .26f)),
        ("enemy_bullet", Bullet(length: 1.3f, width: .42f)),
        ("drone_bullet", Bullet(length: .9f, width: .36f)),
        ("pattern_shot", Ball()),
        ("charge_ball", FromBarrel(Ball()) with { ScaleFactor = 2.6f, OnDestroyAudioClips = [new("arc_gun.shot")] }),
        ("boomerang_blade", Whirling("boomerang", size: .8f)),
        ("shuriken", Whirling("shuriken", size: .36f) with { OnHitAudioClips = [new("impact.metal")] }),
        ("harpoon_spear", Spear()),
        ("orb", Ball() with { Height = 1, SpawnHitEffectOnTarget = true, HitEffectOffset = Vector3.UnitY }),
        ("launcher_shell", FromBarrel(Rocket(size: .9f))),
        ("enemy_rocket", FromBarrel(Rocket(size: 1.1f)) with { FlyByAudioClips = [new("rocket.fly")] }),
        ("air_missile", Rocket(size: 1.4f)),
        ("grenade_shell", Thrown("grenade", size: .42f) with { OnSpawnAudioClips = [new("gadget.throw")] }),
        ("enemy_shell", FromBarrel(Thrown("grenade", size: .46f))),
        ("knife_blade", Thrown("knife", size: .75f, EffectLooks.Hit) with
        {
            OnSpawnAudioClips = [new("gadget.throw")], OnDestroyAudioClips = [new("impact.metal")],
        }),
    ];

    /// <summary>
    /// Only the delegates are made here. Build runs when a template is called, so nodes are new
    /// each time while the look is shared.
    /// </summary>
    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() => Looks.Select(entry => (entry.Prototype, (Func<Node>)(() => Build(entry.Look))));

    private static Node Build(ProjectileLook look) =>
        new("Projectile") { new EntityView(), look.Rolls ? new RollingProjectileView(look) : new ProjectileView(look) };

    /// <summary>
    /// Calls "version" at once for each colour. What it creates outside the inner node factory,
    /// such as a gradient or glow, is therefore shared by all shots of that side.
    /// </summary>
    private static ProjectileLook BothSides(Func<Color, ProjectileView.EffectsVersion> version) =>
        new(version(ShotLooks.Ours), version(ShotLooks.Theirs));

    private static ProjectileLook FromBarrel(ProjectileLook look) =>
        look with { AllyVersion = FromBarrel(look.AllyVersion), OpponentVersion = FromBarrel(look.OpponentVersion) };

    /// <summary>
    /// The copy keeps the version's effects and changes only its factory. The lambda captures the
    /// unwrapped version, so calling its GameObject doesn't lead back here.
    /// </summary>
    private static ProjectileView.EffectsVersion FromBarrel(ProjectileView.EffectsVersion version) => version with
    {
        GameObject = () =>
        {
            var shown = version.GameObject();
            // MuzzleOffset places its node relative to the parent, so what is shown must hang
            // below another node. Only the visual is shifted, and the parent stays on the true
            // path.
            shown.Add(new MuzzleOffset());
            return shown;
        },
    };

    private static ProjectileLook Bullet(float length, float width) => BothSides(color =>
    {
        // A single key gives the line one colour along its whole length.
        var gradient = new Gradient(new Gradient.Key(0, color));
        return new(() => new("Tracer") { new Tracer(length) { Width = width, Gradient = gradient } }, EffectLooks.Hit);
    }) with { OnHitAudioClips = WallSounds };

    private static ProjectileLook Ball() => BothSides(color =>
    {
        var glow = ShotLooks.Glow(color);
        return new(() => new("Ball") { new ParticleEffect { Look = glow, Loop = true, PlayWhenEnabled = true } }, EffectLooks.Hit);
    }) with { ScaleEffectWithRadius = true, ScaleFactor = 3.6f };

    /// <summary>
    /// The exhaust's distance grows with the model: at size 1.4 it sits .49 behind the middle.
    /// </summary>
    private static ProjectileLook Rocket(float size) => BothSides(color => new(() => new("Rocket")
    {
        new Node("Model") { LocalScale = new(size), Components = { new Renderer { Mesh = Mesh.Of("rocket") } } },
        new Node("Exhaust")
        {
            LocalPosition = new(0, 0, -.35f * size),
            Components = { new ParticleEffect { Look = ShotLooks.Exhaust, Loop = true, WorldSpace = true, PlayWhenEnabled = true } },
        },
        TrailOf(color),
    }));

    private static ProjectileLook Spear() => BothSides(color => new(() => new("Spear")
    {
        new Node("Model") { new Renderer { Mesh = Mesh.Of("harpoon_spear") } }, TrailOf(color),
    }, EffectLooks.Hit)) with { OnHitAudioClips = [new("impact.metal")] };

    /// <summary>A projectile that spins while it lies flat, like a plate.</summary>
    private static ProjectileLook Whirling(string model, float size) => BothSides(color => new(() => new("Whirling")
    {
        Spinning(model, size, new() { RotationSpeed = new(0, 1300, 0) }), TrailOf(color),
    }, EffectLooks.Hit));

    /// <summary>
    /// Without "end", nothing is shown when the projectile is destroyed; in the table, only the
    /// knife passes one.
    /// </summary>
    private static ProjectileLook Thrown(string model, float size, EffectLook? end = null) => BothSides(color => new(() => new("Thrown")
    {
        Spinning(model, size, new()), TrailOf(color),
    }, OnDestroyEffect: end)) with { Rolls = true };

    /// <summary>A model that spins around its own middle.</summary>
    private static Node Spinning(string model, float size, RotationBehaviour turning)
    {
        var shown = new Node("Model") { new Renderer { Mesh = Mesh.Of(model) } };
        var pose = PreviewTransform.Fitted(shown, size, default);
        // The fitted offset goes on the inner node and the turning on the outer one, so the axis
        // runs through the model's middle. On a single node, the model would turn around its
        // mesh's origin instead.
        shown.LocalPosition = pose.Position;
        shown.LocalScale = new(pose.Scale);
        return new("Spin") { turning, shown };
    }

    /// <summary>
    /// Each trail gets a material of its own, so changing one leaves the others alone.
    /// </summary>
    private static Node TrailOf(Color color) =>
        new("Trail") { new Trail { Seconds = .35f, Width = .2f, Material = new() { Blend = Blend.Transparent, ["_BaseColor"] = color } } };

    /// <summary>A bright line behind a bullet. It grows out of the muzzle instead of sticking through the shooter.</summary>
    private sealed class Tracer : Line
    {
        private const float Shortest = .3f;

        private readonly float _length;
        private Vector3 _start;

        public Tracer(float length)
        {
            _length = length;
            // Points are relative to the node: Points[1] stays at its origin as the head, and
            // Points[0] is the tail, moved back along negative Z.
            World = false;
            Style = LineStyle.Shot;
            Points = [default, default];
        }

        protected override void OnEnabled()
        {
            // Growth is measured from here, so enabling the node again starts a short line anew.
            _start = Node.Position;
            Points[0] = default;
        }

        protected override void OnLateFrame()
        {
            // With length 1.9, the line is .8 long after .5 units of flight and full after 1.6.
            // Math.Min then yields exactly _length, so the condition fails and the tail is left
            // alone.
            if (Points[0].Z > -_length) Points[0] = new(0, 0, -Math.Min(_length, Shortest + Vector3.Distance(_start, Node.Position)));
        }
    }
}
