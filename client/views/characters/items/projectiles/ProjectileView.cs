namespace Draskel.Client;

/// <summary>Shows a projectile in the colour of its team. A raid has hundreds of them, so only the look that is needed is built. <c>ProjectileEvents</c> passes
/// each event to the one view that it is about, so that not every view has to check it.</summary>
public class ProjectileView(ProjectileLook look) : SessionCallbacks
{
    /// <summary>How the projectile looks for allies, or for opponents. When the projectile ends, the trails and effects below the look's node are left to
    /// fade.</summary>
    public sealed record EffectsVersion(Func<Node> GameObject, EffectLook? OnHitEffect = null, EffectLook? OnDestroyEffect = null);

    // The nodes of the two looks. Null: not needed yet.
    private Node? _ally, _opponent;
    private float _scale = 1;

    /// <summary>The look for allies or for opponents, whichever is shown. Null: none is shown yet.</summary>
    public EffectsVersion? RelevantVersion { get; private set; }

    protected EntityHandle EntityRef { get; private set; }

    /// <summary>The node of <c>RelevantVersion</c>.</summary>
    protected Node? Shown { get; private set; }

    public void SetVersion(bool isAlly)
    {
        RelevantVersion = isAlly ? look.AllyVersion : look.OpponentVersion;
        ref var wanted = ref isAlly ? ref _ally : ref _opponent;
        var isNew = wanted == null;
        wanted ??= RelevantVersion.GameObject();
        wanted.LocalPosition = new(0, look.Height, 0);
        wanted.LocalScale = new(_scale);
        if (Shown != null && Shown != wanted) Shown.Active = false;
        Shown = wanted;
        if (isNew) Node.Add(wanted);
        else wanted.Active = true;
    }

    public void OnProjectileSpawned(EntityHandle source)
    {
        SetVersion(IsOurs(source));
        look.OnSpawnAudioClips.PlayAt(Node.Position);
        if (look.FlyByAudioClips.Length == 0) return;
        var flyBy = new AudioSource { SpatialBlend = 1 };
        Node.Add(flyBy);
        flyBy.PlayOneOf(look.FlyByAudioClips);
    }

    public void OnProjectileHit(EventProjectileHit hit)
    {
        var place = look.SpawnHitEffectOnTarget ? EntityViews.Find(hit.OtherEntity)?.Node.Position : hit.HitPoint.ToVector();
        if (place is { } at) RelevantVersion?.OnHitEffect?.PlayAt(at + look.HitEffectOffset, Angles.Looking(-Node.Forward, Vector3.UnitY));
        PlayHit(hit, look.OnHitAudioClips);
    }

    public void OnProjectileDestroyed()
    {
        RelevantVersion?.OnDestroyEffect?.PlayAt(Node.Position);
        look.OnDestroyAudioClips.PlayAt(Node.Position);
        if (Shown is not { Children.Count: > 0 }) return;

        foreach (var effect in Shown.AllInChildren<ParticleEffect>()) effect.StopWorldAndClean();
        foreach (var trail in Shown.AllInChildren<Trail>())
        {
            trail.Emitting = false;
            trail.DestroyWhenFaded = true;
            trail.Node.SetParent(null);
        }
    }

    /// <summary>Plays the sound of a hit on something without health, such as a wall. Hits that hurt have sounds of their own.</summary>
    internal static void PlayHit(EventProjectileHit hit, Clip[] sounds)
    {
        if (!Q.FP.Has<Health>(hit.OtherEntity)) sounds.PlayAt(hit.HitPoint.ToVector());
    }

    protected override void OnStarted() => Show();

    /// <summary>Shows the next projectile if this view is reused.</summary>
    protected override void OnEnabled()
    {
        if (Shown != null) Show();
    }

    private void Show()
    {
        var view = Node.Get<EntityView>()!;
        EntityRef = view.Entity;
        if (!Q.IsRunning || !Q.FP.Has<Projectile>(EntityRef)) return;
        ref readonly var projectile = ref Q.FP.Ref<Projectile>(EntityRef);
        if (look.ScaleEffectWithRadius) _scale = projectile.TargetsCollisionRadius.ToFloat() * look.ScaleFactor;
        SetVersion(IsOurs(projectile.Emitter));

        // Trails and effects below the shown node outlive the projectile, and so do the sounds of its flight. A view with any of them can't be used again.
        view.IsReused = Shown!.Children.Count == 0 && look.FlyByAudioClips.Length == 0;
    }

    private static bool IsOurs(EntityHandle emitter) => GameManager.Instance?.IsInSameTeamAsLocal(emitter) == true;
}

/// <summary>A projectile that tumbles, ever more slowly as its time runs out.</summary>
public sealed class RollingProjectileView(ProjectileLook look) : ProjectileView(look)
{
    /// <summary>Degrees a second.</summary>
    private const float MaxRotationSpeed = 1100;

    private static readonly Curve RollSpeedCurve = new(new(0, 1), new(1, .4f));

    protected override void OnViewUpdate(Game game)
    {
        if (!game.Predicted.Has<Projectile>(EntityRef) || Shown?.InChildren<RotationBehaviour>() is not { } rotation) return;
        ref readonly var projectile = ref game.Predicted.Ref<Projectile>(EntityRef);
        var age = projectile.MaxLifeTime > 0 ? projectile.LifeTime.ToFloat() / projectile.MaxLifeTime.ToFloat() : 0;
        rotation.RotationSpeed = Vector3.UnitX * (RollSpeedCurve.At(age) * MaxRotationSpeed);
    }
}
