using Draskel.Online;

namespace Draskel.Client.Tests;

/// Raids that end through nobody's doing, or as only other machines have seen it.
public sealed class CalledOffTests : CableTest
{
    /// The players' machines have seen different raids, or a guest never met his leader there.
    [Theory]
    [InlineData(DisconnectCause.CalledOff, "Nobody could say any more what had happened in it.")]
    [InlineData(DisconnectCause.LeaderGone, "Your squad's leader has given it up.")]
    public void A_raid_that_the_relay_calls_off_costs_nobody_anything(DisconnectCause cause, string why)
    {
        BeginBesideStranger();
        var things = Things();
        ((IRoomListener)MultiplayerManager.Instance!).OnDisconnected(cause);
        UntilToldAtHome($"{why} {RaidEndManager.KitIsBack}");
        Assert.Equal(things, Things());
        Assert.False(MultiplayerManager.Instance!.CanReturn);
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// Of two the first one's raid counts, and his may be a changed client.
    [Theory]
    [InlineData("strikes him down", true)]
    [InlineData("takes his weapon", true)]
    [InlineData("takes his weapon", true, "Give it up")]   // when his line has broken, too
    [InlineData("strikes him down", false)]
    [InlineData("strikes down who has brought nothing", true)]  // but for a rating
    [InlineData("sends him home naked and in debt", true)]
    public void What_only_another_machine_has_seen_costs_nobody_what_he_had_brought(string lie, bool hasBegun, string answer = "")
    {
        StartAtHome();
        if (lie == "strikes down who has brought nothing") TakeOff();
        else TakeUp("smg");
        var (things, gold) = (Things(), ResourceManager.Instance!.gold.amount);
        SocialManager.Instance!.Choice.SelectRaid("desert");
        Stranger = new(Port, HonestRoom()) { IsReady = hasBegun };
        UntilTheRelay(() => Stranger.Raid?.Game?.Verified.Number > 0);
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => hasBegun ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        var (others, me) = (Stranger.Raid!.Game!.Verified, Q.Me);
        UntilTheRelay(() =>
        {
            if (!others.Exists(me)) return IsAtHome;
            switch (lie)
            {
                case "sends him home naked and in debt":
                    others.Ref<OutfitSlot>(me).OutfitInventoryItem = default;
                    (others.Ref<PlayerLink>(me).Gold, others.Ref<PlayerCharacter>(me).Extracted) = (-50_000, true);
                    return RaidEndManager.Instance!.IsOver;
                case "takes his weapon":
                    others.Ref<WeaponSlot>(me).WeaponInventoryItem = default;
                    break;
                default:
                    (others.Ref<Health>(me).CurrentValue, others.Ref<Health>(me).IsDead) = (0, true);
                    break;
            }
            return IsAtHome || (Q.IsRunning && Q.FV.TryGet(me, out WeaponSlot hand) && hand.WeaponInventoryItem.IsNull());
        });
        if (answer != "")
        {
            Cable.IsOut = true;
            UntilTheRelay(() => Asks(answer));
            Press(answer);
            Cable.IsOut = false;
        }

        // He who still lives, or has won, goes home by himself.
        if (lie.StartsWith("strikes") || answer != "") UntilToldAtHome($"Your game and the others' had seen different raids. {RaidEndManager.KitIsBack}");
        else MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome);
        Frame(5);
        Assert.Equal((things, gold), (Things(), ResourceManager.Instance.gold.amount));
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
        Assert.All(Faults(), static fault => Assert.Contains("tick", fault, StringComparison.OrdinalIgnoreCase));
    }

    /// They have seen that when he was away.
    [Theory]
    [InlineData("Back to your raid")]
    [InlineData("Give it up")]
    [InlineData("See what is left")]
    public void Whose_line_was_dead_when_his_raid_was_called_off_has_lost_nothing(string answer)
    {
        EndRelay();
        StartRelay(static (user, _, _) => Task.FromResult<Pass?>(new(user, Name: "Ann_", Matched: 2)));
        Cable.Relay = Port;
        BeginBesideStranger();
        var things = Things();
        Stranger!.IsMute = true;
        var soon = Q.FV.Number + 120;
        UntilTheRelay(() => Q.FV.Number > soon);
        Cable.IsOut = true;
        Stranger.Lie();
        UntilTheRelay(() => Asks(answer));
        Cable.IsOut = false;
        Press(answer);
        UntilToldAtHome($"Nobody could say any more what had happened in it. {RaidEndManager.KitIsBack}");
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Theory]
    [InlineData("Back to your raid")]
    [InlineData("Give it up")]
    public void A_raid_that_ends_with_its_server_costs_nobody_anything(string answer)
    {
        StartAtHome();
        var belongings = PlayerDataManager.Instance!.Belongings;
        belongings.Stash.Keep([ItemConfigs.Make(GameAssets.Find<ItemConfig>("smg"))]);
        var things = Things();
        LoseLineInRaid();

        // The next one, at the same address.
        EndRelay();
        StartRelay();
        (Cable.Relay, Cable.IsOut) = (Port, false);
        Press(answer);
        UntilToldAtHome("Your raid is over");
        Assert.Equal(things, Things());
        Assert.Empty(belongings.LostLoadouts.All);
    }

    [Theory]
    [InlineData("Try Again")]
    [InlineData("CANCEL")]
    public void A_server_that_ends_while_others_are_awaited_costs_nobody_anything(string answer)
    {
        StartAtHome();
        var things = Things();
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        EndRelay();
        UntilTheRelay(() => Asks(answer));
        Press(answer);
        Frame(2);
        UntilTheRelay(() => IsAtHome);
        Frame(60);
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// A session that finds out by itself that it can't go on has ended before anybody is told.
    [Fact]
    public void A_raid_that_is_called_off_gives_back_what_was_brought()
    {
        StartAtHome();
        var things = Things();
        BeginAlone();
        SessionRunner.ShutdownAll();
        RaidEndManager.Instance!.CallOff("Nobody knows whose raid is the right one.");
        UntilToldAtHome("Your raid is over");
        Assert.Equal((things, 0), (Things(), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed));
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }
}
