namespace Draskel.Client;

// Effects and sounds of weapons that get too hot, and that cool down instead of being reloaded. Only the local player sees and hears them, for his own weapon.
public partial class WeaponView
{
    private bool _isOverheating, _isCooling;

    protected override void OnViewUpdate(Game game) => FollowHeat(game.Predicted);

    private void StartOverheating()
    {
        _isOverheating = true;
        RelevantEffectsVersion.OverheatEffect?.Play();
        Play(Values.OverheatingStartAudioClips);
    }

    private void EndOverheating()
    {
        if (!_isOverheating) return;
        _isOverheating = false;
        RelevantEffectsVersion.OverheatEffect?.Stop();
        Play(Values.OverheatingEndAudioClips);
    }

    private void StartCooling()
    {
        _isCooling = true;
        _continuousAudioSource.PlayOneOf(Values.CoolingAudioClips);
        Play(Values.CoolingStartAudioClips);
        RelevantEffectsVersion.CoolingEffect?.Play();
    }

    private void EndCooling()
    {
        if (!_isCooling) return;
        _isCooling = false;
        _continuousAudioSource.Stop();
        Play(Values.CoolingEndAudioClips);
        RelevantEffectsVersion.CoolingEffect?.Stop();
    }

    /// <summary>Ends the effects of overheating and of cooling when the weapon in the frame is cold. There may be no event for it: the player may have swapped
    /// the weapon for a cold one of its kind.</summary>
    private void FollowHeat(Frame frame)
    {
        if (!_isOverheating && !_isCooling || !frame.Has<WeaponSlot>(Owner)) return;

        // `ref readonly` makes C# read `Weapon` from a copy. Reading `Weapon` from the frame itself would turn an empty slot into one with a weapon.
        ref readonly var held = ref frame.Ref<WeaponSlot>(Owner).WeaponInventoryItem;
        var weapon = held.Data.Weapon;
        if (weapon.OverHeatTimer <= 0) EndOverheating();
        if (weapon.ReloadTimer <= 0) EndCooling();
    }
}
