namespace Draskel.Client;

/// <summary>How an area looks to allies, or to opponents. <c>VersionObject</c> holds what is always shown, such as the area's rim.</summary>
public sealed record AreaEffects
{
    public Node? VersionObject { get; init; }
    public EffectLook? SpawnEffectTemplate { get; init; }
    public EffectLook? TickEffectTemplate { get; init; }

    /// <summary>Shown at each character that the area hurts or heals, or that goes into or out of smoke.</summary>
    public EffectLook? HitEffectTemplate { get; init; }
    public EffectLook? DestroyEffectTemplate { get; init; }
}

/// <summary>Shows an area that hurts, heals or hides characters, in the look of the team that made it.</summary>
public abstract class AreaView : RaidObjectView
{
    private ParticleEffect? _effectInstance;
    private bool _isAlly, _hasSpawned;
    private float _size = 1;

    public required AreaEffects AllyVersion { get; init; }
    public required AreaEffects OpponentVersion { get; init; }
    public Vector3 EffectOffset { get; init; }
    public Vector3 HitEffectOffset { get; init; }
    public bool ScaleEffectWithRadius { get; init; } = true;
    public float ScaleFactor { get; init; } = 1;

    /// <summary>The spawn effect goes on for as long as the area, and moves with it.</summary>
    public bool InstantiateSpawnEffectInLocalSpace { get; init; }
    public Clip[] SpawnAudioClips { get; init; } = [];
    public Clip[] HitAudioClips { get; init; } = [];
    public Clip[] DestroyAudioClips { get; init; } = [];

    public AreaEffects RelevantVersion => _isAlly ? AllyVersion : OpponentVersion;

    /// <summary>The area's data in the frame. All zero: the area is gone already.</summary>
    protected abstract (Fixed Radius, Fixed LifeTime, EntityHandle Emitter) Area { get; }
    protected float Radius => Area.Radius.ToFloat();

    private float Size => ScaleEffectWithRadius && Radius > 0 ? ScaleFactor * Radius : 1;

    public void SetVersion(bool isAlly)
    {
        _isAlly = isAlly;
        OpponentVersion.VersionObject?.Active = !isAlly;
        AllyVersion.VersionObject?.Active = isAlly;
    }

    /// <summary>Shows the area to a player who returns to the raid and has missed its event. For all others, the event comes in this frame, before <c>Spawn</c>
    /// is called here.</summary>
    protected override void OnStarted()
    {
        if (Area.LifeTime > 0) Invoke(() => Spawn(Area.Emitter), 0);
    }

    /// <summary>Shows the area. False: it is shown already. The event may be raised twice: first as a prediction that was a little wrong, and then as it really
    /// happened.</summary>
    protected bool Spawn(EntityHandle source)
    {
        if (_hasSpawned) return false;
        _hasSpawned = true;
        SetVersion(GameManager.Instance?.IsInSameTeamAsLocal(source) == true);
        if (Radius > 0) RelevantVersion.VersionObject?.LocalScale = new(Radius);
        _size = Size;
        PlaySpawnSound();
        if (RelevantVersion.SpawnEffectTemplate is not { } look) return true;

        if (InstantiateSpawnEffectInLocalSpace) (_effectInstance = Node.Looping(look, EffectOffset, Size)).Play();
        else look.PlayAt(Node.Position + EffectOffset, size: Size);
        return true;
    }

    // Plays the sound in the world instead of on this view, since most areas are gone long before their sounds end.
    protected virtual void PlaySpawnSound() => SpawnAudioClips.PlayAt(Node.Position);

    protected void Tick() => RelevantVersion.TickEffectTemplate?.PlayAt(Node.Position + EffectOffset, size: Size);

    protected void Hit(EntityHandle other)
    {
        if (!Q.FV.TryGet(other, out Transform3D place)) return;
        RelevantVersion.HitEffectTemplate?.PlayAt(place.Position.ToVector() + HitEffectOffset);
        HitAudioClips.PlayAt(place.Position.ToVector());
    }

    protected void End()
    {
        RelevantVersion.DestroyEffectTemplate?.PlayAt(Node.Position, size: _size);
        _effectInstance?.StopWorldAndClean();
        DestroyAudioClips.PlayAt(Node.Position);
    }
}

public sealed class DamageAreaView : AreaView
{
    private const float Near = 14;

    public CameraShake? ImpulseSource { get; init; }

    /// <summary>Played in place of <c>SpawnAudioClips</c> when the local player is far away.</summary>
    public Clip[]? FarAudioClips { get; init; }

    protected override (Fixed, Fixed, EntityHandle) Area =>
        Q.FP.TryGet(Entity, out DamageArea area) ? (area.Radius, area.LifeTime, area.Emitter) : default;

    protected override void OnCreated()
    {
        Hear<EventDamageAreaSpawned>(static e => e.DamageAreaEntity, spawned =>
        {
            if (Spawn(spawned.Source) && RelevantVersion.SpawnEffectTemplate != null) ImpulseSource?.GenerateNearby(Radius / 2);
        });
        Hear<EventDamageAreaHit>(static e => e.DamageAreaEntity, hit => Hit(hit.OtherEntity));
        Hear<EventDamageAreaDestroyed>(static e => e.DamageAreaEntity, _ => End());
    }

    protected override void PlaySpawnSound() =>
        (ViewPieces.DistanceToLocalPlayer(Node) > Near ? FarAudioClips ?? SpawnAudioClips : SpawnAudioClips).PlayAt(Node.Position);
}

public sealed class HealingAreaView : AreaView
{
    protected override (Fixed, Fixed, EntityHandle) Area =>
        Q.FP.TryGet(Entity, out HealingArea area) ? (area.Radius, area.LifeTime, area.Emitter) : default;

    protected override void OnCreated()
    {
        Hear<EventHealingAreaSpawned>(static e => e.HealingAreaEntity, spawned => Spawn(spawned.Source));
        Hear<EventHealingAreaHit>(static e => e.HealingAreaEntity, hit => Hit(hit.OtherEntity));
        Hear<EventHealingAreaTick>(static e => e.HealingAreaEntity, _ => Tick());
        Hear<EventHealingAreaDestroyed>(static e => e.HealingAreaEntity, _ => End());
    }
}

public sealed class InvisibilityAreaView : AreaView
{
    protected override (Fixed, Fixed, EntityHandle) Area =>
        Q.FP.TryGet(Entity, out InvisibilityArea area) ? (area.Radius, area.LifeTime, area.Emitter) : default;

    protected override void OnCreated()
    {
        Hear<EventInvisibilityAreaSpawned>(static e => e.InvisibilityAreaEntity, spawned => Spawn(spawned.Source));
        Hear<EventEntityEnteredInvisibilityArea>(static e => e.InvisibilityAreaEntity, entered => Hit(entered.OtherEntity));
        Hear<EventEntityExitedInvisibilityArea>(static e => e.InvisibilityAreaEntity, left => Hit(left.OtherEntity));
        Hear<EventInvisibilityAreaDestroyed>(static e => e.InvisibilityAreaEntity, _ => End());
    }
}
