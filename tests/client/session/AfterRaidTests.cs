using static Draskel.Client.SocialManager;

namespace Draskel.Client.Tests;

/// <summary>The player comes out of a raid, and a friend who leads the squad waits at home.</summary>
public sealed class AfterRaidTests : RelayedTest
{
    private static PlayerDataManager Player => PlayerDataManager.Instance!;

    /// <summary>After a won raid, a player with a full stash sorts it first, and isn't "In Match" any more while he does. After a defeat or a match, the last
    /// page's button leads straight home.</summary>
    [Theory]
    [InlineData("wins", "desert", true)]
    [InlineData("wins", "desert", false)]    // without a relay
    [InlineData("falls", "desert", true)]
    [InlineData("wins", "arena", true)]
    public void A_squad_sees_who_is_out_of_the_raid_and_waits_until_the_stash_is_sorted(string end, string raid, bool hasRelay)
    {
        StartAtHome();
        var (me, lin) = (SocialManager.Instance!, MeetLeader(raid));
        for (var pistol = New("pistol"); Player.Stash.CanAddItem(pistol); pistol = New("pistol")) Player.Stash.Keep([pistol]);
        if (hasRelay) BeginBesideStranger(raid, lin.Id);
        else MultiplayerManager.Instance!.ConnectToSessionGame("alone", 1);
        UntilTheRelay(static () => HasBegun && Q.FV.Global.TimeSpentInRaid > 1);
        if (raid == "desert") End(hasWon: end == "wins");
        else WinMatch();
        UntilTheRelay(static () => RaidEndManager.Instance!.IsOver);
        EndScreen page = end == "wins" ? UIManager.Instance!.GetScreen<ExploreSuccessPopup>()! : UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() =>
        {
            // A new level has the screen to itself.
            if (UIManager.Instance.GetScreen<LevelUpScreen>() is { CanContinue: true } level) level.ContinueXP();
            return page.FinalButton.ActiveInTree;
        });
        Ready(lin);
        Assert.Equal((PlayerStatusCode.InRaid, hasRelay), (Seen().Status, MultiplayerManager.Instance!.IsOnline()));

        var stash = UIManager.Instance!.GetScreen(ScreenType.StashScreen)!;
        page.FinalButton.InChildren<JuicyButton>()!.Clicked.Raise();
        UntilTheRelay(() => stash.IsOpen || IsAtHome);
        Assert.Equal(end == "wins" && raid == "desert", stash.IsOpen);
        Frame(8);
        Assert.Equal((PlayerStatusCode.Online, false, false), (Seen().Status, Seen().IsReady, MultiplayerManager.Instance.IsOnline()));
        Ready(lin);
        Frame(60);
        Assert.Empty(Started());

        if (stash.IsOpen)
        {
            Assert.False(IsAtHome);
            Scenes.FindAll<StashViewNoSpace>().Single().SellItems();
            stash.Hide();
        }
        UntilTheRelay(static () => IsAtHome);
        Frame(8);
        Assert.Empty(Started());
        Player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        Frame(8);
        me.Matchmaking.SetReadyStatus(true);
        Until(() => Started().Count > 0, "The next raid");

        SquadMember Seen() => lin.Squad.GetSquadMember(me.Account.Id)!;
        List<string> Started() => ((SocialTest.Game)lin.Game).Started;
    }

    private void Ready(SocialPlayer leader)
    {
        MainThread.Post(() => leader.Matchmaking.SetReadyStatus(true));
        Frame(8);
    }

    private SocialPlayer MeetLeader(string raid)
    {
        var client = Backend.Connect();
        client.Login("Lin_");
        client.ChangeNames("LIN_", "Lin_");
        var lin = new SocialPlayer(client, new SocialTest.Game(), new());
        MainThread.Post(() => MainThread.Forget(lin.Enter(), "Entering"));
        Until(() => lin.Squad.Current != null, "Her squad");
        MainThread.Post(() => MainThread.Forget(SocialManager.Instance!.Squad.JoinSquad(lin.Squad.Current!.Id), "Joining"));
        Until(() => lin.Squad.Members.Count > 1 && SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        lin.Choice.SelectRaid(raid);
        Frame(8);
        return lin;
    }

    /// <summary>Ends the raid for the player, who carries an item that has no room in the stash.</summary>
    private void End(bool hasWon)
    {
        var (find, me) = (New("arc_gun"), Q.Me);
        Assert.True(Truth.Ref<Inventory>(me).AddWhole(Truth, ref find));
        if (hasWon) Truth.Ref<PlayerCharacter>(me).Extracted = true;
        else Truth.Ref<Health>(me) = Truth.Ref<Health>(me) with { CurrentValue = 0, IsDead = true };
    }

    private void WinMatch()
    {
        var scores = Truth.Heap.List(Truth.Global.ListDeathmatchScores);
        scores.Clear();
        scores.Add(new() { TeamId = Truth.Ref<PlayerLink>(Q.Me).TeamId, Score = 5 });
        Truth.Global.Playing = false;
    }

    private static InventoryItem New(string id) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id)) with { InstanceId = ItemIdGenerator.Next() };
}
