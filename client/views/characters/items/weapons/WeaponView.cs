namespace Draskel.Client;

/// <summary>A weapon in its owner's hands: what is seen and heard when it winds up, fires, gets too hot and is reloaded.
/// Its handlers are called for its owner's events only.</summary>
public partial class WeaponView : CarriedItemView
{
    /// <summary>How loud other characters' weapons are, as a share of the local player's.</summary>
    private const float OthersVolume = .63f;

    public enum BulletsEmissionEffectMode { None, OnFire, OnReload }

    /// <summary>Whether the weapon plays a sound for each shot, a loop while it fires, or both.</summary>
    public enum FireSoundEffectMode { Discrete, Continuous, Both }

    public readonly record struct EffectsVersion(
        ParticleEffect? MuzzleFlashEffect, ParticleEffect? BulletSocketEffect,
        ParticleEffect? CoolingEffect, ParticleEffect? OverheatEffect);

    /// <summary>The owner has raised the weapon and holds the trigger, and isn't reloading. Always false for owners without a <c>CharacterView</c>, such as
    /// turrets.</summary>
    public bool IsInUse
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (value) OnStartedUsing();
            else OnStoppedUsing();
        }
    }

    public EffectsVersion RelevantEffectsVersion => IsAlly ? _allyEffects : _enemyEffects;

    protected WeaponViewData Values => Data.Weapon;
    protected WeaponConfig Config => (WeaponConfig)ItemConfig!;

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventWeaponAnticipation>(this, e => { if (e.Source == Owner) OnWeaponAnticipation(e); });
        SimulationEvents.Subscribe<EventWeaponAction>(this, e => { if (e.Source == Owner) OnWeaponAction(e); });
        SimulationEvents.Subscribe<EventWeaponReloadingStarted>(this, e => { if (e.Source == Owner) OnWeaponReloadingStarted(e); });
        SimulationEvents.Subscribe<EventWeaponReloadingEnded>(this, e => { if (e.Source == Owner) OnWeaponReloadingEnded(e); });
        if (Config.CanOverHeat)
        {
            SimulationEvents.Subscribe<EventWeaponOverheatingStarted>(this, e => { if (e.Source == Owner && IsLocal) StartOverheating(); });
            SimulationEvents.Subscribe<EventWeaponOverheatingEnded>(this, e => { if (e.Source == Owner && IsLocal) EndOverheating(); });
        }
        FollowRig();
    }

    protected virtual void OnStartedUsing()
    {
        if (Values.FireSoundEffectMode == FireSoundEffectMode.Discrete) return;
        _continuousAudioSource.Volume = Volume;
        _continuousAudioSource.PlayOneOf(Values.ActionLoopAudioClips);
        Play(Values.ActionStartAudioClips);
    }

    protected virtual void OnStoppedUsing()
    {
        if (Values.FireSoundEffectMode != FireSoundEffectMode.Discrete && !_isCooling) _continuousAudioSource.Stop();
        Play(Values.ActionStopAudioClips);
    }

    protected virtual void OnWeaponAnticipation(EventWeaponAnticipation e)
    {
        AnticipationEffect?.Play();
        Play(Values.AnticipationAudioClips);
    }

    protected virtual void OnWeaponAction(EventWeaponAction e)
    {
        _lastShotTime = Clock.Time;
        if (IsLocal) Kick();
        _muzzleSmokeEffect?.Clear();
        _muzzleSmokeEffect?.Play();

        var effects = RelevantEffectsVersion;
        effects.MuzzleFlashEffect?.Play();
        if (Values.BulletsEmissionEffectMode == BulletsEmissionEffectMode.OnFire) effects.BulletSocketEffect?.Play();
        if (Values.FireSoundEffectMode != FireSoundEffectMode.Continuous) Play(Values.ActionAudioClips);
    }

    protected virtual void OnWeaponReloadingStarted(EventWeaponReloadingStarted e)
    {
        if (!IsLocal) return;
        if (Values.BulletsEmissionEffectMode == BulletsEmissionEffectMode.OnReload) RelevantEffectsVersion.BulletSocketEffect?.Play();
        if (Config.CanOverHeat) StartCooling();
        else Play(Values.ReloadingStartAudioClips);
    }

    protected virtual void OnWeaponReloadingEnded(EventWeaponReloadingEnded e)
    {
        if (!IsLocal) return;
        if (Config.CanOverHeat) EndCooling();
        else Play(Values.ReloadingEndAudioClips);
    }

    private float Volume => IsLocal ? 1 : OthersVolume;

    /// <summary>Pushes the camera against the direction of the shot, and lets a heavy weapon swell.</summary>
    private void Kick()
    {
        _impulseSource.Generate(new Vector3(-OwnerNode.Forward.X, -OwnerNode.Forward.Z, 0) * Values.Kick);
        Tweens.Kill(_feedbackPlayer.Node, complete: true);
        _feedbackPlayer.Play();
    }

    private void Play(Clip[] clips)
    {
        _discreteAudioSource.Volume = Volume;
        _discreteAudioSource.PlayWithRandomPitch(clips);
    }
}
