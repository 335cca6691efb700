using QZAds.Ads;
using QZCore;

namespace Draskel.Client.Tests;

public class AudioTests : PlayedTest
{
    private readonly List<string> _heard = [];

    public AudioTests() => Sounds.Asked.Subscribe(null, _heard.Add);

    private string[] Music => [.. _heard.Where(id => id.StartsWith("music."))];

    [Fact]
    public void Music_and_ambience_follow_the_player_into_a_raid_and_to_his_death()
    {
        StartAtHome();

        // Closes the screen of a search that was called off. No match was found, so the headquarters' music goes on.
        UIScreen.OnClose.Raise(new MatchIntroScreen());
        Assert.Equal(["music.headquarters"], Music);

        _heard.Clear();
        StartRaid("rome");
        Frame(2);
        Assert.Equal(["music.raid", "music.start", "music.raid", "music.found"], Music);
        Assert.Equal("ambience.marble", _heard.Last(id => id.StartsWith("ambience.")));

        // The notice that a search has ended may also come in a raid. It must not start the headquarters' music there.
        _heard.Clear();
        SocialManager.Notices.OnMatchmakerRemoved.Raise();
        SimulationEvents.Raise(new EventOnGameStart());
        ref var health = ref Q.FP.Ref<Health>(Q.Me);
        health.IsDead = true;
        health.IsReviving = true;
        health.ReviveTimer = 1;
        Frame();
        Assert.Empty(Music);
        health.IsReviving = false;
        Frame();
        Assert.Equal(["music.loss"], Music);
    }

    [Theory]
    [InlineData("desert", "step.sand")]
    [InlineData("rome", "step.stone")]
    [InlineData("scifi", "step.metal")]
    public void Feet_sound_like_the_ground_of_their_map(string raid, string step)
    {
        StartRaid(raid);
        Frame(2);
        _heard.Clear();
        GameManager.Instance!.GetPlayerView(Q.Me)!.CharacterView.OnFootStep();
        Frame();
        Assert.Contains(step, _heard);
    }

    [Fact]
    public void An_advert_mutes_everything_and_gives_the_players_levels_back_even_if_it_began_twice()
    {
        InScene(new AudioManager()).SoundsVolume = .1f;
        AdEvents.AdStartedShow.Raise();
        AdEvents.AdStartedShow.Raise();
        Assert.Equal((-80, -80), Levels());
        AdEvents.AdFailedShow.Raise();
        Assert.Equal((-20, -10.5), Levels());

        static (double, double) Levels() => (Level("SoundsVolume"), Level("MusicVolume"));
        static double Level(string name) => Mixer.TryGetLevel(name, out var decibels) ? Math.Round(decibels, 1) : double.NaN;
    }

    /// <summary>The scene changes while an advert runs: a squad's leader doesn't wait for a member who is watching one.</summary>
    [Fact]
    public void An_advert_ends_also_when_the_place_around_it_changes()
    {
        StartRaid();
        AdsManager.VideoResult? result = null;
        Umbrella.Ads.ShowRewardAd("shop", end => result = end);
        MultiplayerManager.Instance!.OnDisconnectClick();
        Until(() => IsAtHome && result != null, "The advert's end");
        Assert.Equal(AdsManager.VideoResult.Finished, result);
    }

    [Fact]
    public void A_screen_that_makes_room_for_another_closes_silently()
    {
        InScene(new AudioManager());
        MatchmakingScreen usual = new() { DontPlaySound = false }, silent = new() { DontPlaySound = true };
        UIScreen.OnOpen.Raise(usual);
        UIScreen.OnClose.Raise(usual);
        Frame();
        UIScreen.OnOpen.Raise(silent);
        UIScreen.OnClose.Raise(usual);
        UIScreen.OnClose.Raise(silent);
        Assert.Equal(["ui.open", "ui.close"], _heard.Where(id => id.StartsWith("ui.")));
    }

    public override void Dispose()
    {
        Sounds.Asked.Unsubscribe(_heard.Add);
        base.Dispose();
    }
}
