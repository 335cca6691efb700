/*
 * Plays the sounds of screens and buttons, picks music for the game's state and turns stored
 * volumes into mixer levels. OnCreated applies the stored volumes and subscribes to ads, screens,
 * buttons and the state; after that, event handlers do the work. Prefs holds the volumes and the
 * mixer only gets them in decibels, so an ad can silence the mixer without losing the player's
 * choice.
 */
using QZAds.Ads;

namespace Draskel.Client;

/// What the interface and the music sound like, and how loud everything is.
public sealed class AudioManager : Manager<AudioManager>
{
    const string Sound = "SoundsVolume", Music = "MusicVolume";

    /// <summary>
    /// Set when an opening sound plays and cleared late in the frame, so it silences only closings
    /// that come after the opening within the same frame.
    /// </summary>
    bool hasOpened;

    /// From 0 to 1, kept for the next time.
    public float SoundsVolume { get => Prefs.Get(Sound, 1f); set => SetVolume(Sound, value); }
    public float MusicVolume { get => Prefs.Get(Music, .3f); set => SetVolume(Music, value); }

    protected override void OnCreated()
    {
        base.OnCreated();
        Apply();
        AdEvents.AdStartedShow.Subscribe(this, Mute);
        AdEvents.AdShown.Subscribe(this, _ => Apply());
        AdEvents.AdFailedShow.Subscribe(this, Apply);
        UIScreen.OnOpen.Subscribe(this, PlayOpening);
        UIScreen.OnClose.Subscribe(this, PlayClosing);
        JuicyButton.OnUIButtonClickedDown.Subscribe(this, (overrides, clip) => PlayClick(overrides, clip, "ui.press"));
        JuicyButton.OnUIButtonClickFailed.Subscribe(this, (overrides, clip) => PlayClick(overrides, clip, "ui.refused"));
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            if (state == GameManager.State.Lobby) Sounds.PlayMusic("music.headquarters");
            else Sounds.PlayMusic("music.raid", "music.raid.fight", "music.raid.boss");
        });
    }

    protected override void OnLateFrame() => hasOpened = false;

    static void SetVolume(string name, float value)
    {
        Prefs.Set(name, value);
        Mixer.SetLevel(name, Decibels(value));
    }

    /// <summary>
    /// Full volume gives 0 dB, .3 gives about -10.5 dB, and 0 gives negative infinity, the level
    /// that Mute sets.
    /// </summary>
    static float Decibels(float volume) => 20 * MathF.Log10(volume);

    static void Mute()
    {
        Mixer.SetLevel(Sound, float.NegativeInfinity);
        Mixer.SetLevel(Music, float.NegativeInfinity);
    }

    void Apply()
    {
        Mixer.SetLevel(Sound, Decibels(SoundsVolume));
        Mixer.SetLevel(Music, Decibels(MusicVolume));
    }

    void PlayOpening(UIScreen screen)
    {
        if (screen.DontPlaySound) return;
        Sounds.Play(screen.OnOpenAudioClip?.Id ?? "ui.open");
        hasOpened = true;
    }

    /// One that makes room for another is silent.
    void PlayClosing(UIScreen screen)
    {
        if (!screen.DontPlaySound && !hasOpened) Sounds.Play(screen.OnCloseAudioClip?.Id ?? "ui.close");
    }

    static void PlayClick(bool overrides, Clip? clip, string otherwise)
    {
        // An override without a clip makes the button silent; the standard sound is not used
        // instead.
        if (!overrides) Sounds.Play(otherwise);
        else if (clip != null) Sounds.Play(clip.Id);
    }
}
