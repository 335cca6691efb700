using Draskel.Engine.Themes;

namespace Draskel.Client;

public sealed partial class ExtractView
{
    private static readonly Curve Heartbeat = new(new(0, 1), new(.15f, 1.1f, true), new(.5f, 1, true), new(1, 1));

    /// <summary>How far from the zone's middle the countdown stands, to the left or right.</summary>
    private const float FromMiddle = 3.4f;

    /// <summary>The position of the words above the zone's upper rim. The zone's middle stays free, because players wait there.</summary>
    private static readonly Vector3 OverRim = new(0, 1.2f, 2.55f);

    private static readonly EffectLook Called = new Emitter
    {
        Burst = 1, Duration = .1f, Lifetime = .8f, Uneven = 0, Shape = ParticleShape.FlatRing, Size = 2.6f, EndSize = 6, Color = 0x5DF5DA,
    };

    [Template("extraction")]
    private static Node WithHelicopter()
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
    private static Node WithRopes()
    {
        var shadow = HelicopterShadowController.Build();
        return Build(new("Extraction") { new EntityView(), shadow }, null, shadow.Get<HelicopterShadowController>());
    }

    private static Node Build(Node root, ExtractionHelicopterView? helicopter, HelicopterShadowController? shadow)
    {
        var holder = root.Hang(new Pulse { ScaleCurve = Heartbeat }, OverRim);
        holder.Node.Active = false;
        var arrow = new WorldSprite { Sprite = Sprite.Of(Icon.ChevronDown), Color = Theme.Ink };
        root.Add(new ExtractView
        {
            TimerTextParent = holder, ExtractionHelicopter = helicopter, ExtractionHelicopterShadow = shadow,
            TimerText = holder.Node.Hang(new CountdownText { Value = "DRASKEL" }, size: .1f),
            TimerTextArrow = holder.Node.Hang(arrow, new(0, -.3f, -.4f), .4f).Node,
            TimerOnGoingCircle = root.Looping(EffectLooks.LandingZone),
            TimerStartCircle = root.Hang(new ParticleEffect { Look = Called }, new(0, .12f, 0)),
        });
        return root;
    }
}
