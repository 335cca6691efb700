using System.Numerics;

namespace Draskel.Client.Tests;

public class MissionTrackerTests : PlayedTest
{
    private static string[] Followed => [.. Scenes.FindAll<MissionDisplayer>().Select(row => row.MissionLink!.GetDescription())];

    /// <summary>The story's missions come first. Those of the board are shown only after the end of the story.</summary>
    [Fact]
    public void Home_shows_two_missions_and_the_next_when_one_is_done()
    {
        StartAtHome();
        var board = MissionManager.Instance!.ListCurrentMission[0].CurrentMission;
        string[] names = [.. board.Take(3).Select(static mission => mission.GetDescription())];
        Assert.Equal(names[..2], Followed);
        MissionManager.Instance.CompleteMission(board[0]);
        Frame(64);
        Assert.Equal(names[1..], Followed);
        GameManager.Instance!.SetStoryIndex(3);
        Assert.Empty(Followed);
    }

    [Fact]
    public void Gold_counts_when_its_first_coin_arrives()
    {
        StartAtHome();
        var (money, gold) = (Scenes.Find<DynamicCurrencyDisplayer>()!, ResourceManager.Instance!.Gold);
        var before = gold.Amount;
        money.FlyCoinsFrom(default);
        gold.Add(200);
        Frame(30);
        var onTheWay = money.ShownGold;
        Frame(100);
        Assert.Equal((before, before + 200), (onTheWay, money.ShownGold));
    }

    [Fact]
    public void Missions_stand_where_they_stood_also_after_a_raid()
    {
        StartAtHome();
        Frame(64);
        var before = Places;
        StartRaid();
        Frame(30);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Frame(30);
        Assert.Equal(2, before.Length);
        Assert.Equal(before, Places);
    }

    /// <summary>A mission that begins with the game speaks only when the player can read it. Behind the splash screen its line would vanish with the first
    /// screen that closes there.</summary>
    [Fact]
    public void What_a_mission_says_that_begins_with_the_game_waits_for_the_player()
    {
        const string line = "Ten crates, and we talk.";
        MissionManager.OnAddCurrentMission.Subscribe(this, Speak);
        Scenes.Load(GameScenes.Start);
        Until(static () => IsAtHome && !InitializationManager.Instance!.SplashCanvas.Active, "The sight of the yard");
        Assert.DoesNotContain(Scenes.FindAll<DialogueBox>(), static box => box.DialogueMessage.Value == line);
        Frame(64 * 5);

        // The following tests must not hear this line.
        MissionManager.OnAddCurrentMission.Unsubscribe(Speak);
        Assert.Contains(Scenes.FindAll<DialogueBox>(), static box => box.DialogueMessage.Value == line);

        static void Speak(Mission mission) => MissionManager.OnDialogue.Raise(new() { Text = line });
    }

    [Theory]
    [InlineData(18, 315)]    // where "18 / 25" begins
    [InlineData(25, 285)]    // and the coin beside "+200"
    public void A_long_title_ends_before_what_stands_beside_it(int progress, float end)
    {
        var row = new MissionDisplayer();
        Scenes.Add(row.Dress(At.Size(MissionDisplayer.Width, MissionDisplayer.Height)));
        row.Show("Find the pilot's lost photograph", progress, goal: 25, reward: 200);
        Frame();
        var title = row.Node.InChildren<Text>()!;
        var (room, words) = (((UiRect)title.Node).Size, title.NaturalSize);
        Assert.InRange(words.Y, 1, room.Y);
        Assert.InRange(76 + words.X, 1, end);
    }

    /// <summary>Where the missions' titles stand. Each is in its row, beside the icon.</summary>
    private static Vector3[] Places => [.. Scenes.FindAll<MissionDisplayer>().Select(static row => ((UiRect)row.Node.InChildren<Text>()!.Node).Corners()[1])];
}
