using System.Text.Json.Nodes;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// A player has left his kit in a raid, and no line to ask what has become of it.
public sealed class LeftRaidTests : CableTest
{
    static readonly AssetGuid smg = GameAssets.Find<ItemConfig>("smg").Id;

    static LostLoadouts Lost => PlayerDataManager.Instance!.Belongings.LostLoadouts;

    /// Whether somebody else could take it is never guessed: he would have it twice, or never again. `moment`: when the relay answers.
    [Theory]
    [InlineData("waits", false, "at home", true)]
    [InlineData("waits", true, "at home", false)]
    [InlineData("waits", false, "in the next raid", true)]
    [InlineData("waits", true, "in the next raid", false)]
    [InlineData("waits", true, "the next day", false)]
    [InlineData("plays", false, "in the next raid", true)]
    [InlineData("plays", true, "in the next raid", false)]
    [InlineData("plays", true, "the next day", false)]
    [InlineData("plays", true, "after the next raid and a new start", false)]
    [InlineData("plays", false, "after the next raid and a new start", true)]
    [InlineData("plays", false, "never", true)]                                  // what he saw last counts then
    [InlineData("plays", true, "another server does", true)]                     // that raid ended with the last one
    public void What_he_has_left_in_a_raid_is_his_again_only_if_nobody_could_take_it(string left, bool hasCompany, string moment, bool isBack)
    {
        if (left == "waits") LeaveWaitingRoom(hasCompany);
        else GiveUpRaid(hasCompany);
        UntilTheRelay(() => IsAtHome);
        Assert.Equal((0, true), (Owned(), Assert.Single(Lost.WithUndecided).IsUndecided));

        var (isInRaid, deserted) = (moment.Contains("next raid", StringComparison.Ordinal), 0);
        MissionManager.Instance!.Missions.OnDeed += deed => deserted += deed is Deserted ? 1 : 0;
        if (isInRaid) MultiplayerManager.Instance!.ConnectToSessionGame("alone", 1);
        if (isInRaid) UntilTheRelay(() => HasBegun);
        if (moment == "another server does")
        {
            EndRelay();
            StartRelay();
            Cable.Relay = Port;
        }

        if (moment == "the next day") PassSinceHeard(TimeSpan.FromDays(1));
        if (moment == "never") PassSinceHeard(ReconnectInformation.Memory);
        if (moment is "the next day" or "after the next raid and a new start") Kill(new());
        Cable.IsOut = moment == "never";
        if (moment == "in the next raid")
        {
            // He is told when he has time to read it.
            UntilTheRelay(static () => OpenRaid.Unanswered.Length == 0);
            Frame(5);
            Assert.Equal((0, 0), (Owned(), Lost.All.Count()));
            MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        }

        if (moment == "after the next raid and a new start")
        {
            // That of the next one comes first.
            UntilTheRelay(() => IsAtHome && Words().Any(static words => words.StartsWith(RaidEndManager.EndedWithGame, StringComparison.Ordinal)));
            Press("OK!");
        }

        for (var starts = 0; starts < 2; starts++)
        {
            if (starts == 0) UntilToldAtHome(isInRaid ? "An earlier raid is over" : "Your raid is over");
            else Kill(new());
            UntilTheRelay(() => IsAtHome && RaidEndManager.Instance is { IsAwaited: false } && OpenRaid.Aside.Count == 0);
            Frame(5);
            Assert.Equal((isBack ? 1 : 0, isBack ? 0 : 1), (Owned(), Lost.All.Count()));
            Assert.DoesNotContain(Lost.WithUndecided, static loadout => loadout.IsUndecided);
        }

        // Only the next one: he may have flown out of others before he heard of the first.
        if (moment == "in the next raid") Assert.Equal(1, deserted);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_paid_for_a_raid_comes_back_with_his_kit(bool hasCompany)
    {
        StartAtHome();
        ResourceManager.Instance!.gold.Add(1000);
        var before = ResourceManager.Instance.gold.amount;
        GiveUpRaid(hasCompany, "rome");
        UntilTheRelay(() => IsAtHome);
        var price = before - ResourceManager.Instance.gold.amount;
        Assert.True(price > 0);
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MultiplayerManager.Instance!.ConnectToSessionGame("alone", 1);
        UntilTheRelay(() => HasBegun);

        // The next start has to know it, too.
        Kill(new());
        Cable.IsOut = false;
        UntilTheRelay(() => IsAtHome && Asks("OK!"));
        Press("OK!");
        UntilToldAtHome("An earlier raid is over");
        Frame(5);
        Assert.Equal(hasCompany ? price : 0, before - ResourceManager.Instance!.gold.amount);
    }

    /// The question about his last raid is under way just then, and the relay believes in one line of his on its way.
    [Theory]
    [InlineData("sets out", 2)]
    [InlineData("sets out", 4)]
    [InlineData("sets out", 150)]
    [InlineData("comes back", 0)]
    public void Who_has_given_up_a_raid_gets_into_the_next_one_as_soon_as_his_line_is_there(string moment, int framesAtHome)
    {
        GiveUpRaid(hasCompany: false);
        UntilTheRelay(() => IsAtHome);
        UntilTheRelay(() => framesAtHome-- <= 0);
        Cable.IsOut = false;
        MultiplayerManager.Instance!.ConnectToSessionGame("next", "", 1, MultiplayerManager.SessionMode.Networked);
        UntilTheRelay(() => HasBegun || Asks("OK!"));
        if (moment == "comes back")
        {
            Cable.IsOut = true;
            UntilTheRelay(() => Asks("Back to your raid"));
            Assert.NotEmpty(OpenRaid.Unanswered);
            Cable.IsOut = false;
            Press("Back to your raid");
            UntilTheRelay(() => HasBegun && MultiplayerManager.Instance.IsOnline() || Asks("OK!"));
        }

        // Nor does the answer end his raid.
        UntilTheRelay(static () => OpenRaid.Unanswered.Length == 0);
        var frames = 0;
        UntilTheRelay(() => frames++ > 64);
        Assert.True(HasBegun && MultiplayerManager.Instance.IsOnline());
    }

    /// Only his things wait for the relay: otherwise an old raid would break a row of later ones.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_left_behind_counts_once_and_before_the_next_raid(bool isKilled)
    {
        GiveUpWithoutLine();
        List<Deed> told = [];
        MissionManager.Instance!.Missions!.OnDeed += told.Add;
        var before = new Disk();
        MultiplayerManager.Instance!.ConnectToSessionGame("alone", 1);
        Assert.Equal(1, Played());
        if (isKilled) Kill(before with { Save = new Disk().Save });
        else
        {
            UntilTheRelay(() => HasBegun);
            Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
            UntilTheRelay(static () => RaidEndManager.Instance!.IsOver);
            MultiplayerManager.Instance.DisconnectAndReturnToLobby();
        }

        Cable.IsOut = false;
        UntilTheRelay(static () => IsAtHome && Words().Any(static words => words.EndsWith("raid is over", StringComparison.Ordinal)));
        Assert.Equal(isKilled ? 1 : 2, Played());
        Assert.Equal(isKilled ? [new Deserted()] : [new Deserted(), new Extracted()], told.Where(static deed => deed is Deserted or Extracted));

        static int Played() => PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed;
    }

    /// He had seen others there, and asks a server that has begun anew since. They may have played on, and taken his things along.
    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void A_server_that_has_begun_anew_gives_back_only_what_was_there_when_the_last_one_ended(int days, bool isBack)
    {
        GiveUpWithoutLine();
        PassSinceHeard(TimeSpan.FromDays(days));
        EndRelay();
        StartRelay();
        (Cable.Relay, Cable.IsOut) = (Port, false);
        UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal((isBack ? 1 : 0, isBack ? 0 : 1), (Owned(), Lost.All.Count()));
    }

    /// On his way from one raid into the next, and when he hears what the last one has left him.
    [Theory]
    [InlineData("sets out", false)]
    [InlineData("sets out", true)]
    [InlineData("hears it", false)]
    [InlineData("hears it", true)]
    [InlineData("has yet to update his game", false)]
    public void Whose_program_is_killed_between_two_steps_has_his_kit_once_or_never(string moment, bool hasCompany)
    {
        GiveUpRaid(hasCompany);
        UntilTheRelay(() => IsAtHome);
        var before = new Disk();
        if (moment != "has yet to update his game") MultiplayerManager.Instance!.ConnectToSessionGame("alone", 1);
        if (moment == "sets out") Kill(before with { Save = new Disk().Save });
        else if (moment == "has yet to update his game") Kill(before with { OpenRaid = AsOlderGames(before.OpenRaid) });
        else
        {
            var after = new Disk();
            Cable.IsOut = false;
            UntilTheRelay(static () => OpenRaid.Unanswered.Length == 0);
            OpenRaid.TakeUp(OpenRaid.Aside[0]);
            Kill(new Disk() with { Save = after.Save });
        }

        Cable.IsOut = false;
        UntilTheRelay(static () => IsAtHome && Words().Any(static words => words.EndsWith("raid is over", StringComparison.Ordinal)));
        Frame(5);
        Assert.Equal((hasCompany ? 0 : 1, hasCompany ? 1 : 0), (Owned(), Lost.All.Count()));
    }

    static string AsOlderGames(string open)
    {
        var raid = JsonNode.Parse(open)!.AsObject();
        foreach (var unknown in (string[])["Raid", "WhyOver", "Heard"]) Assert.True(raid.Remove(unknown));
        return raid.ToJsonString();
    }

    static int Owned() =>
        PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items).Count(static item => item.Config.Id == smg);

