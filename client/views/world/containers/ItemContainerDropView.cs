/*
 * Drives supplies that drop from the sky, from their fall to the flight of the lid. Once the
 * entity is instantiated, the frame decides between two paths: an unopened pod falls and lands,
 * while an open one is shown at once with its parts thrown off. The start of an interaction sets
 * off a timed chain, first the rails and then the lid. Both stages and the late view share one
 * throwing method, and the outline's enabled flag doubles as the mark of a pod that hasn't burst
 * yet.
 */
namespace Draskel.Client;

/// <summary>Supplies that fall from the sky. When they are opened, the rails burst off, and then the lid.</summary>
public sealed class ItemContainerDropView : ContainerView
{
    private const float FallsFrom = 15, FallSeconds = 1, BurstDelay = .34375f, Size = 1.35f;

    /// <summary>
    /// The fuse look turned into a single burst: a rate of 0 ends the steady stream, and 24 sparks
    /// come at once.
    /// </summary>
    private static readonly EffectLook Sparks = ((Emitter)EffectLooks.Fuse) with { Burst = 24, Rate = 0, Duration = .1f, Speed = 6 };

    /// <summary>Raised for every player that opens supplies, not only for the local one.</summary>
    public static Notice OnOpenSoloContainerLocal { get; } = new();

    /// <summary>The name that the player reads when he can open the supplies. The HUD calls golden supplies "Golden pod", too.</summary>
    public override string Name => ScoreStreakConfigDropPod.IsGolden(Q.FP, Entity) ? "Golden pod" : UsualName;
    public required string UsualName { get; init; }
    public float OpeningExplosionForce { get; init; } = 6;
    public float OpeningExplosionUpwardFactor { get; init; } = .5f;
    public float OpeningExplosionRadius { get; init; } = 3;

    /// <summary>Seconds from when the rails fly off until the lid bursts off.</summary>
    public float OpeningDelay { get; init; } = .35f;
    public required ParticleEffect InteractionEffect { get; init; }
    public required ParticleEffect LandingParticles { get; init; }
    public required Node Model { get; init; }
    public required Node Parachute { get; init; }
    public required Debris[] RailBodies { get; init; }
    public required Debris[] LidBodies { get; init; }
    public required CameraShake ImpulseSource { get; init; }

    /// <summary>Each clip holds both the fall and the landing.</summary>
    public Clip[] FallingAudioClips { get; init; } = [new("drop_pod")];
    public Clip[] RailAudioClips { get; init; } = [new("impact.metal")];

    protected override void OnCreated() => EntityView.Instantiated.Subscribe(this, _ =>
    {
        if (IsOpen) ShowOpen();
        else Fall();
    });

    /// <summary>
    /// Starts on the anticipation of the interaction. The rails fly .34375 s later and the lid
    /// OpeningDelay after them, so by default about .69 s in. The burst runs whoever the actor is,
    /// but the XP goes to the local player alone.
    /// </summary>
    protected override void OnEnabled() => Hear<EventInteractionAnticipationStarted>(static e => e.Entity, opening =>
    {
        InteractionEffect.Stop();
        OfferAgain();
        Invoke(BurstRails, BurstDelay);
        if (Q.IsMe(opening.Actor)) Reward();
    });

    [Template("box_drop")]
    private static Node Supplies() => Build("Supply Drop", new(255, 138, 61), RarityLook.Legendary);

    [Template("box_keycard")]
    private static Node KeyCard() => Build("Keycard", new(232, 69, 60), RarityLook.Epic);

    /// <summary>
    /// The fall moves only the model, with its lid, rails and parachute as children. The effects
    /// hang on the root and so wait at the landing place.
    /// </summary>
    private static Node Build(string name, Color color, RarityLook beam)
    {
        var root = new Node(name) { new EntityView(), Touchable(1.2f, 1, .8f) };
        var pod = root.Model("drop_tub");
        pod.Node.LocalScale = new(Size);

        // The lid's origin is on its rim, so that the burst throws it aside instead of straight up.
        var paint = ViewPieces.Painted(color);
        var lid = pod.Node.Model("drop_lid", new(0, .66f, .4f));
        Renderer[] rails = [.. Enumerable.Range(0, 4).Select(Rail)];
        root.Add(new ItemContainerDropView
        {
            UsualName = name, Model = pod.Node, Parachute = pod.Node.Model("drop_parachute").Node,
            Outline = Outlined(root, [pod, lid, .. rails]), AudioSource = root.Speaker(), ImpulseSource = root.Add<CameraShake>(),
            RailBodies = [.. rails.Select(rail => rail.Node.Add<Debris>())], LidBodies = [lid.Node.Add<Debris>()],
            InteractionEffect = root.Looping(EffectLooks.LootBeam(beam)),
            LandingParticles = root.Hang(new ParticleEffect { Look = EffectLooks.Landing }, size: 2.2f),
        });
        return root;

        Renderer Rail(int quarter)
        {
            // The same turn serves for the offset and for the rail's own rotation, so each rail
            // faces outwards from its corner: 45, 135, 225 and 315 degrees.
            var turn = Angles.Rotation(0, 45 + 90 * quarter, 0);
            var rail = pod.Node.Model("drop_rail", Vector3.Transform(new(0, .55f, .48f), turn), paint);
            rail.Node.LocalRotation = turn;
            return rail;
        }
    }

    private void ShowOpen()
    {
        Outline.Enabled = Parachute.Active = false;
        Debris[] bodies = [.. RailBodies, .. LidBodies];
        // Throws the parts and lands them in the same call, so a player who comes late gets no
        // burst, sound or notice.
        Throw(bodies);
        foreach (var body in bodies) body.Land();
    }

    private void Fall()
    {
        AudioSource.PlayOneOf(FallingAudioClips);
        Model.LocalMove(Vector3.Zero, FallSeconds).From(new Vector3(0, FallsFrom, 0)).Ease(Ease.InCirc).OnComplete(() =>
        {
            Parachute.Scale(new Vector3(1.2f, 0, 1.2f), .3f).OnKill(() => Parachute.Active = false);
            LandingParticles.Play();
            // If the rails burst during the fall, the outline is already off, and the beam must
            // not start on an opened pod.
            if (Outline.Enabled) InteractionEffect.Play();
            ImpulseSource.GenerateNearby();
        });
    }

    private void BurstRails()
    {
        Outline.Enabled = false;
        // Stopped a second time, since a pod that lands within BurstDelay of being opened has just
        // started the beam again.
        InteractionEffect.Stop();
        Sparks.PlayAt(Node.Position + 1.55f * Vector3.UnitY);
        Throw(RailBodies);
        AudioSource.PlayOneOf(RailAudioClips);
        Invoke(BurstLid, OpeningDelay);
    }

    private void BurstLid()
    {
        OnOpenSoloContainerLocal.Raise();
        EffectLooks.Puff.PlayAt(Node.Position, size: 1.3f);
        Throw(LidBodies);
        AudioSource.PlayOneOf(OpenAudioClips);
    }

    private void Throw(Debris[] bodies)
    {
        foreach (var body in bodies)
            body.Explode(OpeningExplosionForce, Node.Position + .5f * Vector3.UnitY, OpeningExplosionRadius,
                OpeningExplosionUpwardFactor);
    }
}
