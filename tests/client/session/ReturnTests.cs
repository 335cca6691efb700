using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>The way back into a raid that goes on without the player.</summary>
public sealed class ReturnTests : CableTest
{
    private static readonly WeightedValue<AssetRefGameModifier>[] Modifiers = GameAssets.Find<PlayData>("mode_desert_ftue").GameModifiers;

    [Theory]
    [InlineData("game", 5)]
    [InlineData("line", 5)]
    [InlineData("raid", 5)]    // the game restarts while its connection is whole
    [InlineData("line", 61)]   // after a minute a frame brings the player back, without the raid's start
    public void Who_loses_his_line_or_his_game_gets_back_to_his_character(string lost, int secondsPlayed)
    {
        Modifiers[0].Value = AssetGuid.Of("mod_brute");
        BeginBesideStranger();
        UntilTheRelay(() => Q.FV.Number > secondsPlayed * 60);
        var me = Q.Me;
        var gold = ResourceManager.Instance!.Gold.Amount;
        var things = Things();
        Assert.Contains(ItemConfigs.ConfigOf(EquipmentSlots.ItemOf(Q.FP, me, EquipmentSlotType.Weapon))!.ItemId, things);
        SimulationEvents.Raise(new EventDamaged { DamageInfo = new() { Source = me, Value = 70 } });
        SimulationEvents.Raise(new EventScorePerkReach { TeamId = Q.FV.Ref<PlayerLink>(me).TeamId });
        var (done, perks) = (PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics, Perks());
        Assert.NotEqual("", perks);

        if (lost != "raid") BreakConnection();
        if (lost != "line") InitializationManager.Instance!.ReloadGame();
        Frame(3);
        Cable.IsOut = false;
        UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));

        // The squad's page at home closes the question, which must come again.
        UIManager.Instance!.HideAll();
        Answer("Back to your raid");
        UntilTheRelay(() => HasBegun && !UIManager.Instance!.LoadingScreen.Active);
        Assert.Equal((me, gold), (Q.Me, ResourceManager.Instance!.Gold.Amount));
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
        Assert.Equal((2, 1f), (Q.FV.Count<PlayerLink>(), HUDManager.Instance!.InRaidHUD.Alpha));

        // A restarted game no longer knows what the player did.
        if (lost != "line") return;
        var statistics = PlayerStatisticsManager.Instance!;
        Assert.Equal((1, done), (statistics.LocalPlayersGameStatistics.RaidStarted, statistics.LocalPlayersCurrentRaidStatistics));
        UntilTheRelay(() => Perks() == perks);
        Assert.False(GameManager.Instance!.GetPlayerView(me)!.CharacterView.IsBusy(CharacterView.Busy.Moving));
        var soon = Q.FV.Number + 120;
        UntilTheRelay(() => Q.FV.Number > soon);
        Assert.True(PlayerControlsManager.Instance!.MovementJoystick.Node.Active);
        var bosses = 0;
        foreach (var enemy in Q.FV.Each<Enemy>())
            if (Q.FV.Ref<Enemy>(enemy).Config.Id == AssetGuid.Of("boss_brute_config")) bosses++;
        Assert.Equal(1, bosses);
    }

    [Fact]
    public void Who_reads_of_a_new_level_at_home_is_told_all_the_same_that_there_is_no_way_into_the_raid()
    {
        StartAtHome();
        MeetAt(Cable.Port);
        Cable.IsOut = true;
        Join(players: 1);
        Frame(3);
        UIManager.Instance!.ShowPopup<LevelUpScreen>();
        UntilTheRelay(() => Asks("OK!"));
        Assert.True(IsAtHome);
    }

    /// <summary>The question whether the player wants to go back says if his raid has begun, also in a match, where no player loses anything.</summary>
    [Theory]
    [InlineData("desert", true)]
    [InlineData("arena", true)]
    [InlineData("arena", false)]
    public void Who_is_asked_back_reads_whether_the_raid_has_begun(string raid, bool hasBegun)
    {
        StartAtHome();
        MeetAt(Cable.Port);
        if (hasBegun) BeginBesideStranger(raid);
        else
        {
            SocialManager.Instance!.Choice.SelectRaid(raid);
            Join(players: 2);
            UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        }
        BreakConnection();
        Cable.IsOut = false;
        UntilTheRelay(() => Asks("Back to your raid"));
        Assert.Equal(!hasBegun, Words().Any(static words => words.Contains("The raid begins soon")));
        Press("Back to your raid");
        UntilTheRelay(() => HasBegun && !UIManager.Instance!.LoadingScreen.Active);
    }

    [Fact]
    public void Who_finds_nobody_else_in_his_raid_plays_on_alone()
    {
        BeginBesideStranger();
        var me = Q.Me;
        var things = Things();
        var lost = Q.FV.Number;

        BreakConnection();
        UntilTheRelay(() => Stranger!.Raid!.Game!.Verified.Number > lost + 720);
        Stranger!.Leave();
        Stranger = null;
        Answer("Back to your raid");
        UntilTheRelay(() => HasBegun && Q.FV.Number > lost + 780);
        Assert.Equal((me, things, 1), (Q.Me, Things(), Q.FV.Count<PlayerLink>()));
    }

    /// <summary>A character waits for its player for only a minute.</summary>
    [Fact]
    public void Who_comes_back_when_his_character_has_gone_is_told()
    {
        BeginBesideStranger();
        BreakConnection();
        Pass(5);
        Cable.IsOut = false;
        UntilTheRelay(static () => Asks("Back to your raid"));
        Cable.IsOut = true;
        Pass(75);
        Assert.Contains(Words(), static words => words.Contains("Perhaps you are too late", StringComparison.Ordinal));
        Cable.IsOut = false;
        Press("Back to your raid");
        UntilToldAtHome("Your raid is over");
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// <summary>The other players don't wait long for a missing one. When his way into the raid ends at home, neither "Match Found!" nor "Loading…" may cover
    /// his headquarters for good.</summary>
    [Theory]
    [InlineData("line is dead", "Room Join Failed")]
    [InlineData("server gives a wrong address", "Room Join Failed")]
    [InlineData("game hangs", "You came too late")]
    public void Whose_way_into_the_raid_ends_at_home_reads_why_and_can_set_out_again(string what, string title)
    {
        StartAtHome();
        var (social, screens) = (SocialManager.Instance!, UIManager.Instance!);
        Backend.Enter("Lin").JoinParty(social.Squad.Current!.Id);
        Until(() => social.Squad.Members.Count > 1, "The squad");
        MeetAt(Cable.Port);
        if (what == "server gives a wrong address") Backend.Relay = new("local", new('x', 300), 5055);
        Cable.IsOut = true;
        screens.ShowPopup<MatchIntroScreen>();
        social.Matchmaking.StartCoop();
        Frame(3);
        if (what == "game hangs") Frame(1, 20);
        UntilToldAtHome(title);
        Press("OK!");
        Until(() => screens.IsClear && !social.Matchmaking.IsInMatchOrFakeMatch, "The sight of the headquarters");

        MeetAt(Port);
        social.Matchmaking.StartCoop();
        UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
    }

    /// <summary>The player reads at the raid's start that his teammate isn't there. The server would tell him only half a minute later.</summary>
    [Fact]
    public void Whose_mate_does_not_come_is_told_as_soon_as_the_raid_begins()
    {
        StartAtHome();
        Until(static () => SocialManager.Instance!.Squad.Current != null, "The squad");
        Backend.Enter("Lin").JoinParty(SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad's second member");
        Join(players: 2);
        UntilTheRelay(() => HasBegun);
        UntilTheRelay(() => Words().Contains("Lin isn't here"));
        Assert.InRange(Q.FV.Global.TimeSpentInRaid.ToFloat(), 0, 5);
    }

    /// <summary>The player's connection breaks before the relay knows what he brings.</summary>
    [Fact]
    public void Whose_line_breaks_on_the_way_into_his_raid_has_lost_nothing()
    {
        StartAtHome();
        var things = Things();
        MeetAt(Cable.Port);
        MultiplayerManager.OnConnectedToRoomEvent.Subscribe(this, () => Cable.IsOut = true);
        Join(players: 2);
        UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// <summary>The connection breaks again on the player's way back into his raid. He must not read that the raid is over and all his items are back: his
    /// character still stands there with them.</summary>
    [Fact]
    public void Whose_line_breaks_on_the_way_back_into_his_raid_is_asked_again()
    {
        BeginBesideStranger();
        BreakConnection();
        MultiplayerManager.OnConnectedToRoomEvent.Subscribe(this, () => Cable.IsOut = true);
        Answer("Back to your raid");
        UntilTheRelay(() => Cable.IsOut);
        UntilTheRelay(static () => IsAtHome);
        Frame(5);
        Assert.DoesNotContain("Your raid is over", Words());
        Cable.IsOut = false;
        UntilTheRelay(static () => Asks("Back to your raid"));
    }

    /// <summary>The player goes back as soon as he is asked, while the news of his broken connection is still shown.</summary>
    [Fact]
    public void Who_is_back_in_his_raid_reads_nothing_more_of_his_broken_line()
    {
        BeginBesideStranger();
        BreakConnection();
        Answer("Back to your raid");
        UntilTheRelay(() => HasBegun && !UIManager.Instance!.LoadingScreen.Active);
        var end = Clock.SinceStart + 8;
        UntilTheRelay(() => Clock.SinceStart > end || Words().Contains("Your line to the raid broke"));
        Assert.DoesNotContain("Your line to the raid broke", Words());
    }

    [Theory]
    [InlineData("smg", "What you carried is lost. At home you can get back what you wore at the start.")]
    [InlineData("", "What you carried is lost.")]
    public void Who_gives_his_raid_up_is_promised_only_gear_that_he_had(string gun, string words)
    {
        StartAtHome();
        TakeOff();
        if (gun != "") TakeUp(gun);
        BeginBesideStranger();
        BreakConnection();
        Answer("Give it up");
        UntilToldAtHome("Your raid is over");
        Assert.Contains(Words(), text => text.EndsWith(words, StringComparison.Ordinal));
    }

    /// <summary>The player was in a raid on a friend's map, which is still locked for himself. After a restart he comes back to it.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]   // another player is still awaited
    public void Who_comes_back_to_a_friends_raid_after_a_new_start_counts_it_as_that_one(int players)
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("rome");
        MeetAt(Cable.Port);
        Join(players);
        UntilTheRelay(() => players == 1 ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        BreakConnection();
        InitializationManager.Instance!.ReloadGame();
        Frame(3);
        Cable.IsOut = false;
        UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));

        // A player who is alone in his raid loses nothing.
        Assert.Equal(players == 1, Words().Any(static words => words.Contains("You lose nothing", StringComparison.Ordinal)));
        Assert.NotEqual("rome", GameManager.Instance!.PlayData.RaidId);
        Press("Back to your raid");
        UntilTheRelay(() => HasBegun);
        Assert.Equal("rome", GameManager.Instance.PlayData.RaidId);
    }

    /// <summary>The player's connection breaks before the raid begins, and he goes into another one. His first character still stands there with all that he
    /// had brought, and the other players can begin without him.</summary>
    [Fact]
    public void Who_is_called_away_when_his_line_has_broken_leaves_his_things_where_they_are()
    {
        StartAtHome();
        TakeUp("smg");
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        var brought = new LoadoutInfo(Q.Me, Q.FV).Weapon.Config;
        BreakConnection();
        MeetAt(Port);
        MultiplayerManager.Instance!.ConnectToSessionGame("another room", "", 1, MultiplayerManager.SessionMode.Networked);
        UntilTheRelay(() => Q.IsPlaying && HasBegun);
        var belongings = PlayerDataManager.Instance!.Belongings;
        Assert.DoesNotContain(brought, belongings.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items).Select(static item => item.Config));
        Assert.Contains(belongings.Raids, raid => raid.Kit!.Weapon.Config == brought);
        Assert.Empty(belongings.LostLoadouts.All);
    }

    /// <summary>The perks that the player can choose from.</summary>
    private static string Perks() => string.Join(' ', Scenes.FindAll<PerkScoreStreakPickable>().Select(static crate => crate.Perk.Name).Order());

    public override void Dispose()
    {
        Modifiers[0].Value = AssetGuid.Of("mod_none");
        base.Dispose();
    }
}
