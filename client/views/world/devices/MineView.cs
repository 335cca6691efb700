/*
 * Shows a mine's life from deployment to explosion, driven by three simulation events and by a
 * first look at its Mine component. OnStarted subscribes and then lets SetUp choose the team's
 * version, which has to happen before RelevantVersion can tell the two apart. From there the idle
 * effect gives way to BuildUp, and BuildUp to Explode. OnViewUpdate checks a begun build-up
 * against the verified frame and goes back to the idle effect if that frame doesn't confirm it.
 */
namespace Draskel.Client;

/// <summary>A mine. It hops into place, glows in the colour of its team, and marks the ground before it explodes.</summary>
public sealed class MineView : RaidObjectView
{
    /// <summary>How the mine looks to allies, or to opponents. The idle effect is below <c>VersionObject</c>.</summary>
    public sealed record EffectsVersion(Node VersionObject, ParticleEffect IdleEffect);

    private const float MarkSeconds = .25f;

    private float _builtUpAt;

    public required EffectsVersion AllyVersion { get; init; }
    public required EffectsVersion OpponentVersion { get; init; }
    public required Node Model { get; init; }
    public required ParticleEffect BuildUpEffect { get; init; }
    public required AudioSource AudioSource { get; init; }
    public Clip SpawnAudioClip { get; init; } = new("impact.metal");
    public Clip BuildUpAudioClip { get; init; } = new("mine.beep");

    /// <summary>
    /// Derived from the active flags instead of a field of its own. Until SetVersion has run, both
    /// versions are inactive and this yields AllyVersion.
    /// </summary>
    public EffectsVersion RelevantVersion => OpponentVersion.VersionObject.Active ? OpponentVersion : AllyVersion;

    public void SetVersion(bool isAlly)
    {
        AllyVersion.VersionObject.Active = isAlly;
        OpponentVersion.VersionObject.Active = !isAlly;
    }

    protected override void OnStarted()
    {
        Hear<EventMineDeployed>(static e => e.Source, _ => RelevantVersion.IdleEffect.Play());
        Hear<EventMineStartedExploding>(static e => e.Source, started => BuildUp(started.Mine.ExplosionBuildUpDuration.ToFloat()));
        Hear<EventMineExploded>(static e => e.Source, _ => Explode());
        if (Q.IsRunning && Q.FP.TryGet(Entity, out Mine mine)) SetUp(mine);
    }

    protected override void OnViewUpdate(Game game)
    {
        // The build-up gets SecondsToConfirm to appear in the verified frame. Before that, a
        // missing HasStartedExploding proves nothing, and the effect would be stopped too early.
        var isDue = BuildUpEffect.IsPlaying && Clock.Time >= _builtUpAt + SecondsToConfirm;
        if (!isDue || !game.Verified.TryGet(Entity, out Mine mine) || mine.HasStartedExploding) return;
        BuildUpEffect.Stop();
        RelevantVersion.IdleEffect.Play();
    }

    [Template("mine")]
    private static Node Build()
    {
        var root = new Node("Mine") { new EntityView() };
        root.Add(new MineView
        {
            AllyVersion = Version(0x2FF0D0), OpponentVersion = Version(0xFF2A18), Model = root.Model("mine").Node,
            BuildUpEffect = root.Looping(EffectLooks.Fuse, new(0, .2f, 0)), AudioSource = root.Speaker(),
        });
        return root;

        EffectsVersion Version(int color)
        {
            // Both versions start inactive, so neither colour shows before SetVersion picks one.
            var node = new Node("Version") { Active = false };
            root.Add(node);
            return new(node, node.Looping(AreaLooks.Ripples(color, .3f, 1.2f), new(0, .12f, 0)));
        }
    }

    private void SetUp(in Mine mine)
    {
        // Without a GameManager the comparison with true gives false, so the mine is shown as an
        // opponent's.
        SetVersion(GameManager.Instance?.IsInSameTeamAsLocal(mine.Emitter) == true);
        // A mine that is already deployed skips the hop and starts its idle effect here. For any
        // other, the handler of EventMineDeployed does that.
        if (mine.IsDeployed)
        {
            RelevantVersion.IdleEffect.Play();
            return;
        }

        var place = Node.Position;
        var seconds = mine.DeploymentDuration.ToFloat();
        EffectLooks.Landing.PlayAt(place, size: .6f);
        AudioSource.PlayWithRandomPitch(SpawnAudioClip);
        Model.Scale(1, seconds).From(Vector3.Zero);
        // The lower second hop begins when the first has ended, so the model comes to rest .25
        // seconds after the deployment time: with 1 second of deployment, at 1.25.
        Model.Jump(place, .75f, 1, seconds).OnComplete(() => Model.Jump(place, .25f, 1, .25f));
    }

    private void BuildUp(float seconds)
    {
        _builtUpAt = Clock.Time;
        RelevantVersion.IdleEffect.Stop();
        RelevantVersion.IdleEffect.Clear();
        var marker = ImpactZoneDisplayer.At(Node.Position, parent: Node);
        // The mark grows first and then runs for what is left, so both together last as long as
        // the build-up: of 1.5 seconds, .25 go to growing and 1.25 to the countdown. This needs a
        // build-up longer than MarkSeconds.
        marker.Node.Scale(ImpactZoneDisplayer.UsualDiameter, MarkSeconds).Ease(Ease.InSine)
            .OnComplete(() => marker.Play(seconds - MarkSeconds, Ease.Linear, destroyOnComplete: true));
        BuildUpEffect.Play();
        AudioSource.PlayOnce(BuildUpAudioClip);
        Model.ShakePosition(seconds, new(.05f, 0, .05f), 50, 90, fadeOut: false);
    }

    /// <summary>Hides the mine. The explosion is an area, which has a view of its own.</summary>
    private void Explode()
    {
        Model.Active = false;
        BuildUpEffect.Stop();
        EffectLooks.ArmorDamage.PlayAt(Node.Position + .125f * Vector3.UnitY);
    }
}
