namespace Draskel.Client;

// Effects and sounds of weapons that get too hot, and that cool down instead of being reloaded. Only the local player sees and hears them, for his own weapon.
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

    /// <summary>Ends the effects of overheating and of cooling when the weapon in the frame is cold. There may be no event for it: the player may have swapped
    /// the weapon for a cold one of its kind.</summary>
    void FollowHeat(Frame frame)
    {
        if (!isOverheating && !isCooling || !frame.Has<WeaponSlot>(Owner)) return;

        // `ref readonly` makes C# read `Weapon` from a copy. Reading `Weapon` from the frame itself would turn an empty slot into one with a weapon.
        ref readonly var held = ref frame.Ref<WeaponSlot>(Owner).WeaponInventoryItem;
        var weapon = held.Data.Weapon;
        if (weapon.OverHeatTimer <= 0) EndOverheating();
        if (weapon.ReloadTimer <= 0) EndCooling();
    }
}
