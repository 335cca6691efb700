namespace Draskel.Client;

/// <summary>Supplies that fall from the sky. When they are opened, the rails burst off, and then the lid.</summary>
public sealed class ItemContainerDropView : ContainerView
{
    const float FallsFrom = 15, FallSeconds = 1, BurstDelay = .34375f, Size = 1.35f;

    static readonly EffectLook sparks = ((Emitter)EffectLooks.Fuse) with { Burst = 24, Rate = 0, Duration = .1f, Speed = 6 };

    /// <summary>Raised for every player that opens supplies, not only for the local one.</summary>
    public static Notice OnOpenSoloContainerLocal { get; } = new();

    /// <summary>The name that the player reads when he can open the supplies. The HUD calls golden supplies "Golden pod", too.</summary>
    public override string Name => ScoreStreakConfig_DropPod.IsGolden(Q.FP, Entity) ? "Golden pod" : _name;
    public required string _name { get; init; }
    public float _openingExplosionForce { get; init; } = 6;
    public float _openingExplosionUpwardFactor { get; init; } = .5f;
    public float _openingExplosionRadius { get; init; } = 3;

    /// <summary>Seconds from when the rails fly off until the lid bursts off.</summary>
    public float _openingDelay { get; init; } = .35f;
    public required ParticleEffect _interactionEffect { get; init; }
    public required ParticleEffect _landingParticles { get; init; }
    public required Node _model { get; init; }
    public required Node _parachute { get; init; }
    public required Debris[] _railBodies { get; init; }
    public required Debris[] _lidBodies { get; init; }
    public required CameraShake _impulseSource { get; init; }

    /// <summary>Each clip holds both the fall and the landing.</summary>
    public Clip[] _fallingAudioClips { get; init; } = [new("drop_pod")];
    public Clip[] _railAudioClips { get; init; } = [new("impact.metal")];

    protected override void OnCreated() => EntityView.Instantiated.Subscribe(this, _ =>
    {
        if (IsOpen) ShowOpen();
        else Fall();
    });

    protected override void OnEnabled() => Hear<EventInteractionAnticipationStarted>(static e => e.Entity, opening =>
    {
        _interactionEffect.Stop();
        OfferAgain();
        Invoke(BurstRails, BurstDelay);
        if (Q.IsMe(opening.Actor)) Reward();
    });

    [Template("box_drop")]
    static Node Supplies() => Build("Supply Drop", new(255, 138, 61), RarityLook.Legendary);

    [Template("box_keycard")]
    static Node KeyCard() => Build("Keycard", new(232, 69, 60), RarityLook.Epic);

    static Node Build(string name, Color color, RarityLook beam)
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
            _name = name, _model = pod.Node, _parachute = pod.Node.Model("drop_parachute").Node,
            _outline = Outlined(root, [pod, lid, .. rails]), _audioSource = root.Speaker(), _impulseSource = root.Add<CameraShake>(),
            _railBodies = [.. rails.Select(rail => rail.Node.Add<Debris>())], _lidBodies = [lid.Node.Add<Debris>()],
            _interactionEffect = root.Looping(EffectLooks.LootBeam(beam)),
            _landingParticles = root.Hang(new ParticleEffect { Look = EffectLooks.Landing }, size: 2.2f),
        });
        return root;

        Renderer Rail(int quarter)
        {
            var turn = Angles.Rotation(0, 45 + 90 * quarter, 0);
            var rail = pod.Node.Model("drop_rail", Vector3.Transform(new(0, .55f, .48f), turn), paint);
            rail.Node.LocalRotation = turn;
            return rail;
        }
    }

    void ShowOpen()
    {
        _outline.Enabled = _parachute.Active = false;
        Debris[] bodies = [.. _railBodies, .. _lidBodies];
        Throw(bodies);
        foreach (var body in bodies) body.Land();
    }

    void Fall()
    {
        _audioSource.PlayOneOf(_fallingAudioClips);
        _model.LocalMove(Vector3.Zero, FallSeconds).From(new Vector3(0, FallsFrom, 0)).Ease(Ease.InCirc).OnComplete(() =>
        {
            _parachute.Scale(new Vector3(1.2f, 0, 1.2f), .3f).OnKill(() => _parachute.Active = false);
            _landingParticles.Play();
            if (_outline.Enabled) _interactionEffect.Play();
            _impulseSource.GenerateNearby();
        });
    }

    void BurstRails()
    {
        _outline.Enabled = false;
        _interactionEffect.Stop();
        sparks.PlayAt(Node.Position + 1.55f * Vector3.UnitY);
        Throw(_railBodies);
        _audioSource.PlayOneOf(_railAudioClips);
        Invoke(BurstLid, _openingDelay);
    }

    void BurstLid()
    {
        OnOpenSoloContainerLocal.Raise();
        EffectLooks.Puff.PlayAt(Node.Position, size: 1.3f);
        Throw(_lidBodies);
        _audioSource.PlayOneOf(_openAudioClips);
    }

    void Throw(Debris[] bodies)
    {
        foreach (var body in bodies)
            body.Explode(_openingExplosionForce, Node.Position + .5f * Vector3.UnitY, _openingExplosionRadius,
                _openingExplosionUpwardFactor);
    }
}
