namespace Draskel.Client.Tests;

/// The whole client without a window: from the program's start home, into a raid and back.
public sealed class GameTests : ClientTest
{
    void Until(Func<bool> condition, string what)
    {
        for (var i = 0; i < 4000; i++)
        {
            if (condition()) return;
            Frame();
        }
        Assert.Fail($"{what} never came. {string.Join('\n', Faults())}");
    }

    [Fact]
    public void A_player_goes_into_a_raid_dies_there_and_plays_on_at_home()
    {
        Scenes.Load(GameScenes.Start);
        Until(() => GameManager.Instance?.LocalView.OrNone() != null, "The headquarters");
        Assert.Equal(GameManager.State.Lobby, GameManager.Instance!.currentState);
        var begunWith = PlayerDataManager.Instance!.LoadoutInfo;
        Assert.False(begunWith.weapon.IsNull());

        HUDManager.Instance!.TryDeploy(forcing: true);
        Until(() => Q.IsPlaying, "The raid");
        Assert.Equal(GameManager.State.Game, GameManager.Instance.currentState);
        Until(() => Q.FP.Count<Enemy>() > 0 || Q.FP.Global.TimeSpentInRaid > 3, "Time");

        // With a mate beside him he only goes down at first.
        Until(() =>
        {
            if (Clock.Frame % 60 == 0) MultiplayerManager.Send(new UnaliveCommand { entity = Q.Me });
            return UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen;
        }, "The end");

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => GameManager.Instance.currentState == GameManager.State.Lobby && Q.IsRunning && Q.FP.Exists(Q.Me), "The way home");

        // What was lost comes from the stash, or is the weapon that everybody has.
        Assert.False(new LoadoutInfo(Q.Me, Q.FP).weapon.IsNull());
        SaveManager.Instance!.Save();
    }

    /// With keys and mouse, as a person would. Nobody can hurt him, so that only the way through the raid is tried.
    [Fact]
    public void A_player_fights_loots_calls_the_helicopter_and_brings_everything_home()
    {
        Prefs.Set("helped_extract", 1);
        Engine.ClientRandom.Seed(2);
        Scenes.Load(GameScenes.Start);
        Until(() => GameManager.Instance?.LocalView.OrNone() != null, "The headquarters");
        SocialManager.Instance!.SelectRaid("desert_FTUE");

        var (robot, did) = (new Robot(Input), new HashSet<string>());
        for (var frame = 0; frame < 60 * 600 && robot.Doing != "extracted"; frame++)
        {
            robot.Step();
            did.Add(robot.Doing);
            if (Q.IsPlaying && frame % 600 == 0) MultiplayerManager.Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = true });
            Frame(seconds: 1f / 60);
        }
        TestContext.Current.TestOutputHelper?.WriteLine($"{Q.FP.Global.TimeSpentInRaid} s: {string.Join(", ", did)}");
        Assert.Contains("extracted", did);
        Assert.Contains("fighting", did);

        var (before, carried) = (PlayerDataManager.Instance!.Stash.Items.Count, new LoadoutInfo(Q.Me, Q.FP).backpack);
        Assert.NotEmpty(carried);
        Input.Keys.Clear();
        GameManager.Instance!.ExtractLocalPlayer();
        Until(() => GameManager.Instance.currentState == GameManager.State.Lobby && Q.IsRunning && Q.FP.Exists(Q.Me), "The way home");
        Assert.True(ResourceManager.Instance!.gold.amount > 0 || PlayerDataManager.Instance.Stash.Items.Count > before);
    }
}
