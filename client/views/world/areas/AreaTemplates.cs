/*
 * Builds the nodes that show areas in the world: each is a root with an EntityView and a view
 * derived from AreaView, which does the work at run time. The methods here only choose looks,
 * sounds and scales. When an area spawns, its view picks AllyVersion or OpponentVersion by the
 * team of the source, and multiplies ScaleFactor by the area's radius. Names that look alike share
 * a builder through All; the others have a Template attribute of their own.
 */
using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>The templates of all areas.</summary>
internal static class AreaTemplates
{
    // The engine's effects show an explosion and a smoke cloud with these radii. Areas scale them to their own radius.
    private const float BlastRadius = 2.6f, CloudRadius = 2.1f;

    private static readonly string[] Blasts = ["blast", "enemy_blast", "rocket_blast", "swarm_blast", "barrel_blast", "mine_blast"];
    private static readonly string[] Quakes = ["slam_area", "jump_area"], Wounds = ["cut", "bite_area"];

    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() => [.. Each(Blasts, Blast), .. Each(Quakes, Quake), .. Each(Wounds, Wound)];

    private static IEnumerable<(string, Func<Node>)> Each(string[] names, Func<Node> build) => names.Select(name => (name, build));

    /// <summary>
    /// The view multiplies this factor by the radius, so an area of radius 5.2 plays the explosion
    /// at 5.2 / 2.6 = 2 times its size. The quake's look is made for a radius of 1 and needs no
    /// correction.
    /// </summary>
    private static Node Blast() => Shaking(EffectLooks.Explosion, 1 / BlastRadius);
    private static Node Quake() => Shaking(AreaLooks.Quake, 1);

    /// <summary>The hit of a knife or of teeth: it is only seen on its victim.</summary>
    private static Node Wound()
    {
        // Without a spawn effect, a rim or clips, the spawn event shows and plays nothing. Only
        // the hit event does, one unit above the victim's position.
        var look = new AreaEffects { HitEffectTemplate = EffectLooks.Hit };
        return new("Wound")
        {
            new EntityView(), new DamageAreaView { AllyVersion = look, OpponentVersion = look, HitEffectOffset = Vector3.UnitY },
        };
    }

    [Template("shock")]
    private static Node Shock()
    {
        var look = new AreaEffects { SpawnEffectTemplate = EffectLooks.Shockwave };
        return new("Shock")
        {
            new EntityView(), new DamageAreaView { AllyVersion = look, OpponentVersion = look, SpawnAudioClips = [new("arc_gun.shot")] },
        };
    }

    /// <summary>A ring of lightning. It spreads by itself, since the simulation removes the area right after the hit.</summary>
    [Template("lightning_ring_area")]
    private static Node LightningRing()
    {
        // There is no spawn effect here, because the ring itself comes from the Shockwave
        // component, which hears the same spawn event as the DamageAreaView.
        var look = new AreaEffects { HitEffectTemplate = ShotLooks.Zap };
        return new("Lightning ring")
        {
            new EntityView(), new Shockwave(), new DamageAreaView
            {
                AllyVersion = look, OpponentVersion = look, HitEffectOffset = Vector3.UnitY, SpawnAudioClips = [new("arc_gun.shot")],
            },
        };
    }

    [Template("fire")]
    private static Node Fire()
    {
        var root = new Node("Fire") { new EntityView() };
        var look = new AreaEffects { SpawnEffectTemplate = EffectLooks.Fire, DestroyEffectTemplate = EffectLooks.BurntOut };
        // The glow has a fixed size and is seen by both teams. Only the rims grow with the area's
        // radius.
        root.Hang(new GroundMark { Shape = MarkShape.Glow, Color = new(60, 16, 12, 200) }, size: 2.4f);
        root.Add(new DamageAreaView
        {
            AllyVersion = look with { VersionObject = Rim(root, ViewPieces.Ours) },
            OpponentVersion = look with { VersionObject = Rim(root, ViewPieces.Theirs) },
            InstantiateSpawnEffectInLocalSpace = true, SpawnAudioClips = [new("dash")],
        });
        return root;
    }

