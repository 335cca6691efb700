using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

// Music and ambience follow the player: home, the way to a raid, the raid, and its end.
public sealed partial class AudioManager
{
    /// <summary>How long the next song waits for the short piece of music at a raid's end.</summary>
    private const float StingSeconds = 7.7f;

    private static readonly Vector2 RandomAmbianceSoundEffectsDelayRange = new(15, 40);
    private static readonly Clip LobbySoundAmbianceAudioClip = new("ambience.desert");
    private static readonly Clip MatchMakingGameFoundAudioClip = new("music.found"), RaidStartedAudioClip = new("music.start");
    private static readonly Clip RaidExtractionAudioClip = new("music.win"), RaidFailedAudioClip = new("music.loss");

    // Songs are lists of layers, which the mixer keeps in step.
    private static readonly string[] LobbyMusicalAmbianceAudioClip = ["music.headquarters"], LoadingScreenAudioClip = ["music.raid"];
    private static readonly string[] MatchMakingStartedAudioClip = LoadingScreenAudioClip;
    private static readonly string[] SuccessAudioClip = LobbyMusicalAmbianceAudioClip, GameOverAudioClip = LoadingScreenAudioClip;

    // Plays the ambience. It begins by itself as soon as its sound has been made.
    private readonly AudioSource _globalSoundAmbianceSource = new() { Loop = true, PlayWhenCreated = true };
    private readonly AudioSource _globalMusicalEffectsSource = new() { Group = Music };

    private string[] _song = [], _afterSting = [];
    private float _randomAmbianceSoundEffectsDelay, _timeSinceLastRandomAmbianceSoundEffect;
    private bool _isInRaid;

    protected override void OnStarted() => PlayHome();

    private void HearFlow()
    {
        Node.Add(_globalSoundAmbianceSource);
        Node.Add(_globalMusicalEffectsSource);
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
                _globalMusicalEffectsSource.PlayOnce(MatchMakingGameFoundAudioClip);
        });
        GameManager.OnStateChange.Subscribe(this, state => { if (state == GameManager.State.Game) PlayLoading(); });
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => PlayRaid());
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            if (raid.End == RaidEnd.Won) PlayEnd(RaidExtractionAudioClip, SuccessAudioClip);
            else if (raid.End == RaidEnd.Fallen) PlayEnd(RaidFailedAudioClip, GameOverAudioClip);
        });
    }

    private void PlayHome()
    {
        _isInRaid = false;
        _globalMusicalEffectsSource.Stop();
        PlayAmbiance(LobbySoundAmbianceAudioClip);
        PlaySong(LobbyMusicalAmbianceAudioClip);
    }

    private void PlayLoading()
    {
        PlayAmbiance(null);
        PlaySong(LoadingScreenAudioClip);
    }

    private void PlayRaid()
    {
        // The start event may come twice: a prediction may have named another tick than the one in which the raid really begins.
        if (_isInRaid) return;
        _isInRaid = true;
        _fightLeft = 0;
        _bossLeft = 0;
        WaitForRandomAmbiance();
        _globalMusicalEffectsSource.PlayOnce(RaidStartedAudioClip);

        var biome = MapManager.Instance?.BiomeData;
        PlayAmbiance(biome?.SoundAmbianceAudioClip);
        PlaySong(biome?.MusicalAmbianceAudioClip ?? []);
    }

    private void PlayEnd(Clip sting, string[] then)
    {
        PlaySong([]);
        _globalMusicalEffectsSource.Stop();
        _globalMusicalEffectsSource.PlayOnce(sting);
        _afterSting = then;
        Invoke(PlayAfterSting, StingSeconds);
    }

    private void PlayAfterSting() => PlaySong(_afterSting);

    /// <summary>A song that plays already goes on.</summary>
    private void PlaySong(string[] layers)
    {
        CancelInvoke(PlayAfterSting);
        if (layers != _song) Sounds.PlayMusic(_song = layers);
    }

    private void PlayAmbiance(Clip? clip)
    {
        if (clip == _globalSoundAmbianceSource.Clip) return;
        _globalSoundAmbianceSource.Clip = clip;
        _globalSoundAmbianceSource.Play();
    }

    private void PlayRandomAmbiance()
    {
        _timeSinceLastRandomAmbianceSoundEffect += Clock.Delta;
        if (_timeSinceLastRandomAmbianceSoundEffect < _randomAmbianceSoundEffectsDelay) return;
        _globalSoundEffectsSource.PlayWithRandomPitch(MapManager.Instance?.BiomeData?.RandomlyPlayedSoundEffectsAudioClips ?? []);
        WaitForRandomAmbiance();
    }

    private void WaitForRandomAmbiance()
    {
        _timeSinceLastRandomAmbianceSoundEffect = 0;
        _randomAmbianceSoundEffectsDelay = Chance.Next(RandomAmbianceSoundEffectsDelayRange.X, RandomAmbianceSoundEffectsDelayRange.Y);
    }
}
