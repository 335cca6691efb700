using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>Raids that end through no player's fault.</summary>
public sealed class CalledOffTests : CableTest
{
    /// <summary>The relay has failed, or a guest never met his leader there.</summary>
    [Theory]
    [InlineData(DisconnectCause.CalledOff, "Its server couldn't carry it any longer.")]
    [InlineData(DisconnectCause.LeaderGone, "Your squad's leader has given it up.")]
    public void A_raid_that_the_relay_calls_off_costs_nobody_anything(DisconnectCause cause, string why)
    {
        BeginBesideStranger();
        var things = Things();
        ((IRoomListener)MultiplayerManager.Instance!).OnDisconnected(cause);
        UntilToldAtHome($"{why} {RaidEndManager.KitIsBack}");
        Assert.Equal(things, Things());
        Assert.Empty(PlayerDataManager.Instance!.Belongings.Raids);
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Fact]
    public void A_raid_that_ends_with_its_server_costs_nobody_anything()
    {
        StartAtHome();
        var belongings = PlayerDataManager.Instance!.Belongings;
        belongings.Stash.Keep([ItemConfigs.Make(GameAssets.Find<ItemConfig>("smg"))]);
        var things = Things();
        BeginAlone();
        UIManager.Instance!.ShowPopup<SettingsScreen>();
        BreakConnection();

        // A new relay starts at the same address.
        EndRelay();
        StartRelay();
        Cable.Relay = Port;
        Cable.IsOut = false;
        UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal(things, Things());
        Assert.Empty(belongings.LostLoadouts.All);
    }

    [Fact]
    public void A_server_that_ends_while_others_are_awaited_costs_nobody_anything()
    {
        StartAtHome();
        var things = Things();
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        EndRelay();
        UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// <summary>The session ends first, and the raid is called off after that. This happens when a session notices that it can't go on.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_raid_that_is_called_off_gives_back_what_was_brought(bool isAlone)
    {
        StartAtHome();
        var things = Things();
        if (isAlone) BeginAlone();
        else BeginBesideStranger();
        SessionRunner.ShutdownAll();
        RaidEndManager.Instance!.CallOff("Nobody knows whose raid is the right one.");
        UntilToldAtHome("Your raid is over");
        Assert.Equal((things, 0), (Things(), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed));
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }
}
