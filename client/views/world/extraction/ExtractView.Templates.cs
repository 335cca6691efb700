using Draskel.Engine.Themes;

namespace Draskel.Client;

public sealed partial class ExtractView
{
    static readonly Curve heartbeat = new(new(0, 1), new(.15f, 1.1f, true), new(.5f, 1, true), new(1, 1));

    /// <summary>How far from the zone's middle the countdown stands, to the left or right.</summary>
    const float FromMiddle = 3.4f;

    /// <summary>The position of the words above the zone's upper rim. The zone's middle stays free, because players wait there.</summary>
    static readonly Vector3 overRim = new(0, 1.2f, 2.55f);

    static readonly EffectLook called = new Emitter
    {
        Burst = 1, Duration = .1f, Lifetime = .8f, Uneven = 0, Shape = ParticleShape.FlatRing, Size = 2.6f, EndSize = 6, Color = 0x5DF5DA,
    };

    [Template("extraction")]
    static Node WithHelicopter()
    {
        var root = new Node("Extraction") { new EntityView() };

        // The helicopter stands beside the zone's middle, with its tail towards the upper right of the picture, so that it hides no waiting player.
        var helicopter = ExtractionHelicopterView.Build();
        helicopter.LocalPosition = new(1.1f, 0, 1.2f);
        helicopter.LocalEuler = new(0, -125, 0);
        root.Add(helicopter);
        return Build(root, helicopter.Get<ExtractionHelicopterView>(), null);
    }

    [Template("extraction_intro")]
    static Node WithRopes()
    {
        var shadow = HelicopterShadowController.Build();
        return Build(new("Extraction") { new EntityView(), shadow }, null, shadow.Get<HelicopterShadowController>());
    }

    static Node Build(Node root, ExtractionHelicopterView? helicopter, HelicopterShadowController? shadow)
    {
        var holder = root.Hang(new Pulse { scaleCurve = heartbeat }, overRim);
        holder.Node.Active = false;
        var arrow = new WorldSprite { Sprite = Sprite.Of(Icon.ChevronDown), Color = Theme.Ink };
        root.Add(new ExtractView
        {
            _timerTextParent = holder, ExtractionHelicopter = helicopter, ExtractionHelicopterShadow = shadow,
            _timerText = holder.Node.Hang(new CountdownText { Value = "DRASKEL" }, size: .1f),
            _timerTextArrow = holder.Node.Hang(arrow, new(0, -.3f, -.4f), .4f).Node,
            _timerOnGoingCircle = root.Looping(EffectLooks.LandingZone),
            _timerStartCircle = root.Hang(new ParticleEffect { Look = called }, new(0, .12f, 0)),
        });
        return root;
    }
}