    /// <summary>The healing field of a station or of a healing beacon. Both teams see it in green.</summary>
    [Template("station_field")]
    private static Node HealingField()
    {
        var root = new Node("Healing field") { new EntityView() };
        var look = new AreaEffects
        {
            SpawnEffectTemplate = AreaLooks.HealingField, TickEffectTemplate = AreaLooks.Pulse, HitEffectTemplate = AreaLooks.Healed,
        };
        // The rims have the same colour but must be two nodes. SetVersion sets the opponents' rim
        // first and the allies' rim second, so a shared node would end up switched off for an
        // opponent's field.
        var green = Colors.Hex(AreaLooks.Green);
        root.Add(new HealingAreaView
        {
            AllyVersion = look with { VersionObject = Rim(root, green) },
            OpponentVersion = look with { VersionObject = Rim(root, green) },
            InstantiateSpawnEffectInLocalSpace = true, EffectOffset = new(0, .12f, 0), HitEffectOffset = new(0, .8f, 0),
        });
        return root;
    }

    [Template("smoke_cloud")]
    private static Node Smoke()
    {
        // The cloud is played in the world and not kept by the view, so End can't stop it: its
        // length has to come from the prototype's duration. The prototype must have an
        // InvisibilityAreaPrototype, or building the template throws.
        var seconds = GameAssets.Find<EntityPrototype>("smoke_cloud").Find<InvisibilityAreaPrototype>()!.Duration.ToFloat();
        var look = new AreaEffects { SpawnEffectTemplate = EffectLooks.SmokeCloudFor(seconds), HitEffectTemplate = EffectLooks.Puff };
        return new("Smoke")
        {
            new EntityView(),
            new InvisibilityAreaView
            {
                // Smoke of the local player's team is low, so that he sees where he runs and shoots in it.
                AllyVersion = look with { SpawnEffectTemplate = EffectLooks.SmokeCloudFor(seconds, isLow: true) },
                OpponentVersion = look, ScaleFactor = 1 / CloudRadius, SpawnAudioClips = [new("dash")],
            },
        };
    }

    /// <summary>
    /// The shake sits on the area's own node, because its strength falls with the distance from
    /// that node to the local player. DamageAreaView shakes only if there is a spawn effect, so the
    /// effect given here also turns the shake on.
    /// </summary>
    private static Node Shaking(EffectLook effect, float scaleFactor)
    {
        var root = new Node("Blast") { new EntityView() };
        var look = new AreaEffects { SpawnEffectTemplate = effect };
        root.Add(new DamageAreaView
        {
            AllyVersion = look, OpponentVersion = look, ScaleFactor = scaleFactor, ImpulseSource = root.Add<CameraShake>(),
            SpawnAudioClips = [new("explosion.near")], FarAudioClips = [new("explosion.far")],
        });
        return root;
    }

    /// <summary>
    /// A filled disc with a stronger ring, made for a radius of 1. It stays hidden until the view
    /// spawns the area, shows the rim of the right team and scales it to the radius.
    /// </summary>
    private static Node Rim(Node root, Color color)
    {
        var rim = new Node("Rim")
        {
            Active = false,
            Components =
            {
                new GroundMark { Color = color.Fade(.16f) }, new GroundMark { Shape = MarkShape.Ring, Color = color.Fade(.55f), Layer = 1 },
            },
        };
        root.Add(rim);
        return rim;
    }

    private sealed class Shockwave : RaidObjectView
    {
        protected override void OnCreated() => Hear<EventDamageAreaSpawned>(static e => e.DamageAreaEntity, _ =>
        {
            // The radius can only be read while the area is still in the predicted frame; without
            // it, no wave is built. The wave goes into the scene and not below this node, so it
            // can outlive the view, and therefore needs the position copied.
            if (!Q.FP.TryGet(Entity, out DamageArea area)) return;
            var wave = LightningShockwaveEffectController.Build(area.Radius.ToFloat());
            wave.LocalPosition = Node.Position;
            Scenes.Add(wave);
        });
    }
}
