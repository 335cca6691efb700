namespace Draskel.Client;

/// <summary>A barrel that flashes when it is hit, and shakes, swells and glows for a second before it bursts.</summary>
public sealed class ExplosiveBarrelView : RaidObjectView
{
    const float BuildUpSeconds = 1;

    static readonly Color heat = new(255, 170, 60);

    ParticleEffect? _buildUpEffect;
    ImpactZoneDisplayer? danger;
    float builtUpAt;

    public required Renderer _model { get; init; }
    public required Flickerer _flickerer { get; init; }
    public required AudioSource _audioSource { get; init; }
    public Clip _buildUpAudioClip { get; init; } = new("barrel.fuse");

    static float Reach => GameAssets.Find<EntityPrototype>("barrel_blast").Find<DamageArea_Prototype>()!.Radius.ToFloat();

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.damageInfo.Target, _ =>
        {
            if (Q.FV.TryGet(Entity, out Health health) && health.CurrentValue > 0) _flickerer.Flicker();
        });
        Hear<EventBarrelStartedExploding>(static e => e.Source, _ => BuildUp());
        HearTrue<EventBarrelExploded>(static e => e.Source, _ =>
        {
            _buildUpEffect?.Stop();
            _buildUpEffect?.Node.SetParent(null);
            _buildUpEffect = null;
            Node.Active = false;
        });

        // Hides a barrel that has exploded before the player came: its entity stays in the raid.
        if (Q.IsRunning && Q.FV.TryGet(Entity, out ExplosiveBarrel barrel) && barrel.HasExploded) Node.Active = false;
    }

    protected override void OnViewUpdate(Game game)
    {
        var isDue = _buildUpEffect != null && Clock.Time > builtUpAt + SecondsToConfirm;
        if (isDue && game.Verified.TryGet(Entity, out ExplosiveBarrel barrel) && !barrel.HasStartedExploding) CalmDown();
    }

    [Template("barrel")]
    static Node Build()
    {
        var root = new Node("Barrel") { new EntityView() };
        var model = root.Pivot("Size").Model("barrel");
        model.Node.Parent!.LocalScale = new(1.2f);
        root.Add(new ExplosiveBarrelView { _model = model, _flickerer = root.Flickering(model), _audioSource = root.Speaker() });
        return root;
    }

    /// <summary>Lets the barrel shake, swell and glow before it explodes. Only the model moves, since the root is placed anew in every frame.</summary>
    void BuildUp()
    {
        if (_buildUpEffect != null) return;
        builtUpAt = Clock.Time;
        _audioSource.PlayOnce(_buildUpAudioClip);
        var top = Node.Position + 1.4f * Vector3.UnitY;
        _buildUpEffect = ParticlePoolingManager.Instance?.SpawnBarrelAnticipationEffect(top, Quaternion.Identity, Node);
        _buildUpEffect?.Play();

        // Marks the ground as far as the explosion hurts.
        danger = ImpactZoneDisplayer.At(Node.Position, 2 * Reach);
        danger.Play(BuildUpSeconds, Ease.Linear, destroyOnComplete: true);
        _model.Node.ShakeRotation(BuildUpSeconds, new(5), 10, 90, fadeOut: false);
        _model.Node.Scale(1.25f, BuildUpSeconds);

        _flickerer.HardReset();
        var own = _model.Materials[0];
        Tweens.To(Node, () => Color.Black, glow => own["_EmissionColor"] = glow, heat, BuildUpSeconds).Ease(Ease.Linear);
    }

    void CalmDown()
    {
        _buildUpEffect?.Stop();
        _buildUpEffect = null;
        danger.OrNone()?.Stop();
        Tweens.Kill(Node);
        Tweens.Kill(_model.Node);
        _model.Node.LocalScale = Vector3.One;
        _model.Node.LocalRotation = Quaternion.Identity;
        _model.Materials[0]["_EmissionColor"] = Color.Black;
    }
}
