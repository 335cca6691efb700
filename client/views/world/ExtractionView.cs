/*
 * Shows an extraction from its predicted state: OnCreated builds the zone and the helicopter, both
 * switched off, and OnViewUpdate switches them on and places the helicopter by the time left. The
 * zone depends on the local player's team, the helicopter only on state and time.
 */
namespace Draskel.Client;

/// Shows a team's way out: the marked ground, then the helicopter.
public sealed class ExtractionView : SessionCallbacks
{
    const float Landing = 6, HighUp = 16;

    readonly Node zone = new("Zone") { Active = false };
    readonly Node helicopter = new("Helicopter") { Active = false }, rotor = new("Rotor");

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => new[] { "extraction", "extraction_intro" }.Select(name => (name, (Func<Node>)Build));

    static Node Build() => new("Extraction") { new EntityView(), new ExtractionView() };

    protected override void OnCreated()
    {
        zone.Add(new ParticleEffect { Look = EffectLooks.LandingZone, Loop = true, PlayWhenEnabled = true });
        helicopter.Add(new Renderer { Mesh = Mesh.Of("helicopter") });
        rotor.Add(new Renderer { Mesh = Mesh.Of("helicopter_rotor") });
        helicopter.Add(rotor);
        helicopter.Add(new AudioSource { Clip = new("helicopter.near"), Loop = true, PlayWhenCreated = true, SpatialBlend = 1 });
        Node.Add(zone);
        Node.Add(helicopter);
    }

    protected override void OnViewUpdate(Game game)
    {
        if (!game.Predicted.TryGet(Node.Get<EntityView>()!.Entity, out Extraction exit)) return;

        // Others' ways out are of no use.
        var isOurs = GameManager.Instance?.LocalView.OrNone() is { } me && game.Predicted.TryGet(me.Entity, out PlayerLink link) && link.TeamID == exit.TeamID;
        // The whole "or" pattern belongs to "is", so isOurs is needed for each of the three
        // states. Without a local view or a PlayerLink it is false.
        zone.Active = isOurs && exit.State is ExtractionState.WAITING or ExtractionState.TRIGGERED or ExtractionState.READY;

        var left = exit.State == ExtractionState.READY ? 0 : (exit.DelayBeforeReady - exit.ElapsedTimeSinceTriggered).ToFloat();
        var comes = exit.State == ExtractionState.READY || exit.State == ExtractionState.TRIGGERED && left < Landing;
        helicopter.Active = comes;
        if (!comes) return;
        // With 6 seconds left the height is 16.3, with 3 about 5.96, and at 0 it is .3; the power
        // makes the descent slow down near the ground. The clamp keeps an overrun countdown from
        // giving Pow a negative base, which would yield NaN.
        helicopter.LocalPosition = new(0, .3f + HighUp * MathF.Pow(Math.Clamp(left / Landing, 0, 1), 1.5f), 0);
        rotor.LocalEuler = new(0, Clock.Time * 900 % 360, 0);
    }
}
