namespace Draskel.Client;

/// <summary>A barrel that flashes when it is hit, and shakes, swells and glows for a second before it bursts.</summary>
public sealed class ExplosiveBarrelView : RaidObjectView
{
    private const float BuildUpSeconds = 1;

    private static readonly Color Heat = new(255, 170, 60);

    private ParticleEffect? _buildUpEffect;
    private ImpactZoneDisplayer? _danger;
    private float _builtUpAt;

    public required Renderer Model { get; init; }
    public required Flickerer Flickerer { get; init; }
    public required AudioSource AudioSource { get; init; }
    public Clip BuildUpAudioClip { get; init; } = new("barrel.fuse");

    private static float Reach => GameAssets.Find<EntityPrototype>("barrel_blast").Find<DamageAreaPrototype>()!.Radius.ToFloat();

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.DamageInfo.Target, _ =>
        {
            if (Q.FV.TryGet(Entity, out Health health) && health.CurrentValue > 0) Flickerer.Flicker();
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
        var isDue = _buildUpEffect != null && Clock.Time > _builtUpAt + SecondsToConfirm;
        if (isDue && game.Verified.TryGet(Entity, out ExplosiveBarrel barrel) && !barrel.HasStartedExploding) CalmDown();
    }

    [Template("barrel")]
    private static Node Build()
    {
        var root = new Node("Barrel") { new EntityView() };
        var model = root.Pivot("Size").Model("barrel");
        model.Node.Parent!.LocalScale = new(1.2f);
        root.Add(new ExplosiveBarrelView { Model = model, Flickerer = root.Flickering(model), AudioSource = root.Speaker() });
        return root;
    }

    /// <summary>Lets the barrel shake, swell and glow before it explodes. Only the model moves, since the root is placed anew in every frame.</summary>
    private void BuildUp()
    {
        if (_buildUpEffect != null) return;
        _builtUpAt = Clock.Time;
        AudioSource.PlayOnce(BuildUpAudioClip);
        var top = Node.Position + 1.4f * Vector3.UnitY;
        _buildUpEffect = ParticlePoolingManager.Instance?.SpawnBarrelAnticipationEffect(top, Quaternion.Identity, Node);
        _buildUpEffect?.Play();

        // Marks the ground as far as the explosion hurts.
        _danger = ImpactZoneDisplayer.At(Node.Position, 2 * Reach);
        _danger.Play(BuildUpSeconds, Ease.Linear, destroyOnComplete: true);
        Model.Node.ShakeRotation(BuildUpSeconds, new(5), 10, 90, fadeOut: false);
        Model.Node.Scale(1.25f, BuildUpSeconds);

        Flickerer.HardReset();
        var own = Model.Materials[0];
        Tweens.To(Node, () => Color.Black, glow => own["_EmissionColor"] = glow, Heat, BuildUpSeconds).Ease(Ease.Linear);
    }

    private void CalmDown()
    {
        _buildUpEffect?.Stop();
        _buildUpEffect = null;
        _danger.OrNone()?.Stop();
        Tweens.Kill(Node);
        Tweens.Kill(Model.Node);
        Model.Node.LocalScale = Vector3.One;
        Model.Node.LocalRotation = Quaternion.Identity;
        Model.Materials[0]["_EmissionColor"] = Color.Black;
    }
}
