using Draskel.Engine.Themes;

namespace Draskel.Client;

public sealed partial class PlayerView
{
    const float Reach = 1.2f;

    static readonly Vector3 overRings = LastStandTimerView.OverFallen + new Vector3(0, 0, .65f);

    /// <summary>The colours of the ring at a character's feet: for the local player's team, and for opponents.</summary>
    static readonly Color ours = new(63, 240, 208), theirs = new(255, 96, 80);
    static readonly Material[] pointerPaint = [new() { ["_BaseColor"] = ours, ["_EmissionColor"] = new(20, 80, 70) }];

    static readonly Mesh chevron = Mesh.Built(static shape =>
    {
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            shape.Paint(0xFFFFFF).At(side * .085f, .1f, .84f, 0, side * -48).Box(.075f, .02f, .3f, .008f);
    });

    readonly Node root = new("Character") { Tag = "Player" }, signs = new("Signs");
    readonly Node _executeFeedback, _assistFeedback;
    readonly GroundMark ring = new() { Shape = MarkShape.Ring, Color = ours };
    readonly Collider reach = new() { Shape = Shape.Sphere, Radius = Reach, Trigger = true };
    readonly Collider body = new() { Shape = Shape.Capsule, Radius = .4f, Height = 1.8f, Centre = new(0, .9f, 0) };
    readonly FloatingText _textualFeedback = new() { Scale = .8f };
    readonly CameraShake _impulseSource = new();
    readonly Flickerer _flickerer;
    readonly ParticleEffect _reviveBuildUpEffect, _armorDamageEffect, _reviveNovaEffect, _poisonedEffect, _burningEffect;

    PlayerView(bool isViewOnly)
    {
        CharacterView = CharacterView.Build(isViewOnly);
        _flickerer = new() { _materialController = CharacterView.MaterialController, _flickerTimes = 1, _flickerFrameCount = 5 };
        Component[] parts =
        [
            EntityView, this, _flickerer, _impulseSource,
            new InvisibilityController
            {
                Character = CharacterView, Flickerer = _flickerer, Stand = Stand, Signs = signs, Touch = [body, reach],
            },
            body, reach,
        ];
        foreach (var part in parts) root.Add(part);
        Stand.Add(CharacterView.Node);
        root.Add(Stand);
        root.Add(signs);
        root.Hang(_textualFeedback);

        signs.Hang(ring, size: .62f);
        var rings = LastStandTimerView.BuildBoth();
        signs.Add(rings);
        ForwardPointer = Hidden(signs, new Renderer { Mesh = chevron, SharedMaterials = pointerPaint, CastShadows = false }, default, 1);
        _executeFeedback = Hidden(rings, new WorldSprite { Sprite = Sprite.Of(Icon.Skull), Color = Theme.Danger }, overRings, .42f);
        _assistFeedback = Hidden(rings, new WorldSprite { Sprite = Sprite.Of(Icon.Add), Color = ours }, overRings, .42f);

        _armorDamageEffect = Stand.Hang(new ParticleEffect { Look = EffectLooks.ArmorDamage, WorldSpace = true }, Vector3.UnitY);
        _reviveNovaEffect = Stand.Hang(new ParticleEffect { Look = EffectLooks.Revived });
        _reviveBuildUpEffect = Stand.Looping(EffectLooks.Healing);
        _poisonedEffect = Stand.Looping(EffectLooks.Poisoned);
        _burningEffect = Stand.Looping(EffectLooks.Burning);
        root.Add(ThrowTrajectoryPreview.Build());
        ThrowTrajectoryPreview = root.InChildren<ThrowTrajectoryPreview>(inactive: true)!;
    }

    /// <summary>The figure with its items and effects. Smoke hides all of it from opponents.</summary>
    public Node Stand { get; } = new("Stand");

    /// <summary>Shows on the ground where the local player looks.</summary>
    public Node ForwardPointer { get; }
    public ThrowTrajectoryPreview ThrowTrajectoryPreview { get; }

    /// <summary>Builds a character for menus. It has no entity, and wears what the caller gives it.</summary>
    [Template("PlayerPreview")]
    public static Node BuildPreview()
    {
        var view = new PlayerView(isViewOnly: true);
        view.signs.Active = false;
        view.root.Tag = "";
        return view.root;
    }

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() =>
        new[] { "player", "bot_very_easy", "bot_easy", "bot_medium", "bot_hard" }
            .Select(name => (name, (Func<Node>)(() => new PlayerView(isViewOnly: false).root)));

    static Node Hidden(Node ground, Component sign, Vector3 place, float size)
    {
        var node = ground.Hang(sign, place, size).Node;
        node.Active = false;
        return node;
    }
}
