namespace Draskel.Client;

/// <summary>A mine. It hops into place, glows in the colour of its team, and marks the ground before it explodes.</summary>
public sealed class MineView : RaidObjectView
{
    /// <summary>How the mine looks to allies, or to opponents. The idle effect is below <c>versionObject</c>.</summary>
    public sealed record EffectsVersion(Node versionObject, ParticleEffect idleEffect);

    const float MarkSeconds = .25f;

    float builtUpAt;

    public required EffectsVersion _allyVersion { get; init; }
    public required EffectsVersion _opponentVersion { get; init; }
    public required Node _model { get; init; }
    public required ParticleEffect _buildUpEffect { get; init; }
    public required AudioSource _audioSource { get; init; }
    public Clip _spawnAudioClip { get; init; } = new("impact.metal");
    public Clip _buildUpAudioClip { get; init; } = new("mine.beep");

    public EffectsVersion RelevantVersion => _opponentVersion.versionObject.Active ? _opponentVersion : _allyVersion;

    public void SetVersion(bool isAlly)
    {
        _allyVersion.versionObject.Active = isAlly;
        _opponentVersion.versionObject.Active = !isAlly;
    }

    protected override void OnStarted()
    {
        Hear<EventMineDeployed>(static e => e.Source, _ => RelevantVersion.idleEffect.Play());
        Hear<EventMineStartedExploding>(static e => e.Source, started => BuildUp(started.Mine.ExplosionBuildUpDuration.ToFloat()));
        Hear<EventMineExploded>(static e => e.Source, _ => Explode());
        if (Q.IsRunning && Q.FP.TryGet(Entity, out Mine mine)) SetUp(mine);
    }

    protected override void OnViewUpdate(Game game)
    {
        var isDue = _buildUpEffect.IsPlaying && Clock.Time >= builtUpAt + SecondsToConfirm;
        if (!isDue || !game.Verified.TryGet(Entity, out Mine mine) || mine.HasStartedExploding) return;
        _buildUpEffect.Stop();
        RelevantVersion.idleEffect.Play();
    }

    [Template("mine")]
    static Node Build()
    {
        var root = new Node("Mine") { new EntityView() };
        root.Add(new MineView
        {
            _allyVersion = Version(0x2FF0D0), _opponentVersion = Version(0xFF2A18), _model = root.Model("mine").Node,
            _buildUpEffect = root.Looping(EffectLooks.Fuse, new(0, .2f, 0)), _audioSource = root.Speaker(),
        });
        return root;

        EffectsVersion Version(int color)
        {
            var node = new Node("Version") { Active = false };
            root.Add(node);
            return new(node, node.Looping(AreaLooks.Ripples(color, .3f, 1.2f), new(0, .12f, 0)));
        }
    }

    void SetUp(in Mine mine)
    {
        SetVersion(GameManager.Instance?.IsInSameTeamAsLocal(mine.Emitter) == true);
        if (mine.IsDeployed)
        {
            RelevantVersion.idleEffect.Play();
            return;
        }

        var place = Node.Position;
        var seconds = mine.DeploymentDuration.ToFloat();
        EffectLooks.Landing.PlayAt(place, size: .6f);
        _audioSource.PlayWithRandomPitch(_spawnAudioClip);
        _model.Scale(1, seconds).From(Vector3.Zero);
        _model.Jump(place, .75f, 1, seconds).OnComplete(() => _model.Jump(place, .25f, 1, .25f));
    }

    void BuildUp(float seconds)
    {
        builtUpAt = Clock.Time;
        RelevantVersion.idleEffect.Stop();
        RelevantVersion.idleEffect.Clear();
        var marker = ImpactZoneDisplayer.At(Node.Position, parent: Node);
        marker.Node.Scale(ImpactZoneDisplayer.UsualDiameter, MarkSeconds).Ease(Ease.InSine)
            .OnComplete(() => marker.Play(seconds - MarkSeconds, Ease.Linear, destroyOnComplete: true));
        _buildUpEffect.Play();
        _audioSource.PlayOnce(_buildUpAudioClip);
        _model.ShakePosition(seconds, new(.05f, 0, .05f), 50, 90, fadeOut: false);
    }

    /// <summary>Hides the mine. The explosion is an area, which has a view of its own.</summary>
    void Explode()
    {
        _model.Active = false;
        _buildUpEffect.Stop();
        EffectLooks.ArmorDamage.PlayAt(Node.Position + .125f * Vector3.UnitY);
    }
}
