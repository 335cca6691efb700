namespace Draskel.Client;

// Weapons that cool down instead of being loaded. Only their own player is told.
public partial class WeaponView
{
    bool isCooling;

    void StartOverheating()
    {
        RelevantEffectsVersion.overheatEffect?.Play();
        Play(Values.OverheatingStartAudioClips);
    }

    void EndOverheating()
    {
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

    /// Its player holds another one of this kind now, and of the hot one nobody tells any more.
    void CoolAtOnce()
    {
        EndCooling();
        if (RelevantEffectsVersion.overheatEffect is { IsPlaying: true }) EndOverheating();
    }
}
