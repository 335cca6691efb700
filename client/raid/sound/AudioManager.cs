using QZAds.Ads;

namespace Draskel.Client;

/// <summary>Plays what is heard everywhere: the interface, music and a place's ambience. It also sets the volume of all sounds.
/// Characters, weapons and things make their own sounds.</summary>
public sealed partial class AudioManager : Manager<AudioManager>
{
    private const string Sound = "SoundsVolume", Music = "MusicVolume";
    private const float Muted = -80;

    private static readonly Clip ButtonClickedDownAudioClip = new("ui.press"), ButtonClickedUpAudioClip = new("ui.hover");
    private static readonly Clip ButtonClickFailedAudioClip = new("ui.refused"), NotificationPopupAudioClip = new("ui.toast");
    private static readonly Clip PopupFadeInAudioClip = new("ui.open"), PopupFadeOutAudioClip = new("ui.close");
    private static readonly Clip TypeWritingAudioClip = new("ui.type"), GoldSpentAudioClip = new("ui.buy");

    private readonly AudioSource _globalSoundEffectsSource = new();
    private bool _hasPlayedOpenPopupAudioClipThisFrame;

    /// <summary>The volume from 0 to 1: what the player has chosen, or the usual one.</summary>
    public float SoundsVolume { get => Prefs.Get(Sound, 1f); set => SetVolume(Sound, value); }
    public float MusicVolume { get => Prefs.Get(Music, .3f); set => SetVolume(Music, value); }

    public void PlayTypeWritingAudioClip() => Play(TypeWritingAudioClip);
    public void PlayGoldSpentAudioClip() => Play(GoldSpentAudioClip);

    public void MuteSound()
    {
        Mixer.SetLevel(Sound, Muted);
        Mixer.SetLevel(Music, Muted);
    }

    /// <summary>Restores the volumes that the player has chosen. That also works after an advert that never began, or began twice.</summary>
    public void UnMuteSound()
    {
        Mixer.SetLevel(Sound, Decibels(SoundsVolume));
        Mixer.SetLevel(Music, Decibels(MusicVolume));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Add(_globalSoundEffectsSource);
        UnMuteSound();
        AdEvents.AdStartedShow.Subscribe(this, MuteSound);
        AdEvents.AdShown.Subscribe(this, _ => UnMuteSound());
        AdEvents.AdFailedShow.Subscribe(this, UnMuteSound);
        HearInterface();
        HearFlow();
        HearFight();
        LogTolvanhex.Game.Log("[Audio Manager] - Register");
    }

    protected override void OnFrame()
    {
        if (!_isInRaid) return;
        PlayRandomAmbiance();
        FollowFight();
    }

    protected override void OnLateFrame() => _hasPlayedOpenPopupAudioClipThisFrame = false;

    protected override void OnDestroyed() => LogTolvanhex.Game.Log("[Audio Manager] - UnRegister");

    private static void SetVolume(string name, float value)
    {
        Mixer.SetLevel(name, Decibels(value));
        Prefs.Set(name, value);
        Prefs.SaveSoon();
    }

    private static float Decibels(float volume) => 20 * MathF.Log10(volume);

    private void HearInterface()
    {
        JuicyButton.OnUIButtonClickedDown.Subscribe(this, (overrides, clip) => Play(overrides ? clip : ButtonClickedDownAudioClip));
        JuicyButton.OnUIButtonClickedUp.Subscribe(this, (overrides, clip) => Play(overrides ? clip : ButtonClickedUpAudioClip));
        JuicyButton.OnUIButtonClickFailed.Subscribe(this, (overrides, clip) => Play(overrides ? clip : ButtonClickFailedAudioClip));
        UIManager.OnNotificationPopup.Subscribe(this, () => Play(NotificationPopupAudioClip));
        UIScreen.OnOpen.Subscribe(this, PlayOpening);
        UIScreen.OnClose.Subscribe(this, PlayClosing);
        InventoryHandler.OnInventoryItemViewSelected.Subscribe(this, _ => Play(new("ui.grab")));
        InventoryHandler.OnInventoryItemViewPlaced.Subscribe(this, tile => Play(DropOf(tile.Config)));
        InventoryHandler.OnInventoryItemViewDrop.Subscribe(this, tile => Play(DropOf(tile.Config)));
        InventoryHandler.OnInventoryItemViewMoveFail.Subscribe(this, _ => Play(ButtonClickFailedAudioClip));
    }

    /// <summary>Larger items sound lower.</summary>
    private static Clip DropOf(ItemConfig item) => new((item.SizeX * item.SizeY) switch
    {
        1 => "ui.drop.small",
        < 4 => "ui.drop.medium",
        _ => "ui.drop.large",
    });

    private void PlayOpening(UIScreen screen)
    {
        if (screen.DontPlaySound) return;
        Play(screen.OnOpenAudioClip ?? PopupFadeInAudioClip);
        _hasPlayedOpenPopupAudioClipThisFrame = true;
    }

    /// <summary>A screen that makes room for another one closes in silence.</summary>
    private void PlayClosing(UIScreen screen)
    {
        if (!screen.DontPlaySound && !_hasPlayedOpenPopupAudioClipThisFrame) Play(screen.OnCloseAudioClip ?? PopupFadeOutAudioClip);
    }

    private void Play(Clip? clip)
    {
        if (clip == null) return;
        _globalSoundEffectsSource.Pitch = 1;
        _globalSoundEffectsSource.PlayOnce(clip);
    }
}
