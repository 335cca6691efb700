namespace Draskel.Client;

// Weapons that cool down instead of being reloaded. Only the player with the weapon sees and hears it.
public partial class WeaponView
{
    bool isOverheating, isCooling;

    protected override void OnViewUpdate(Game game) => FollowHeat(game.Predicted);

    void StartOverheating()
    {
        isOverheating = true;
        RelevantEffectsVersion.overheatEffect?.Play();
        Play(Values.OverheatingStartAudioClips);
    }

    void EndOverheating()
    {
        if (!isOverheating) return;
        isOverheating = false;
        RelevantEffectsVersion.overheatEffect?.Stop();
        Play(Values.OverheatingEndAudioClips);
    }

    void StartCooling()
    {
        isCooling = true;
        _continuousAudioSource.PlayOneOf(Values.CoolingAudioClips);
        Play(Values.CoolingStartAudioClips);
        RelevantEffectsVersion.coolingEffect?.Play();
    }

    void EndCooling()
    {
        if (!isCooling) return;
        isCooling = false;
        _continuousAudioSource.Stop();
        Play(Values.CoolingEndAudioClips);
        RelevantEffectsVersion.coolingEffect?.Stop();
    }

    /// <summary>Also ends what no event ends: the player may have swapped the weapon for a cold one of its kind.</summary>
    void FollowHeat(Frame frame)
    {
        if (!isOverheating && !isCooling || !frame.Has<WeaponSlot>(Owner)) return;

        // `ref readonly`, so that `Weapon` is read from a copy: it would turn an empty slot into one with a weapon.
        ref readonly var held = ref frame.Ref<WeaponSlot>(Owner).WeaponInventoryItem;
        var weapon = held.Data.Weapon;
        if (weapon.OverHeatTimer <= 0) EndOverheating();
        if (weapon.ReloadTimer <= 0) EndCooling();
    }
}
