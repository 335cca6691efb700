using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

// Music and ambience follow the player: home, the way to a raid, the raid, and its end.
public sealed partial class AudioManager
{
    /// <summary>How long the next song waits for the short piece of music at a raid's end.</summary>
    const float StingSeconds = 7.7f;

    static readonly Vector2 RandomAmbianceSoundEffectsDelayRange = new(15, 40);
    static readonly Clip LobbySoundAmbianceAudioClip = new("ambience.desert");
    static readonly Clip MatchMakingGameFoundAudioClip = new("music.found"), RaidStartedAudioClip = new("music.start");
    static readonly Clip RaidExtractionAudioClip = new("music.win"), RaidFailedAudioClip = new("music.loss");

    // Songs are lists of layers, which the mixer keeps in step.
    static readonly string[] LobbyMusicalAmbianceAudioClip = ["music.headquarters"], LoadingScreenAudioClip = ["music.raid"];
    static readonly string[] MatchMakingStartedAudioClip = LoadingScreenAudioClip;
    static readonly string[] SuccessAudioClip = LobbyMusicalAmbianceAudioClip, GameOverAudioClip = LoadingScreenAudioClip;

    // Plays the ambience. It begins by itself as soon as its sound has been made.
    readonly AudioSource GlobalSoundAmbianceSource = new() { Loop = true, PlayWhenCreated = true };
    readonly AudioSource GlobalMusicalEffectsSource = new() { Group = Music };

    string[] song = [], afterSting = [];
    float _randomAmbianceSoundEffectsDelay, _timeSinceLastRandomAmbianceSoundEffect;
    bool _isInRaid;

    protected override void OnStarted() => PlayHome();

    void HearFlow()
    {
        Node.Add(GlobalSoundAmbianceSource);
        Node.Add(GlobalMusicalEffectsSource);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, PlayHome);
        SocialManager.Notices.OnMatchmakerRemoved.Subscribe(this, () =>
        {
            // This notice also comes when the player's connection to a raid ends. He may still be looking at his result there.
            if (!GameManager.IsInRaid) PlayHome();
        });
        UIScreen.OnOpen.Subscribe(this, screen => { if (screen is MatchIntroScreen) PlaySong(MatchMakingStartedAudioClip); });
        UIScreen.OnClose.Subscribe(this, screen =>
        {
            // The screen also closes when the search is called off. Then no match was found.
            if (screen is MatchIntroScreen && SocialManager.Instance is { Matchmaking.IsInMatchOrFakeMatch: true })
                GlobalMusicalEffectsSource.PlayOnce(MatchMakingGameFoundAudioClip);
        });
        GameManager.OnStateChange.Subscribe(this, state => { if (state == GameManager.State.Game) PlayLoading(); });
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => PlayRaid());
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            if (raid.End == RaidEnd.Won) PlayEnd(RaidExtractionAudioClip, SuccessAudioClip);
            else if (raid.End == RaidEnd.Fallen) PlayEnd(RaidFailedAudioClip, GameOverAudioClip);
        });
    }

    void PlayHome()
    {
        _isInRaid = false;
        GlobalMusicalEffectsSource.Stop();
        PlayAmbiance(LobbySoundAmbianceAudioClip);
        PlaySong(LobbyMusicalAmbianceAudioClip);
    }

    void PlayLoading()
    {
        PlayAmbiance(null);
        PlaySong(LoadingScreenAudioClip);
    }

    void PlayRaid()
    {
        // The start event may come twice: a prediction may have named another tick than the one in which the raid really begins.
        if (_isInRaid) return;
        _isInRaid = true;
        fightLeft = 0;
        bossLeft = 0;
        WaitForRandomAmbiance();
        GlobalMusicalEffectsSource.PlayOnce(RaidStartedAudioClip);

        var biome = MapManager.Instance?.BiomeData;
        PlayAmbiance(biome?.soundAmbianceAudioClip);
        PlaySong(biome?.musicalAmbianceAudioClip ?? []);
    }

    void PlayEnd(Clip sting, string[] then)
    {
        PlaySong([]);
        GlobalMusicalEffectsSource.Stop();
        GlobalMusicalEffectsSource.PlayOnce(sting);
        afterSting = then;
        Invoke(PlayAfterSting, StingSeconds);
    }

    void PlayAfterSting() => PlaySong(afterSting);

    /// <summary>A song that plays already goes on.</summary>
    void PlaySong(string[] layers)
    {
        CancelInvoke(PlayAfterSting);
        if (layers != song) Sounds.PlayMusic(song = layers);
    }

    void PlayAmbiance(Clip? clip)
    {
        if (clip == GlobalSoundAmbianceSource.Clip) return;
        GlobalSoundAmbianceSource.Clip = clip;
        GlobalSoundAmbianceSource.Play();
    }

    void PlayRandomAmbiance()
    {
        _timeSinceLastRandomAmbianceSoundEffect += Clock.Delta;
        if (_timeSinceLastRandomAmbianceSoundEffect < _randomAmbianceSoundEffectsDelay) return;
        GlobalSoundEffectsSource.PlayWithRandomPitch(MapManager.Instance?.BiomeData?.randomlyPlayedSoundEffectsAudioClips ?? []);
        WaitForRandomAmbiance();
    }

    void WaitForRandomAmbiance()
    {
        _timeSinceLastRandomAmbianceSoundEffect = 0;
        _randomAmbianceSoundEffectsDelay = Chance.Next(RandomAmbianceSoundEffectsDelayRange.X, RandomAmbianceSoundEffectsDelayRange.Y);
    }
}
