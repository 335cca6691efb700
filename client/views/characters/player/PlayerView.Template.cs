using Draskel.Engine.Themes;

namespace Draskel.Client;

public sealed partial class PlayerView
{
    private const float Reach = 1.2f, RingSize = .62f;

    private static readonly Vector3 OverRings = LastStandTimerView.OverFallen + new Vector3(0, 0, .65f);

    /// <summary>The colours of the ring at a character's feet: for the local player's team, and for opponents.</summary>
    private static readonly Color Ours = new(63, 240, 208), Theirs = new(255, 96, 80);
    private static readonly Material[] PointerPaint = [new() { ["_BaseColor"] = Ours, ["_EmissionColor"] = new(20, 80, 70) }];

    private static readonly Mesh Chevron = Mesh.Built(static shape =>
    {
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            shape.Paint(0xFFFFFF).At(side * .085f, .1f, .84f, 0, side * -48).Box(.075f, .02f, .3f, .008f);
    });

    private readonly Node _root = new("Character") { Tag = "Player" }, _signs = new("Signs");
    private readonly Node _executeFeedback, _assistFeedback;
    private readonly GroundMark _ring = new() { Shape = MarkShape.Ring, Color = Ours };
    private readonly Collider _reach = new() { Shape = Shape.Sphere, Radius = Reach, Trigger = true };
    private readonly Collider _body = new() { Shape = Shape.Capsule, Radius = .4f, Height = 1.8f, Centre = new(0, .9f, 0) };
    private readonly FloatingText _textualFeedback = new() { Scale = .8f };
    private readonly CameraShake _impulseSource = new();
    private readonly Flickerer _flickerer;
    private readonly ParticleEffect _reviveBuildUpEffect, _armorDamageEffect, _reviveNovaEffect, _poisonedEffect, _burningEffect;

    private PlayerView(bool isViewOnly)
    {
        CharacterView = CharacterView.Build(isViewOnly);
        _flickerer = new() { MaterialController = CharacterView.MaterialController, FlickerTimes = 1, FlickerFrameCount = 5 };
        Component[] parts =
        [
            EntityView, this, _flickerer, _impulseSource,
            new InvisibilityController
            {
                Character = CharacterView, Flickerer = _flickerer, Stand = Stand, Signs = _signs, Touch = [_body, _reach],
            },
            _body, _reach,
        ];
        foreach (var part in parts) _root.Add(part);
        Stand.Add(CharacterView.Node);
        _root.Add(Stand);
        _root.Add(_signs);
        _root.Hang(_textualFeedback);

        _signs.Hang(_ring, size: RingSize);
        var rings = LastStandTimerView.BuildBoth();
        _signs.Add(rings);
        ForwardPointer = Hidden(_signs, new Renderer { Mesh = Chevron, SharedMaterials = PointerPaint, CastShadows = false }, default, 1);

        // Fills the local player's own ring, so that he finds himself in a crowd: his mates have the same ring, and often the same clothes.
        ForwardPointer.Hang(new GroundMark { Shape = MarkShape.Disc, Color = Ours with { A = 160 } }, size: RingSize);
        _executeFeedback = Hidden(rings, new WorldSprite { Sprite = Sprite.Of(Icon.Skull), Color = Theme.Danger }, OverRings, .42f);
        _assistFeedback = Hidden(rings, new WorldSprite { Sprite = Sprite.Of(Icon.Add), Color = Ours }, OverRings, .42f);

        _armorDamageEffect = Stand.Hang(new ParticleEffect { Look = EffectLooks.ArmorDamage, WorldSpace = true }, Vector3.UnitY);
        _reviveNovaEffect = Stand.Hang(new ParticleEffect { Look = EffectLooks.Revived });
        _reviveBuildUpEffect = Stand.Looping(EffectLooks.Healing);
        _poisonedEffect = Stand.Looping(EffectLooks.Poisoned);
        _burningEffect = Stand.Looping(EffectLooks.Burning);
        _root.Add(ThrowTrajectoryPreview.Build());
        ThrowTrajectoryPreview = _root.InChildren<ThrowTrajectoryPreview>(inactive: true)!;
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
        view._signs.Active = false;
        view._root.Tag = "";
        return view._root;
    }

    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() =>
        new[] { "player", "bot_very_easy", "bot_easy", "bot_medium", "bot_hard" }
            .Select(name => (name, (Func<Node>)(() => new PlayerView(isViewOnly: false)._root)));

    private static Node Hidden(Node ground, Component sign, Vector3 place, float size)
    {
        var node = ground.Hang(sign, place, size).Node;
        node.Active = false;
        return node;
    }
}
