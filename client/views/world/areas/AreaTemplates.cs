using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>The templates of all areas.</summary>
static class AreaTemplates
{
    // The engine's effects show an explosion and a smoke cloud with these radii. Areas scale them to their own radius.
    const float BlastRadius = 2.6f, CloudRadius = 2.1f;

    static readonly string[] blasts = ["blast", "enemy_blast", "rocket_blast", "swarm_blast", "barrel_blast", "mine_blast"];
    static readonly string[] quakes = ["slam_area", "jump_area"], wounds = ["cut", "bite_area"];

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => [.. Each(blasts, Blast), .. Each(quakes, Quake), .. Each(wounds, Wound)];

    static IEnumerable<(string, Func<Node>)> Each(string[] names, Func<Node> build) => names.Select(name => (name, build));

    static Node Blast() => Shaking(EffectLooks.Explosion, 1 / BlastRadius);
    static Node Quake() => Shaking(AreaLooks.Quake, 1);

    /// <summary>The hit of a knife or of teeth: it is only seen on its victim.</summary>
    static Node Wound()
    {
        var look = new AreaEffects { hitEffectTemplate = EffectLooks.Hit };
        return new("Wound")
        {
            new EntityView(), new DamageAreaView { _allyVersion = look, _opponentVersion = look, _hitEffectOffset = Vector3.UnitY },
        };
    }

    [Template("shock")]
    static Node Shock()
    {
        var look = new AreaEffects { spawnEffectTemplate = EffectLooks.Shockwave };
        return new("Shock")
        {
            new EntityView(), new DamageAreaView { _allyVersion = look, _opponentVersion = look, _spawnAudioClips = [new("arc_gun.shot")] },
        };
    }

    /// <summary>A ring of lightning. It spreads by itself, since the simulation removes the area right after the hit.</summary>
    [Template("lightning_ring_area")]
    static Node LightningRing()
    {
        var look = new AreaEffects { hitEffectTemplate = ShotLooks.Zap };
        return new("Lightning ring")
        {
            new EntityView(), new Shockwave(), new DamageAreaView
            {
                _allyVersion = look, _opponentVersion = look, _hitEffectOffset = Vector3.UnitY, _spawnAudioClips = [new("arc_gun.shot")],
            },
        };
    }

    [Template("fire")]
    static Node Fire()
    {
        var root = new Node("Fire") { new EntityView() };
        var look = new AreaEffects { spawnEffectTemplate = EffectLooks.Fire, destroyEffectTemplate = EffectLooks.BurntOut };
        root.Hang(new GroundMark { Shape = MarkShape.Glow, Color = new(60, 16, 12, 200) }, size: 2.4f);
        root.Add(new DamageAreaView
        {
            _allyVersion = look with { versionObject = Rim(root, ViewPieces.Ours) },
            _opponentVersion = look with { versionObject = Rim(root, ViewPieces.Theirs) },
            _instantiateSpawnEffectInLocalSpace = true, _spawnAudioClips = [new("dash")],
        });
        return root;
    }

    /// <summary>The healing field of a station or of a healing beacon. Both teams see it in green.</summary>
    [Template("station_field")]
    static Node HealingField()
    {
        var root = new Node("Healing field") { new EntityView() };
        var look = new AreaEffects
        {
            spawnEffectTemplate = AreaLooks.HealingField, tickEffectTemplate = AreaLooks.Pulse, hitEffectTemplate = AreaLooks.Healed,
        };
        var green = Colors.Hex(AreaLooks.Green);
        root.Add(new HealingAreaView
        {
            _allyVersion = look with { versionObject = Rim(root, green) },
            _opponentVersion = look with { versionObject = Rim(root, green) },
            _instantiateSpawnEffectInLocalSpace = true, _effectOffset = new(0, .12f, 0), _hitEffectOffset = new(0, .8f, 0),
        });
        return root;
    }

    [Template("smoke_cloud")]
    static Node Smoke()
    {
        var seconds = GameAssets.Find<EntityPrototype>("smoke_cloud").Find<InvisibilityArea_Prototype>()!.Duration.ToFloat();
        var look = new AreaEffects { spawnEffectTemplate = EffectLooks.SmokeCloudFor(seconds), hitEffectTemplate = EffectLooks.Puff };
        return new("Smoke")
        {
            new EntityView(),
            new InvisibilityAreaView
            {
                // Smoke of the local player's team is low, so that he sees where he runs and shoots in it.
                _allyVersion = look with { spawnEffectTemplate = EffectLooks.SmokeCloudFor(seconds, isLow: true) },
                _opponentVersion = look, _scaleFactor = 1 / CloudRadius, _spawnAudioClips = [new("dash")],
            },
        };
    }

    static Node Shaking(EffectLook effect, float scaleFactor)
    {
        var root = new Node("Blast") { new EntityView() };
        var look = new AreaEffects { spawnEffectTemplate = effect };
        root.Add(new DamageAreaView
        {
            _allyVersion = look, _opponentVersion = look, _scaleFactor = scaleFactor, _impulseSource = root.Add<CameraShake>(),
            _spawnAudioClips = [new("explosion.near")], _farAudioClips = [new("explosion.far")],
        });
        return root;
    }

    static Node Rim(Node root, Color color)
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

    sealed class Shockwave : RaidObjectView
    {
        protected override void OnCreated() => Hear<EventDamageAreaSpawned>(static e => e.DamageAreaEntity, _ =>
        {
            if (!Q.FP.TryGet(Entity, out DamageArea area)) return;
            var wave = LightningShockwaveEffectController.Build(area.Radius.ToFloat());
            wave.LocalPosition = Node.Position;
            Scenes.Add(wave);
        });
    }
}