    /// His game doesn't know yet that its line is dead.
    void LeaveWaitingRoom(bool hasCompany)
    {
        WaitBesideStranger();
        var me = Q.Me;
        Cable.IsOut = true;
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Stranger!.IsReady = hasCompany;
        if (hasCompany) PlayOnWithout(me);
        else
        {
            Stranger.Leave();
            Stranger = null;
        }
    }

    /// Nobody else was there when he saw it last.
    void GiveUpRaid(bool hasCompany, string raid = "desert_FTUE")
    {
        if (!IsAtHome) StartAtHome();
        TakeUp("smg");
        SocialManager.Instance!.Choice.SelectRaid(raid);
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => HasBegun);
        var me = Q.Me;
        Cable.IsOut = true;
        if (hasCompany)
        {
            Stranger = new(Port) { IsReady = true };
            PlayOnWithout(me);
        }

        UntilTheRelay(() => Asks("Give it up"));
        Press("Give it up");
    }

    /// Long enough to take something.
    void PlayOnWithout(EntityHandle me)
    {
        UntilTheRelay(() => Stranger!.Raid?.Game is { Verified: var frame } && frame.Global.Playing && frame.Exists(me));
        var begun = Stranger!.Raid!.Game!.Verified.Number;
        UntilTheRelay(() => Stranger.Raid.Game.Verified.Number > begun + 120);
    }

    /// With his gun, in a raid that a stranger is in, too.
    void GiveUpWithoutLine()
    {
        StartAtHome();
        TakeUp("smg");
        BeginBesideStranger();
        Cable.IsOut = true;
        UntilTheRelay(() => Asks("Give it up"));
        Press("Give it up");
        UntilTheRelay(() => IsAtHome);
    }
}
