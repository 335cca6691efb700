namespace Draskel.Client;

/// <summary>How an area looks to allies, or to opponents. <c>versionObject</c> holds what is always shown, such as the area's rim.</summary>
public sealed record AreaEffects
{
    public Node? versionObject { get; init; }
    public EffectLook? spawnEffectTemplate { get; init; }
    public EffectLook? tickEffectTemplate { get; init; }

    /// <summary>Shown at each character that the area hurts or heals, or that goes into or out of smoke.</summary>
    public EffectLook? hitEffectTemplate { get; init; }
    public EffectLook? destroyEffectTemplate { get; init; }
}

/// <summary>Shows an area that hurts, heals or hides characters, in the look of the team that made it.</summary>
public abstract class AreaView : RaidObjectView
{
    ParticleEffect? _effectInstance;
    bool isAlly, hasSpawned;
    float size = 1;

    public required AreaEffects _allyVersion { get; init; }
    public required AreaEffects _opponentVersion { get; init; }
    public Vector3 _effectOffset { get; init; }
    public Vector3 _hitEffectOffset { get; init; }
    public bool _scaleEffectWithRadius { get; init; } = true;
    public float _scaleFactor { get; init; } = 1;

    /// <summary>The spawn effect goes on for as long as the area, and moves with it.</summary>
    public bool _instantiateSpawnEffectInLocalSpace { get; init; }
    public Clip[] _spawnAudioClips { get; init; } = [];
    public Clip[] _hitAudioClips { get; init; } = [];
    public Clip[] _destroyAudioClips { get; init; } = [];

    public AreaEffects RelevantVersion => isAlly ? _allyVersion : _opponentVersion;

    /// <summary>The area's data in the frame. All zero: the area is gone already.</summary>
    protected abstract (Fixed Radius, Fixed LifeTime, EntityHandle Emitter) Area { get; }
    protected float Radius => Area.Radius.ToFloat();

    float Size => _scaleEffectWithRadius && Radius > 0 ? _scaleFactor * Radius : 1;

    public void SetVersion(bool isAlly)
    {
        this.isAlly = isAlly;
        _opponentVersion.versionObject?.Active = !isAlly;
        _allyVersion.versionObject?.Active = isAlly;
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
        if (hasSpawned) return false;
        hasSpawned = true;
        SetVersion(GameManager.Instance?.IsInSameTeamAsLocal(source) == true);
        if (Radius > 0) RelevantVersion.versionObject?.LocalScale = new(Radius);
        size = Size;
        PlaySpawnSound();
        if (RelevantVersion.spawnEffectTemplate is not { } look) return true;

        if (_instantiateSpawnEffectInLocalSpace) (_effectInstance = Node.Looping(look, _effectOffset, Size)).Play();
        else look.PlayAt(Node.Position + _effectOffset, size: Size);
        return true;
    }

    // Plays the sound in the world instead of on this view, since most areas are gone long before their sounds end.
    protected virtual void PlaySpawnSound() => _spawnAudioClips.PlayAt(Node.Position);

    protected void Tick() => RelevantVersion.tickEffectTemplate?.PlayAt(Node.Position + _effectOffset, size: Size);

    protected void Hit(EntityHandle other)
    {
        if (!Q.FV.TryGet(other, out Transform3D place)) return;
        RelevantVersion.hitEffectTemplate?.PlayAt(place.Position.ToVector() + _hitEffectOffset);
        _hitAudioClips.PlayAt(place.Position.ToVector());
    }

    protected void End()
    {
        RelevantVersion.destroyEffectTemplate?.PlayAt(Node.Position, size: size);
        _effectInstance?.StopWorldAndClean();
        _destroyAudioClips.PlayAt(Node.Position);
    }
}

public sealed class DamageAreaView : AreaView
{
    const float Near = 14;

    public CameraShake? _impulseSource { get; init; }

    /// <summary>Played in place of <c>_spawnAudioClips</c> when the local player is far away.</summary>
    public Clip[]? _farAudioClips { get; init; }

    protected override (Fixed, Fixed, EntityHandle) Area =>
        Q.FP.TryGet(Entity, out DamageArea area) ? (area.Radius, area.LifeTime, area.Emitter) : default;

    protected override void OnCreated()
    {
        Hear<EventDamageAreaSpawned>(static e => e.DamageAreaEntity, spawned =>
        {
            if (Spawn(spawned.Source) && RelevantVersion.spawnEffectTemplate != null) _impulseSource?.GenerateNearby(Radius / 2);
        });
        Hear<EventDamageAreaHit>(static e => e.DamageAreaEntity, hit => Hit(hit.OtherEntity));
        Hear<EventDamageAreaDestroyed>(static e => e.DamageAreaEntity, _ => End());
    }

    protected override void PlaySpawnSound() =>
        (ViewPieces.DistanceToLocalPlayer(Node) > Near ? _farAudioClips ?? _spawnAudioClips : _spawnAudioClips).PlayAt(Node.Position);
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
