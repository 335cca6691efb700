namespace Draskel.Client.Tests;

/// <summary>The whole client without a window: from the program's start home, into a raid and back.</summary>
public sealed class GameTests : PlayedTest
{
    [Fact]
    public void A_player_goes_into_a_raid_dies_there_and_plays_on_at_home()
    {
        StartAtHome();
        Assert.False(PlayerDataManager.Instance!.LoadoutInfo.Weapon.IsNull());

        HUDManager.Instance!.TryDeploy(forcing: true);
        Until(() => Q.IsPlaying, "The raid");
        Assert.Equal(GameManager.State.Game, GameManager.Instance!.CurrentState);
        Until(() => Q.FP.Count<Enemy>() > 0 || Q.FP.Global.TimeSpentInRaid > 3, "Time");

        // Kills the player. The command is repeated once a second: while a teammate is in the raid, the player is only downed at first.
        Until(() =>
        {
            if (Clock.Frame % 60 == 0) MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
            return UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen;
        }, "The end");

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");

        // The player has lost his weapon and owns no other. The next raid gives him the basic one.
        Assert.True(new LoadoutInfo(Q.Me, Q.FP).Weapon.IsNull());
        PlayerDataManager.Instance!.Stash.GetInventory(ItemType.Weapon)!.InventoryItems.Clear();
        StartRaid();
        Assert.Equal(GameAssets.Rules.Items.BasicWeaponConfig.Id, new LoadoutInfo(Q.Me, Q.FP).Weapon.Config.Id);
    }

    [Fact]
    public void What_stands_on_the_map_of_the_very_first_raid_can_be_seen()
    {
        StartRaid("Intro");
        Frame(2);
        Assert.Equal(Q.FV.Count<Enemy>(), Scenes.FindAll<EnemyView>().Length);
        Assert.NotEqual(0, Q.FV.Count<Enemy>());
    }

    /// <summary>A robot plays with keys and mouse, as a person would. No enemy aims at its character, so that only the way through the raid is
    /// tested.</summary>
    [Fact]
    public void A_player_fights_loots_calls_the_helicopter_and_brings_everything_home()
    {
        Robot.SkipLessons();
        StartAtHome();

        // The robot may try three raids. A fault in the game stops it in all of them, but bad luck doesn't.
        var (robot, stories) = (new Robot(Input), new List<string>());
        while (stories.Count < 3 && robot.Doing != "extracted")
        {
            if (!IsAtHome) MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
            stories.Add(Raid(robot));
        }
        Assert.True(robot.Doing == "extracted", string.Join('\n', stories));
        Assert.Contains("fighting", stories[^1], StringComparison.Ordinal);

        var player = PlayerDataManager.Instance!;
        Assert.NotEmpty(RaidEndManager.Instance!.Last!.CarriedOut);
        Assert.True(ResourceManager.Instance!.Gold.Amount > 0 || RaidEndManager.Instance!.Last!.CarriedOut.Any(player.Stash.Items.Contains));
        Input.Keys.Clear();
        GameManager.Instance!.ExtractLocalPlayer();
        Until(() => IsAtHome, "The way home");
    }

    /// <summary>Plays one raid, for at most five minutes. Returns a text that says what the robot has done, and for how many seconds each.</summary>
    private string Raid(Robot robot)
    {
        Until(() => IsAtHome, "The headquarters");
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        var frames = new Dictionary<string, int>();
        for (var frame = 0; frame < 60 * 300 && robot.Doing != "extracted"; frame++)
        {
            robot.Step();
            frames[robot.Doing] = frames.GetValueOrDefault(robot.Doing) + 1;
            if (Q.IsPlaying && frame % 60 == 0) MultiplayerManager.Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = true });
            Frame(seconds: 1f / 60);
        }
        return string.Join(", ", frames.Select(each => $"{each.Key} {each.Value / 60} s"));
    }
}
