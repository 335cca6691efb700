using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Reflection;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// The way back into a raid that goes on without the player.
public sealed class ReturnTests : RelayedTest
{
    static readonly PlayData desert = GameAssets.Find<PlayData>("mode_desert_ftue");
    static readonly WeightedValue<AssetRefGameModifier>[] modifiers = desert.gameModifiers;
    static readonly PropertyInfo TimerRaid = typeof(PlayData).GetProperty(nameof(PlayData.TimerRaid))!;

    readonly object? usualTimer = TimerRaid.GetValue(desert);
    readonly Cable cable;

    public ReturnTests() => cable = new(Port);

    [Theory]
    [InlineData("game", 5)]
    [InlineData("line", 5)]
    [InlineData("server", 5)]  // The game offers to begin anew, and nothing else.
    [InlineData("game after the clock was set", 5)]
    [InlineData("line", 61)]   // Others' frames bring him back: he doesn't see the start again.
    public void Who_loses_his_line_or_his_game_gets_back_to_his_character(string lost, int secondsPlayed)
    {
        modifiers[0].Value = AssetGuid.Of("mod_brute");
        BeginBesideStranger();
        UntilTheRelay(() => Q.FV.Number > secondsPlayed * 60);
        var (me, gold, things) = (Q.Me, ResourceManager.Instance!.gold.amount, Things());
        Assert.Contains(ItemConfigs.ConfigOf(EquipmentSlots.ItemOf(Q.FP, me, EquipmentSlotType.Weapon))!.ID, things);
        SimulationEvents.Raise(new EventDamaged { damageInfo = new() { Source = me, Value = 70 } });
        SimulationEvents.Raise(new EventScorePerkReach { teamID = Q.FV.Ref<PlayerLink>(me).TeamID });
        var (done, perks) = (PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics, Perks());
        Assert.NotEqual("", perks);

        // He has to step the same raid afterwards, whatever the room's first member has said of it.
        Assert.Equal(Crew.Of(Q.FV.RuntimeConfig), OpenRaid.Current!.Crew);

        if (lost == "server")
        {
            ((FakeClient)SocialManager.Instance!.Client).Lose();
            UntilTheRelay(() => Asks("Try Again"));
            Press("Try Again");
            UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));
        }
        else
        {
            cable.IsOut = true;
            UntilTheRelay(() => Asks("Back to your raid"));
        }
        if (lost.StartsWith("game", StringComparison.Ordinal))
        {
            InitializationManager.Instance!.ReloadGame();
            UntilTheRelay(() => !Asks("Back to your raid"));
            if (lost != "game") SetClockForward();
            UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));

            // Another question takes its place, such as a friend's.
            DialogScreen.Show(DialogScreen.DialogType.Info, "", "", static () => { }, null, "No");
            Press("No");
            UntilTheRelay(() => Asks("Back to your raid"));
        }

        cable.IsOut = false;
        Press("Back to your raid");
        UntilTheRelay(() => HasBegun && !UIManager.Instance!.LoadingScreen.Active);
        Assert.Equal((me, gold), (Q.Me, ResourceManager.Instance!.gold.amount));
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
        Assert.Equal((2, 1f), (Q.FV.Count<PlayerLink>(), HUDManager.Instance!.InRaidHUD.Alpha));

        // A game that was started anew has forgotten what he did.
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

    /// Nobody shall believe for a moment that he has more time, or any at all.
    [Theory]
    [InlineData(30, "Your character waits for 4")]
    [InlineData(80, "Your character has gone")]
    public void Whose_machine_stood_still_reads_only_what_is_true_after_that(float seconds, string words)
    {
        BeginBesideStranger();
        UntilTheRelay(() => Q.FV.Number > 8 * 60);
        List<string> read = [];
        StandStill(seconds, Read);
        for (var i = 0; i < 5; i++)
        {
            Frame();
            Read();
        }
        Assert.NotEmpty(read);
        Assert.All(read, line => Assert.StartsWith(words, line));

        void Read() => read.AddRange(Scenes.FindAll<Engine.Text>().SelectMany(static text => text.Value.Split('\n')).Where(static line => line.StartsWith("Your character ")));
    }

    [Fact]
    public void Who_reads_of_a_new_level_at_home_is_told_all_the_same_that_there_is_no_way_into_the_raid()
    {
        StartAtHome();
        MeetAt(cable.Port);
        cable.IsOut = true;
        Join(players: 1);
        Frame(3);
        UIManager.Instance!.ShowPopup<LevelUPScreen>();
        UntilTheRelay(() => Asks("OK!"));
        Assert.True(IsAtHome);
    }

    [Fact]
    public void Who_finds_nobody_else_in_his_raid_plays_on_alone()
    {
        BeginBesideStranger();
        var (me, things, lost) = (Q.Me, Things(), Q.FV.Number);

        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        UntilTheRelay(() => Stranger!.Raid!.Game!.Verified.Number > lost + 720);
        Stranger!.Leave();
        Stranger = null;
        cable.IsOut = false;
        Press("Back to your raid");
        UntilTheRelay(() => HasBegun && Q.FV.Number > lost + 780);
        Assert.Equal((me, things, 1), (Q.Me, Things(), Q.FV.Count<PlayerLink>()));
    }

    /// His character stands there, for everybody to hit.
    [Theory]
    [InlineData("line", 2, 70)]
    [InlineData("game", 1, 0)]   // which has forgotten what he had found
    public void Whose_character_was_killed_meanwhile_is_told_what_he_has_lost_and_to_whom(string lost, int items, int gold)
    {
        StartAtHome();
        MultiplayerManager.Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>("smg")) });
        Frame(5);
        EndSoon(BeginBesideStranger);
        var me = Q.Me;
        var rival = Q.Players.Single(player => GameManager.Instance!.GetName(player) == "Wim_");
        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        Q.FV.Heap.List(Q.FV.Ref<Inventory>(me).InventoryItems).Add(ItemConfigs.Make(GameAssets.Find<ItemConfig>("ring")));
        Q.FV.Ref<PlayerLink>(me).Gold = 70;
        if (lost == "game")
        {
            InitializationManager.Instance!.ReloadGame();
            UntilTheRelay(() => !Asks("Back to your raid"));
            UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));
        }
        UntilTheRelay(() => Stranger!.Raid!.Game!.Verified.IsDead(me));
        cable.IsOut = false;
        Press("Back to your raid");
        var page = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() =>
        {
            // Time has killed him, and has no name.
            if (RaidEndManager.Instance is { IsOver: true }) Q.FV.Ref<PlayerCharacter>(me).LastDamageSource = rival;
            return page.IsOpen;
        });
        Assert.Equal((items, gold, "Beaten by Wim_"), (page._screenLoot.ItemCount, page._screenLoot.Gold, page._killerText.Value));
        Assert.Equal((0, 0), (HUDManager.Instance!.InRaidHUD.Alpha, HUDManager.Instance.InLobbyHUD.Alpha));
        Assert.Equal((1, false), (PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics.Deaths, MultiplayerManager.Instance!.CanReturn));
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Theory]
    [InlineData(false, "others were")]
    [InlineData(true, "your squad was")]
    public void Whose_raid_is_given_up_has_left_it_for_the_others_too(bool isSquadAlone, string company)
    {
        StartAtHome();
        GameManager.Instance!.PlayDataInfo.soloPlay = isSquadAlone;
        BeginBesideStranger();
        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        Assert.True(Asks("Give it up"));
        InitializationManager.Instance!.ReloadGame();
        UntilTheRelay(() => !Asks("Back to your raid"));
        UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));
        var since = Stranger!.Raid!.Game!.Verified.Number;
        Assert.Equal(2, Stranger.Raid.Game.Verified.Count<PlayerLink>());

        // Players press Escape to get rid of a dialog.
        cable.IsOut = false;
        Input.Keys.Add(Key.Escape);
        Frame();
        Input.Keys.Clear();
        Frame(30);
        Assert.True(Asks("Give it up"));

        Press("Give it up");
        UntilTheRelay(() => Stranger.Raid.Game.Verified.Count<PlayerLink>() == 1);
        Assert.InRange(Stranger.Raid.Game.Verified.Number - since, 0, 20 * 60);
        UntilToldAtHome($"You have given it up, and {company} in it. What your character carried is lost.");
        Assert.False(MultiplayerManager.Instance!.CanReturn);
    }

    /// As after a minute: nobody's character waits any longer.
    [Fact]
    public void Who_comes_back_when_his_character_has_gone_is_brought_home_and_told()
    {
        BeginBesideStranger();

        var place = OpenRaid.Current;
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome && !UIManager.Instance!.IsCovered && Stranger!.Raid!.Game!.Verified.Count<PlayerLink>() == 1);
        OpenRaid.Current = place;
        MultiplayerManager.Instance.TryReconnect();
        UntilTheRelay(() => Q.IsPlaying && !Q.FV.RuntimeConfig.IsLobby);
        UntilTheRelay(() =>
        {
            Assert.True(UIManager.Instance!.IsLoading || GameManager.Instance!.currentState == GameManager.State.Lobby, "He sees a raid in which he isn't.");
            return IsAtHome;
        });
        UntilToldAtHome("You came too late");
        Assert.False(MultiplayerManager.Instance.CanReturn);
    }

    /// Others wait for whoever is missing, but not for long. "Match Found!" or "Loading…" stood over his headquarters for good.
    [Theory]
    [InlineData("line is dead", "Room Join Failed")]
    [InlineData("server gives a wrong address", "Room Join Failed")]
    [InlineData("game hangs", "You came too late")]
    public void Whose_way_into_the_raid_ends_at_home_reads_why_and_can_set_out_again(string what, string title)
    {
        StartAtHome();
        var (social, screens) = (SocialManager.Instance!, UIManager.Instance!);
        Backend.Enter("Lin").JoinParty(social.CurrentSquad!.Id);
        Until(() => social.SquadMembers.Count > 1, "The squad");
        MeetAt(cable.Port);
        if (what == "server gives a wrong address") Backend.Relay = new("local", new('x', 300), 5055);
        cable.IsOut = true;
        screens.ShowPopup<MatchIntroScreen>();
        social.StartCoop();
        Frame(3);
        if (what == "game hangs") Frame(1, 20);
        UntilToldAtHome(title);
        Press("OK!");
        Until(() => screens.IsClear && !social.IsInMatchOrFakeMatch, "The sight of the headquarters");

        MeetAt(Port);
        social.StartCoop();
        UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
    }

    /// The server would say so only half a minute later.
    [Fact]
    public void Whose_mate_does_not_come_is_told_as_soon_as_the_raid_begins()
    {
        StartAtHome();
        Until(static () => SocialManager.Instance!.CurrentSquad != null, "The squad");
        Backend.Enter("Lin").JoinParty(SocialManager.Instance!.CurrentSquad!.Id);
        Until(static () => SocialManager.Instance!.SquadMembers.Count > 1, "The squad's second member");
        Join(players: 2);
        UntilTheRelay(() => HasBegun);
        UntilTheRelay(() => Scenes.FindAll<Engine.Text>().Any(static text => text.Value == "Lin isn't here"));
        Assert.InRange(Q.FV.Global.TimeSpentInRaid.ToFloat(), 0, 5);
    }

    /// His machine stands still while it loads the raid.
    [Theory]
    [InlineData("Back to your raid")]
    [InlineData("See what is left")]
    public void Who_comes_when_his_raid_has_begun_without_him_is_told_so_and_has_lost_nothing(string answer)
    {
        StartAtHome();
        var things = Things();
        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(cable.Port);
        Stranger = new(Port, HonestRoom()) { IsReady = true };
        UntilTheRelay(() => Stranger.Raid?.Game is { } game && game.Verified.Number > 40 * 60);
        MultiplayerManager.OnConnectedToRoomEvent.Subscribe(this, () => cable.IsOut = !MultiplayerManager.Instance!.IsReturning);
        Join(players: 2);
        UntilTheRelay(() => Asks("Back to your raid"));
        Assert.Contains(Scenes.FindAll<Engine.Text>(), static text => text.Value.Contains("The others set out without you", StringComparison.Ordinal));
        UntilTheRelay(() => Stranger.Raid!.Game!.Verified.Number > 80 * 60 && Asks(answer));
        cable.IsOut = false;
        Press(answer);
        UntilToldAtHome($"{RaidEndManager.BegunWithout} {RaidEndManager.KitIsBack}");
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// As when the last one who could have shown it to him leaves meanwhile.
    [Fact]
    public void Who_is_turned_away_on_his_way_back_is_brought_home_and_told_what_he_has_lost()
    {
        BeginBesideStranger();
        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        Press("Back to your raid");
        Frame();
        ((IRoomListener)MultiplayerManager.Instance!).OnDisconnected(DisconnectCause.Kicked);
        UntilToldAtHome("Your raid is over");
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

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
        if (lie.Contains("nothing")) TakeOff();
        else TakeUp("smg");
        var (things, gold) = (Things(), ResourceManager.Instance!.gold.amount);
        SocialManager.Instance!.SelectRaid("desert");
        Stranger = new(Port, HonestRoom()) { IsReady = hasBegun };
        UntilTheRelay(() => Stranger.Raid?.Game?.Verified.Number > 0);
        MeetAt(cable.Port);
        Join(players: 2);
        UntilTheRelay(() => hasBegun ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        var (others, me) = (Stranger.Raid!.Game!.Verified, Q.Me);
        UntilTheRelay(() =>
        {
            if (!others.Exists(me)) return IsAtHome;
            if (lie.Contains("naked"))
            {
                others.Ref<OutfitSlot>(me).OutfitInventoryItem = default;
                (others.Ref<PlayerLink>(me).Gold, others.Ref<PlayerCharacter>(me).Extracted) = (-50_000, true);
                return RaidEndManager.Instance!.IsOver;
            }

            if (lie == "takes his weapon") others.Ref<WeaponSlot>(me).WeaponInventoryItem = default;
            else (others.Ref<Health>(me).CurrentValue, others.Ref<Health>(me).IsDead) = (0, true);
            return IsAtHome || (Q.IsRunning && Q.FV.TryGet(me, out WeaponSlot hand) && hand.WeaponInventoryItem.IsNull());
        });
        if (answer != "")
        {
            cable.IsOut = true;
            UntilTheRelay(() => Asks(answer));
            Press(answer);
            cable.IsOut = false;
        }

        if (!lie.StartsWith("strikes") && answer == "") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        else UntilToldAtHome($"Your game and the others' had seen different raids. {RaidEndManager.KitIsBack}");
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
        cable.Relay = Port;
        BeginBesideStranger();
        var things = Things();
        Stranger!.IsMute = true;
        var soon = Q.FV.Number + 120;
        UntilTheRelay(() => Q.FV.Number > soon);
        cable.IsOut = true;
        Stranger.Lie();
        UntilTheRelay(() => Asks(answer));
        cable.IsOut = false;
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
        (cable.Relay, cable.IsOut) = (Port, false);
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
        MeetAt(cable.Port);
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

    /// However he comes home from a raid in which nobody else was left, or to which nobody had ever come.
    [Theory]
    [InlineData("waits for others", "line", "See what is left")]
    [InlineData("waits for others", "line", "Give it up")]
    [InlineData("waits for others", "game", "See what is left")]
    [InlineData("waits for others", "game", "Give it up")]
    [InlineData("plays", "line", "See what is left")]
    [InlineData("plays", "line", "Give it up")]
    [InlineData("plays", "game", "See what is left")]
    [InlineData("plays", "line and place", "CANCEL")]
    [InlineData("plays", "game and place", "")]
    public void Whose_raid_had_nobody_else_gets_his_things_back_and_is_told(string moment, string lost, string answer)
    {
        StartAtHome();
        var things = Things();
        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(cable.Port);
        Join(players: moment == "plays" ? 1 : 2);
        UntilTheRelay(() => moment == "plays" ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        Frame(2);
        cable.IsOut = true;
        if (lost == "game") Kill(new());
        UntilTheRelay(() => Asks("Back to your raid"));
        if (lost.EndsWith("place", StringComparison.Ordinal))
        {
            if (lost == "line and place") Press("Back to your raid");
            LosePlace();
            if (lost == "game and place") InitializationManager.Instance!.ReloadGame();
        }
        else
        {
            AwaitMinute();
            if (answer == "Give it up") AskInVain();
            cable.IsOut = false;
        }

        if (answer != "")
        {
            UntilTheRelay(() => Asks(answer));
            Press(answer);
        }
        UntilToldAtHome($"Nobody else was in it. {RaidEndManager.KitIsBack}");
        Assert.Equal((things, 0), (Things(), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed));
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Theory]
    [InlineData(2, "server", true)]    // others are still awaited
    [InlineData(2, "player", true)]
    [InlineData(2, "program", true)]
    [InlineData(1, "server", true)]
    [InlineData(1, "player", false)]   // he goes because he wants to
    [InlineData(1, "program", true)]   // nobody else was in it
    public void Only_a_raid_that_is_played_costs_its_entry(int players, string goes, bool isBack)
    {
        StartAtHome();
        ResourceManager.Instance!.gold.Add(1000);
        SocialManager.Instance!.SelectRaid("scifi");
        MeetAt(cable.Port);
        var (before, price) = (ResourceManager.Instance.gold.amount, RaidEntry.Price);
        Join(players);
        UntilTheRelay(() => players == 1 ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        Frame(3);
        Assert.Equal(before - price, ResourceManager.Instance.gold.amount);

        if (goes == "player") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        else
        {
            if (goes == "server") EndRelay();
            else Kill(new());
            var answer = goes == "server" ? "CANCEL" : "Give it up";
            UntilTheRelay(() => Asks(answer));
            Press(answer);
        }
        Frame(3);
        UntilTheRelay(() => IsAtHome && RaidEndManager.Instance is { IsAwaited: false });
        Frame(5);

        // Once, also when the program ends now.
        Kill(new());
        UntilTheRelay(() => IsAtHome);
        Frame(5);
        Assert.Equal(isBack ? before : before - price, ResourceManager.Instance!.gold.amount);
    }

    /// His machine has seen nobody else, and the relay knows better.
    [Theory]
    [InlineData("Give it up", false)]
    [InlineData("Give it up", true)]
    [InlineData("See what is left", true)]
    public void Whose_things_lie_before_somebody_who_came_later_has_lost_them(string answer, bool isOver)
    {
        TimerRaid.SetValue(desert, 25);
        StartAtHome();
        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(cable.Port);
        Join(players: 2);
        UntilTheRelay(() => HasBegun);
        var me = Q.Me;
        cable.IsOut = true;
        Stranger = new(Port, new RuntimeConfig()) { IsReady = true };
        UntilTheRelay(() => Asks("Give it up") && Stranger.Raid?.Game is { } game && game.Verified.Global.Playing && game.Verified.IsDead(me));
        if (isOver)
        {
            Stranger.Leave();
            Stranger = null;
            AwaitMinute();
            if (answer == "Give it up") AskInVain();
        }

        cable.IsOut = false;
        Press(answer);
        UntilToldAtHome("Your raid is over");
        Assert.DoesNotContain(Scenes.FindAll<Engine.Text>(), static text => text.Value.Contains(RaidEndManager.KitIsBack, StringComparison.Ordinal));
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// He was the last one in it, so nobody can have taken his things.
    [Fact]
    public void Who_answers_when_no_raid_lasts_any_longer_is_brought_home()
    {
        StartAtHome();
        var things = Things();
        LoseLineInRaid();
        LosePlace();
        Press("Back to your raid");
        UntilToldAtHome("Your raid is over");
        UntilTheRelay(() => !UIManager.Instance!.IsCovered);
        Assert.Equal((things, false), (Things(), UIManager.Instance!.GetScreen<SettingsScreen>()!.IsOpen));
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Fact]
    public void Who_reads_how_his_raid_has_ended_needs_no_line_for_it()
    {
        StartAtHome();
        EndSoon(BeginAlone);
        var result = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() => result.IsOpen);
        cable.IsOut = true;
        UntilTheRelay(static () => !MultiplayerManager.Instance!.IsOnline());
        Frame(30);
        Assert.True(result.IsOpen);

        // What he has lost comes first, then what he has learnt.
        UntilTheRelay(() =>
        {
            foreach (var button in Scenes.FindAll<Button>().Where(static button => button.Caption == "Continue").ToArray()) button.Clicked.Raise();
            return IsAtHome;
        });
    }

    /// He came home without a word, and looked for what he had carried.
    [Fact]
    public void Whose_game_ended_in_a_raid_that_he_played_alone_is_told_so_once()
    {
        StartRaid();
        UntilTheRelay(static () => RaidEndManager.Instance!.IsAtStake);
        Frame(2);
        Kill(new());
        UntilTheRelay(() => IsAtHome && Says(RaidEndManager.EndedWithGame));
        Kill(new());
        UntilTheRelay(() => IsAtHome);
        Frame(60);
        Assert.False(Says(RaidEndManager.EndedWithGame));

        static bool Says(string words) => Scenes.FindAll<Engine.Text>().Any(text => text.Value.StartsWith(words, StringComparison.Ordinal));
    }

    /// His machine may fall asleep in the moment between the end and the page that tells it.
    [Fact]
    public void Who_loses_his_line_when_he_has_just_fallen_is_told_how()
    {
        StartAtHome();
        EndSoon(BeginAlone);
        UntilTheRelay(static () => RaidEndManager.Instance!.IsOver);
        ((IRoomListener)MultiplayerManager.Instance!).OnDisconnected(DisconnectCause.Timeout);
        UntilTheRelay(static () => UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen);
        Assert.False(UIManager.Instance!.IsCovered);
    }

    /// The game may crash in any moment, also just after the end.
    [Fact]
    public void Whose_raid_has_ended_can_come_back_until_that_is_saved()
    {
        StartAtHome();
        EndSoon(BeginAlone);
        bool? couldReturn = null;
        SaveManager.OnSave.Subscribe(RaidEndManager.Instance!, _ =>
        {
            if (RaidEndManager.Instance is { IsOver: true }) couldReturn ??= MultiplayerManager.Instance!.CanReturn;
        });
        UntilTheRelay(() => couldReturn != null);
        Frame();
        Assert.Equal((true, false), (couldReturn, MultiplayerManager.Instance!.CanReturn));
    }

    /// The game crashes when his result is on the disk, and nothing else yet.
    [Fact]
    public void Whose_result_is_saved_is_not_asked_back_into_that_raid()
    {
        StartAtHome();
        EndSoon(BeginAlone);
        var before = "";
        SaveManager.OnSave.Subscribe(RaidEndManager.Instance!, _ =>
        {
            if (RaidEndManager.Instance is { IsOver: true } && before == "") before = Prefs.Get("raid_open", "");
        });
        UntilTheRelay(() => before != "");
        Frame();
        Prefs.Set("raid_open", before);
        InitializationManager.Instance!.ReloadGame(save: false);
        UntilTheRelay(() => IsAtHome);
        Frame(60);
        Assert.Equal((false, false, 1), (MultiplayerManager.Instance!.CanReturn, Asks("Back to your raid"), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed));
    }

    /// On a map that is still shut to the player himself.
    [Theory]
    [InlineData(1)]
    [InlineData(2)]   // somebody is still awaited
    public void Who_comes_back_to_a_friends_raid_after_a_new_start_counts_it_as_that_one(int players)
    {
        StartAtHome();
        SocialManager.Instance!.SelectRaid("rome");
        MeetAt(cable.Port);
        Join(players);
        UntilTheRelay(() => players == 1 ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));

        // Nobody fights before the raid has begun.
        Assert.Equal(players == 1, Scenes.FindAll<Engine.Text>().Any(static text => text.Value.Contains("may have struck it down", StringComparison.Ordinal)));
        InitializationManager.Instance!.ReloadGame();
        UntilTheRelay(() => !Asks("Back to your raid"));
        UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));
        Assert.NotEqual("rome", GameManager.Instance!.PlayData.id);

        cable.IsOut = false;
        Press("Back to your raid");
        UntilTheRelay(() => HasBegun);
        Assert.Equal("rome", GameManager.Instance.PlayData.id);
    }

    /// Whatever the moment, a new start finds his weapon in one place, and each raid is counted once.
    [Theory]
    [InlineData("waits for others", false, "Back to your raid", 1, 0, 0)]
    [InlineData("waits for others", false, "Give it up", 1, 0, 0)]   // nobody had come
    [InlineData("plays", false, "Back to your raid", 1, 0, 0)]
    [InlineData("plays", false, "Give it up", 1, 0, 0)]   // nobody else was in it
    [InlineData("is aboard", false, "Back to your raid", 1, 1, 1)]
    [InlineData("is aboard and saved", false, "", 1, 1, 1)]
    [InlineData("reads his result", false, "", 1, 1, 1)]
    [InlineData("goes home", false, "", 1, 1, 1)]
    [InlineData("plays", true, "", 1, 0, 0)]       // that raid ends with the program
    [InlineData("is aboard", true, "", 1, 0, 0)]
    [InlineData("is aboard and saved", true, "", 1, 1, 1)]
    [InlineData("reads his result", true, "", 1, 1, 1)]
    [InlineData("goes home", true, "", 1, 1, 1)]
    public void Whose_program_is_killed_loses_and_wins_nothing_by_it(
        string moment, bool isAlone, string answer, int weapons, int played, int completed)
    {
        StartAtHome();
        var weapon = new LoadoutInfo(Q.Me, Q.FV).weapon.Config;
        var before = Owned();
        Disk? disk = null;
        RaidEndManager.OnOver.Subscribe(this, _ =>
        {
            if (moment.StartsWith("is aboard")) disk ??= new();
        });
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
        {
            if (moment == "goes home") disk ??= new();
        });

        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(cable.Port);
        if (isAlone) MultiplayerManager.Instance!.ConnectToSessionGame("", 1);
        else Join(players: 1);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        if (moment != "waits for others") UntilTheRelay(() => HasBegun);
        if (moment is not ("waits for others" or "plays")) FlyOut();
        if (moment == "goes home") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        if (moment == "is aboard and saved") disk = disk! with { Save = new Disk().Save };
        Kill(disk ?? new());

        UntilTheRelay(() => IsAtHome);
        Frame(60);
        Assert.Equal(answer != "", Asks("Back to your raid"));
        cable.IsOut = false;
        if (answer != "") Press(answer);
        UntilTheRelay(() => moment == "is aboard" && !isAlone ? UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!.IsOpen : answer == "Back to your raid" ? HasBegun : IsAtHome);
        UntilTheRelay(() => MultiplayerManager.Instance is { IsGivingUp: false });
        Frame(2);
        var statistics = PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics;
        Assert.Equal((weapons, played, completed), (Owned() - before + 1, statistics.RaidPlayed, statistics.RaidCompleted));

        int Owned() => PlayerDataManager.Instance!.Stash.Items.Concat(PlayerDataManager.Instance.LoadoutInfo.Items).Count(item => item.Config == weapon);
    }

    /// His friends may set out while he is still asked. Nobody knows yet who has come to his things.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_taken_into_another_raid_wears_what_he_has_now_and_can_buy_back_the_rest(bool hadOthers)
    {
        if (hadOthers) BeginBesideStranger();
        else
        {
            StartAtHome();
            BeginAlone();
        }

        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        InitializationManager.Instance!.ReloadGame();
        UntilTheRelay(() => !Asks("Back to your raid"));
        UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));

        TakeUp("smg");
        var worn = new LoadoutInfo(Q.Me, Q.FV).weapon.Config;
        MeetAt(Port);
        MultiplayerManager.Instance!.ConnectToSessionGame("another room", "", 1, MultiplayerManager.SessionMode.Networked);
        UntilTheRelay(() => Q.IsPlaying && HasBegun);
        Assert.Equal(worn, new LoadoutInfo(Q.Me, Q.FV).weapon.Config);
        Assert.Single(PlayerDataManager.Instance!.Belongings.LostLoadouts.All);
    }

    /// His character still stands there with all that he had brought, and the others can begin without him.
    [Fact]
    public void Who_is_called_away_when_his_line_has_broken_leaves_his_things_where_they_are()
    {
        StartAtHome();
        TakeUp("smg");
        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(cable.Port);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        var brought = new LoadoutInfo(Q.Me, Q.FV).weapon.Config;
        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        MeetAt(Port);
        MultiplayerManager.Instance!.ConnectToSessionGame("another room", "", 1, MultiplayerManager.SessionMode.Networked);
        UntilTheRelay(() => Q.IsPlaying && HasBegun);
        var belongings = PlayerDataManager.Instance!.Belongings;
        Assert.DoesNotContain(brought, belongings.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items).Select(static item => item.Config));
        Assert.Single(belongings.LostLoadouts.All);
    }

    /// A raid whose time is up kills whoever is still there. Who comes back to it finds the same rules.
    static void EndSoon(Action begin)
    {
        TimerRaid.SetValue(desert, 12);
        begin();
    }

    /// What the next start finds.
    sealed record Disk
    {
        public string Save { get; init; } = Read(SaveManager.SaveFilePath);
        public string OpenRaid { get; } = Prefs.Get("raid_open", "");

        static string Read(string path) => SaveManager.HasSave ? File.ReadAllText(path) : "";
    }

    /// Nobody hears of it, and nothing is written any more.
    void Kill(Disk disk)
    {
        cable.IsOut = true;
        InitializationManager.Instance!.ReloadGame(save: false);
        while (RaidEndManager.Instance != null) Frame();
        File.WriteAllText(SaveManager.SaveFilePath, disk.Save);
        Prefs.Set("raid_open", disk.OpenRaid);
    }

    /// The relay has to know how things stand before he gets on.
    void FlyOut()
    {
        var exit = EntityHandle.None;
        foreach (var way in Q.FV.Each<Extraction>())
            if (Q.FV.Ref<Extraction>(way).TeamID == Q.FV.Ref<PlayerLink>(Q.Me).TeamID) exit = way;
        Q.FV.Ref<Health>(Q.Me).DamageReducedToOne = true;

        // Whoever comes back in the first minute would step a raid in which nobody was moved.
        UntilTheRelay(() => !MultiplayerManager.Instance!.IsOnline() || Q.FV.Number > 33 * 60);
        ref var zone = ref Q.FV.Ref<Extraction>(exit);
        (zone.State, zone.DelayBeforeLeaving) = (ExtractionState.READY, 0);
        Q.FV.Place(Q.Me, Q.FV.Ref<Transform3D>(exit).Position, FixedQuaternion.Identity);
        var later = Q.FV.Number + (MultiplayerManager.Instance!.IsOnline() ? 28 : 1) * 60;
        UntilTheRelay(() => Q.FV.Number > later);
        MultiplayerManager.Send(new TriggerExtractionCommand { ExtractionEntity = exit });
        UntilTheRelay(() => UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!.IsOpen);
    }

    void BeginBesideStranger()
    {
        MeetAt(cable.Port);
        BeginBesideStranger("desert_FTUE");
    }

    /// As the only player there.
    void BeginAlone()
    {
        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(cable.Port);
        Join(players: 1);
        UntilTheRelay(() => HasBegun);
    }

    /// Nobody's place is kept for longer, and he reads so.
    void AwaitMinute() => UntilTheRelay(() => Asks("See what is left"));

    /// There is nothing left to give up then, unless nobody says so.
    void AskInVain()
    {
        Assert.False(Asks("Give it up"));
        Press("See what is left");
        UntilTheRelay(() => Asks("Give it up"));
    }

    /// For the next start, by more than any raid lasts.
    static void SetClockForward()
    {
        Assert.Null(RaidEndManager.Instance);
        var heard = Prefs.Get("raid_heard", "").Split(' ');
        Prefs.Set("raid_heard", $"{DateTime.Parse(heard[0], CultureInfo.InvariantCulture).AddMinutes(-20):O} {heard[1]}");
    }

    /// No raid lasts so long.
    static void LosePlace() => OpenRaid.HeardAt = Clock.SinceStart - ReconnectInformation.Lifetime.TotalSeconds;

    void LoseLineInRaid()
    {
        BeginAlone();
        UIManager.Instance!.ShowPopup<SettingsScreen>();
        cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
    }

    void UntilToldAtHome(string title) =>
        UntilTheRelay(() => IsAtHome && Scenes.FindAll<Engine.Text>().Any(text => text.Value == title));

    /// All that the player has, at home and with him.
    static string Things() => string.Join(' ', PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items)
        .Select(item => ItemConfigs.ConfigOf(item)!.ID).Order());

    /// In the crates that he can choose from.
    static string Perks() => string.Join(' ', Scenes.FindAll<PerkScoreStreak_Pickable>().Select(static crate => crate.Perk.Name).Order());

    static bool Asks(string answer) =>
        UIManager.Instance.OrNone()?.GetScreen<DialogScreen>() is { IsOpen: true } && Scenes.FindAll<Button>().Any(button => button.Caption == answer);

    protected override void Carry() => cable.Carry();

    public override void Dispose()
    {
        modifiers[0].Value = AssetGuid.Of("mod_none");
        TimerRaid.SetValue(desert, usualTimer);
        cable.Dispose();
        base.Dispose();
    }

    /// Between the client and the relay. It can be pulled out.
    sealed class Cable(int relay) : IDisposable
    {
        readonly UdpClient near = new(new IPEndPoint(IPAddress.Loopback, 0));
        readonly Dictionary<IPEndPoint, UdpClient> far = [];

        public int Port => ((IPEndPoint)near.Client.LocalEndPoint!).Port;
        public bool IsOut { get; set; }
        public int Relay { get; set; } = relay;

        public void Dispose()
        {
            near.Dispose();
            foreach (var socket in far.Values) socket.Dispose();
        }

        public void Carry()
        {
            Carry(near, (from, packet) => Beyond(from).Send(packet, new IPEndPoint(IPAddress.Loopback, Relay)));
            foreach (var (client, socket) in far) Carry(socket, (_, packet) => near.Send(packet, client));
        }

        /// Each client has an address of its own there, too.
        UdpClient Beyond(IPEndPoint client) =>
            far.TryGetValue(client, out var known) ? known : far[client] = new(new IPEndPoint(IPAddress.Loopback, 0));

        void Carry(UdpClient from, Action<IPEndPoint, byte[]> pass)
        {
            while (from.Available > 0)
            {
                IPEndPoint? sender = null;
                var packet = from.Receive(ref sender);
                if (!IsOut) pass(sender, packet);
            }
        }
    }
}
