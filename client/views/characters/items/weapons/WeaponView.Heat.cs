namespace Draskel.Client;

// Weapons that cool down instead of being loaded. Only their own player is told.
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

    /// Its player may have changed it for a cold one of its kind, of which nothing is told.
    void FollowHeat(Frame frame)
    {
        if (!isOverheating && !isCooling || !frame.Has<WeaponSlot>(Owner)) return;

        // Read only: an empty slot would become one of a weapon.
        ref readonly var held = ref frame.Ref<WeaponSlot>(Owner).WeaponInventoryItem;
        var weapon = held.Data.Weapon;
        if (weapon.OverHeatTimer <= 0) EndOverheating();
        if (weapon.ReloadTimer <= 0) EndCooling();
    }
}
