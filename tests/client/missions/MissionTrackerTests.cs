namespace Draskel.Client.Tests;

public class MissionTrackerTests : PlayedTest
{
    static string[] Followed => [.. Scenes.FindAll<MissionDisplayer>().Select(row => row.MissionLink!.GetDescription())];

    /// What belongs to the story comes first, and the board's missions only when it is told.
    [Fact]
    public void Home_shows_two_missions_and_the_next_when_one_is_done()
    {
        StartAtHome();
        var missions = MissionManager.Instance!.Missions;
        Assert.Equal(["Defeat 25 enemies", "Open 10 crates"], Followed);
        for (var i = 0; i < 25; i++) missions.Tell(new EnemyKilled(default));
        Frame(64);
        Assert.Equal(["Open 10 crates", "Extract 3 times"], Followed);
        GameManager.Instance!.SetStoryIndex(3);
        Assert.Empty(Followed);
    }

    [Fact]
    public void Gold_counts_when_its_first_coin_arrives()
    {
        StartAtHome();
        var (money, gold) = (Scenes.Find<DynamicCurrencyDisplayer>()!, ResourceManager.Instance!.gold);
        var before = gold.amount;
        money.Bring(default);
        gold.Add(200);
        Frame(30);
        var onTheWay = money.ShownGold;
        Frame(100);
        Assert.Equal((before, before + 200), (onTheWay, money.ShownGold));
    }

    [Fact]
    public void Missions_stand_below_each_other_also_after_a_raid()
    {
        StartAtHome();
        var before = Places;
        StartRaid();
        Frame(30);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Frame(30);
        Assert.Equal(2, before.Length);
        Assert.Equal(before, Places);
    }

    static float[] Places => [.. Scenes.FindAll<MissionDisplayer>().Select(static row => MathF.Round(row.Node.Position.Y, 1))];
}
