using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>The whole client in a room of a real relay on this machine.</summary>
public sealed class RelayedRaidTests : RelayedTest
{
    [Fact]
    public void A_raid_begins_and_a_relay_that_closes_leads_home_without_what_was_found()
    {
        StartAtHome();
        var story = new List<string>();
        MultiplayerManager.OnConnectedToRoomEvent.Subscribe(MultiplayerManager.Instance, () => story.Add("room"));
        MultiplayerManager.OnGameStarted.Subscribe(MultiplayerManager.Instance, () => story.Add("raid"));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(MultiplayerManager.Instance, () => story.Add("gone"));

        Join(players: 1);
        UntilTheRelay(() => HasBegun);
        Assert.NotSame(Q.FP, Q.FV);
        Assert.True(Q.FV.Count<Container>() > 0);

        // There are no cheats where other players could join.
        DebugPanel.Show();
        Assert.Equal(
            [false, true], ((string[])["Unalive", "ToggleProfiler"]).Select(name => Scenes.FindAll<Button>(inactive: true)
                .Single(button => button.Node.Name == name).Interactable));
        DebugPanel.Hide();

        var lmg = ItemConfigs.Make(GameAssets.Find<ItemConfig>("lmg"));
        Assert.True(Truth.Ref<Inventory>(Q.Me).AddWhole(Truth, ref lmg));
        UntilTheRelay(() => new LoadoutInfo(Q.Me, Q.FV).Backpack.Any(item => item.Config == lmg.Config));
        EndRelay();
        UntilTheRelay(() => IsAtHome && Words().Contains("Your raid is over"));
        Frame(5);
        Assert.Equal(["room", "raid", "gone"], story);
        var things = PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FP).Items).Select(item => item.Config);
        Assert.DoesNotContain(lmg.Config, things);
    }

    [Fact]
    public void Who_leaves_while_others_are_awaited_is_home_as_he_was_and_reads_nothing()
    {
        StartAtHome();
        TakeUp("smg");
        MultiplayerManager.Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>("grenade")) });
        Frame(5);
        var had = Has();
        Assert.Single(new LoadoutInfo(Q.Me, Q.FV).Backpack);

        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome);
        Assert.Equal(had, Has());
        Frame(60);
        Assert.Equal((had, false), (Has(), UIManager.Instance!.GetScreen<DialogScreen>()!.IsOpen));
        Assert.Empty(PlayerDataManager.Instance!.Belongings.LostLoadouts.All);
    }

    /// <summary>After a match was found, a player who waits long for the others may leave. Otherwise, he would be taken into the raid alone, and lose his kit
    /// when he leaves it.</summary>
    [Theory]
    [InlineData("somebody comes")]
    [InlineData("he has loaded")]
    [InlineData("the relay lets anybody in")]
    public void Who_waits_long_after_a_match_may_leave_and_is_home_as_he_was(string until)
    {
        StartAtHome();
        if (until == "the relay lets anybody in")
        {
            EndRelay();
            StartRelay(static (_, _, _) => new TaskCompletionSource<Pass?>().Task);
            MeetAt(Port);
        }
        TakeUp("smg");
        var had = Has();
        FindWim();
        Frame();
        var since = Clock.SinceStart;
        if (until == "he has loaded")
        {
            UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
            Stranger = new(Port);
        }
        var leave = Assert.Single(UIManager.Instance!.GetScreen<MatchIntroScreen>()!.Node.AllInChildren<Button>(inactive: true), static button => button.Caption == "Leave");
        UntilTheRelay(() => leave.Node.ActiveInTree);
        Assert.InRange(Clock.SinceStart - since, 14, 16);
        Assert.False(HasBegun);
        leave.Clicked.Raise();
        UntilTheRelay(() => IsAtHome);
        Frame(60);
        Assert.Equal((had, false), (Has(), UIManager.Instance!.IsUIOpen()));
        Assert.Empty(PlayerDataManager.Instance!.Belongings.LostLoadouts.All);
    }

    /// <summary>While the player waits for another one after a match was found, he reads for whom. Otherwise, he could see "Match Found!" for 45
    /// seconds.</summary>
    [Fact]
    public void Whoever_waits_for_others_after_a_match_reads_for_whom()
    {
        StartAtHome();
        var intro = UIManager.Instance!.GetScreen<MatchIntroScreen>()!;
        FindWim();
        UntilTheRelay(() => Says("Match Found!"));
        Assert.False(Says("Waiting for one more player…"));
        UntilTheRelay(() => Says("Waiting for one more player…"));

        // The other player comes, but never loads the map.
        Stranger = new(Port);
        UntilTheRelay(() => Says("Waiting for Wim_…"));

        // The player reads this only once his own game has loaded the map.
        Assert.NotEqual(0, Q.FV.Global.PlayersReady);
        UntilTheRelay(() => HasBegun);

        bool Says(string words) => intro.IsOpen && intro.Node.AllInChildren<Engine.Text>().Any(text => text.Value == words);
    }

    /// <summary>A teammate says that he stays at home, when the match is already found. The raid waits for him all the same, since the relay can't know whether
    /// this is true. His message may also come when the player is in the room, and many times.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whose_mate_calls_it_off_as_the_match_is_found_reads_so_while_the_raid_waits(bool isLate)
    {
        StartAtHome();
        var social = SocialManager.Instance!;
        var intro = UIManager.Instance!.GetScreen<MatchIntroScreen>()!;
        var lin = Backend.Enter("Lin");
        Backend.IsCrowded = true;
        lin.SetStatus("1");
        lin.JoinParty(social.Squad.Current!.Id);
        Until(() => social.Squad.Members.Count > 1, "The squad");
        social.Choice.SelectRaid("desert");
        Say(ready: true);
        Frame(8);
        social.Matchmaking.SetReadyStatus(true);
        Until(() => social.Matchmaking.IsInMatchmaking, "The search");
        FakeClient.Match(Room, "desert", (FakeClient)social.Client, lin);
        if (isLate) UntilTheRelay(static () => IsWaiting() && Q.FV.Exists(Q.Me));
        for (var i = 0; i < 400; i++) Say(ready: false, staysHome: true);
        UntilTheRelay(static () => (IsWaiting() && Q.FV.Global.TimeBeforeAutoGeneration is var left && left > 0 && left < 1)
            || HasBegun || Scenes.Find<DialogScreen>() is { IsOpen: true });
        Assert.Contains(intro.Node.AllInChildren<Text>(), static text => text.Value == "Lin stays at home");
        Assert.False(Q.FV.Global.AskedForGenerationCommand);
        UntilTheRelay(() => HasBegun);

        static bool IsWaiting() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby;

        void Say(bool ready, bool staysHome = false) =>
            lin.SendPartyData(social.Squad.Current.Id, PartyMessage.OpcodeSetReadyStatus, PartyBody.Write(new { userID = lin.Session!.UserId, ready, staysHome }));
    }

    /// <summary>Rivals can make the raid ask the player again and again whether it may begin. His answers must not exceed the relay's limit.</summary>
    [Fact]
    public void Who_is_asked_a_thousand_times_whether_the_raid_may_begin_says_no_more_than_the_relay_allows()
    {
        StartAtHome();
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        for (var i = 0; i < 1000; i++) SimulationEvents.Raise(new EventOnGameReadyToStart());
        var soon = Q.FV.Number + 60;
        UntilTheRelay(() => Q.FV.Number > soon || !MultiplayerManager.Instance!.IsOnline());
        Assert.True(MultiplayerManager.Instance!.IsOnline());
    }

    /// <summary>The client sees a rival's execution a thousand times. Every client shows an execution, but only one client may tell the raid where it ends. If
    /// this client did so, too, it would exceed the relay's limit.</summary>
    [Fact]
    public void Who_sees_a_rival_finish_others_off_a_thousand_times_says_no_more_than_the_relay_allows()
    {
        BeginBesideStranger("desert");
        var rival = EntityHandle.None;
        foreach (var character in Q.FV.Each<PlayerLink>())
            if (Q.FV.Ref<PlayerLink>(character).Username == "Wim_") rival = character;
        UntilTheRelay(() => GameManager.Instance!.GetPlayerView(rival) != null);
        var execution = GameAssets.All.All.OfType<ExecutionConfig>().First();
        for (var i = 0; i < 1000; i++) SimulationEvents.Raise(new EventExecutionStarted { Aggressor = rival, ExecutionConfig = execution });
        var over = Q.FV.Number + 300;
        UntilTheRelay(() => Q.FV.Number > over || !MultiplayerManager.Instance!.IsOnline());
        Assert.True(MultiplayerManager.Instance!.IsOnline());
    }

    /// <summary>No message of an unchanged client is longer than the relay allows. The test sends the fullest bag, and all commands that a player may send in a
    /// raid or at home.</summary>
    [Fact]
    public void Nothing_that_an_honest_client_says_is_too_long_for_the_relay()
    {
        StartAtHome();
        Join(players: 1);
        UntilTheRelay(() => HasBegun);
        var item = new InventoryItem { Config = AssetGuid.Of("medkit"), Type = ItemType.QuickActionItem, StackSize = 1 };
        var cells = SkillTreeManager.Instance!.Skills.BasicCells + GameAssets.Only<GameplaySettings>().MostSkills.BackpackSlotModifier;
        var id = $"{Guid.NewGuid()}";
        Q.Game.SetPlayerData(Q.Game.LocalSlots[0], new RuntimePlayer
        {
            Username = new('W', 20), UserId = id, CharacterPrototype = AssetGuid.Of("player"),
            Weapon = item, Armor = item, Passive1 = item, Passive2 = item, QuickAction1 = item, QuickAction2 = item, Outfit = item,
            Backpack = [.. Enumerable.Repeat(item, cells)], Teammates = [.. Enumerable.Repeat(id, Online.RoomOptions.Places - 1)],
        });
        var commands = Q.Game.Context.Definition.Commands;
        foreach (var command in commands.Numbers.Select(number => commands.Create(number)!).Where(static command => command.Sender != Sender.Alone))
            MultiplayerManager.Send(command);
        var soon = Q.FV.Number + 120;
        UntilTheRelay(() => Q.FV.Number > soon || !MultiplayerManager.Instance!.IsOnline());
        Assert.True(MultiplayerManager.Instance!.IsOnline());
    }

    [Fact]
    public void Who_is_dropped_before_the_raid_begins_keeps_all_his_things()
    {
        StartAtHome();
        var worn = PlayerDataManager.Instance!.LoadoutInfo.Weapon.Config;
        Stranger = new(Port);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && Q.FV.Count<PlayerLink>() > 1 && Q.FV.Exists(Q.Me));
        for (var i = 0; i < 1000; i++) MultiplayerManager.Send(new BarkCommand { Source = Q.Me });
        UntilTheRelay(() => IsAtHome && PlayerDataManager.Instance!.Belongings.Raids.Count == 0);
        Frame(5);
        Assert.Equal(worn, new LoadoutInfo(Q.Me, Q.FV).Weapon.Config);
        Assert.Empty(PlayerDataManager.Instance.Belongings.LostLoadouts.All);
    }

    [Fact]
    public void A_raid_is_whole_whatever_becomes_of_its_first_member()
    {
        StartAtHome();
        Stranger = new(Port);
        UntilTheRelay(() => Stranger.Raid?.Game?.Verified.Number > 0);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && Q.FV.Global.AskedForGenerationCommand);
        Assert.False(Q.IsLeader());

        Stranger.Raid!.Shutdown();
        UntilTheRelay(() => HasBegun);
        Assert.Equal(GameManager.Instance!.PlayData.NumberOfContainers + 1, Q.FV.Count<Container>());
    }

    [Fact]
    public void All_in_a_private_room_play_the_raid_of_whoever_has_opened_it()
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert");
        Stranger = new(Port) { Mode = "apo", Room = PrivateRooms.PrivateRoom(MultiplayerManager.Instance!.AppVersion) };
        UntilTheRelay(() => Stranger.Raid?.Game?.Verified.Number > 0);
        MultiplayerManager.Instance.StartPrivateRoom();
        UntilTheRelay(() => Q.IsRunning && Q.FV.Global.AskedForGenerationCommand);
        Assert.False(Q.IsLeader());
        Assert.Contains(UIManager.Instance!.LoadingScreen.AllInChildren<Text>(), static text => text.Value == "Waiting for others…");

        Stranger.Raid!.Shutdown();
        UntilTheRelay(() => HasBegun);
        Assert.Equal("apo", GameManager.Instance!.PlayData.RaidId);
        Assert.Equal(GameManager.Instance.PlayData.MapPool[0], Q.FV.MapAsset!.Id);
    }

    /// <summary>The server decides which raid a match plays. The first player in the room asks for another one, as a changed client could.</summary>
    [Fact]
    public void What_is_played_in_a_match_says_the_server()
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert");
        Stranger = new(Port) { Mode = "rome" };
        UntilTheRelay(() => Stranger.Raid?.Game?.Verified.Number > 0);

        Join(players: 2);
        UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        var (mode, raid) = (GameManager.Instance!.PlayData, Q.FV.RuntimeConfig);
        Assert.Equal(("desert", mode.Id, 2, mode.GetMaxPlayers() - 2), (mode.RaidId, raid.Mode, raid.PlayerCount, raid.MaxBots));
    }

    /// <summary>The player has set out as a guest, and has read "Your leader pays". This must stay true, although he leads the squad when the raid
    /// begins.</summary>
    [Fact]
    public void Who_has_set_out_as_a_guest_plays_the_raid_that_he_agreed_to_and_pays_nothing_though_he_leads_by_then()
    {
        var (social, gold) = (SetOutAsGuest("scifi", out var leader, out var squad), ResourceManager.Instance!.Gold);
        gold.Add(1000);
        var before = gold.Amount;
        leader.LeaveParty(squad);
        Until(() => social.Squad.IsLeader, "The leader's place");
        social.Choice.SelectRaid("rome");
        UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        Assert.Equal(("scifi", before), (GameAssets.All.Find<PlayData>(Q.FV.RuntimeConfig.Mode)!.RaidId, gold.Amount));
        Assert.True(EntryFee.Price > 0);
    }

    [Fact]
    public void Who_never_reaches_the_room_hears_then_where_his_leader_goes_next()
    {
        EndRelay();
        SetOutAsGuest("desert", out var leader, out var squad);
        leader.SendPartyData(squad, PartyMessage.OpcodeSetSelectedRaid, """{"raidID":"rome"}""");
        Frame(8);
        Assert.Equal("desert", GameManager.Instance!.PlayData.RaidId);
        UntilTheRelay(static () => SocialManager.Instance is { Matchmaking.IsInMatchOrFakeMatch: false });
        Assert.Equal("rome", GameManager.Instance.PlayData.RaidId);
    }

    /// <summary>The player's game may name a wrong region for the room. Friends may live far from each other, and a match can come before the leader has told
    /// the squad in which region he searches.</summary>
    [Fact]
    public void The_server_knows_in_which_region_a_room_is()
    {
        StartAtHome();
        MultiplayerManager.Instance!.ConnectToSessionGame(Room, "overseas", 1, MultiplayerManager.SessionMode.Networked);
        UntilTheRelay(() => HasBegun);
    }

    [Fact]
    public void A_mate_who_leaves_the_raid_is_missed_and_can_be_found_again()
    {
        StartAtHome();
        var id = Backend.Enter("Wim_").Session!.UserId;
        BeginBesideStranger("desert", id);
        var news = HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI;
        Stranger!.Raid!.Shutdown();
        UntilTheRelay(() => news.Entries.OfType<AnnouncementFeedInfo>().Any(static entry => entry.TextInfo.Value == "Wim_ has left the raid"));
        Assert.Equal([id], SocialManager.Instance!.Friends.RecentPlayers.Select(static met => met.Id));
    }

    /// <summary>A teammate who is down is removed from the raid because his connection is dead. The countdown over him must end just then: otherwise, the
    /// player would still be on his way to help him.</summary>
    [Fact]
    public void The_seconds_over_a_fallen_mate_are_over_when_he_is_taken_away_with_his_dead_line()
    {
        BeginBesideStranger("desert");
        var mate = GameManager.Instance!.GetPlayerViewsTeam().Single(static view => GameManager.Instance.GetName(view.Entity) == "Wim_");
        var (seconds, fallsAt) = (mate.Node.InChildren<LastStandDeathCountdownView>(inactive: true)!, Q.FV.Number + 50 * Q.FV.UpdateRate);
        Stranger = null;
        Protect(Q.Me, mate.Entity);
        UntilTheRelay(() => Q.FV.Number > fallsAt);
        Truth.Ref<LastStand>(mate.Entity).Activate(Truth, mate.Entity);
        List<int> read = [];
        UntilTheRelay(() =>
        {
            if (seconds.IsVisible && int.Parse(seconds.CountdownText.Value) is var left && !read.Contains(left)) read.Add(left);
            return !Q.FV.Exists(mate.Entity);
        });
        Assert.Equal(Enumerable.Range(read[^1], read.Count).Reverse(), read);
        Assert.InRange(read.Count, 19, 22);

        // The seconds count from the mate's last input, which his game had sent ahead of time. So he is taken away with a second or two left.
        Assert.InRange(read[^1], 1, 2);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // still loading when the raid has begun
    public void Nobody_has_lost_the_line_whose_game_is_busy_with_loading_the_raid(bool isReadyInTime)
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert");
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        var mate = Stranger = new(Port) { IsReady = isReadyInTime };
        UntilTheRelay(() => Q.FV.Count<PlayerLink>() > 1 && Q.FV.Exists(Q.Me));
        Stranger = null;
        var later = Q.FV.Number + 6 * Q.FV.UpdateRate;
        UntilTheRelay(() => Q.FV.Number > later);
        Assert.False(Q.IsPlaying);
        if (isReadyInTime) Stranger = mate;
        UntilTheRelay(() => HasBegun && Q.FV.Global.TimeSpentInRaid > 5);
        Assert.DoesNotContain(HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.Entries.OfType<AnnouncementFeedInfo>(),
            static entry => entry.TextInfo.Value.EndsWith("lost the line"));
        if (isReadyInTime) return;
        Truth.Ref<LastStand>(Q.Me).Activate(Truth, Q.Me);
        UntilTheRelay(static () => Scenes.Find<ReviveAvailabilityNotice>()!.Words == "Your mate isn't ready yet");
    }

    /// <summary>The mate's game sent nothing while it loaded, and a bot had his place.</summary>
    [Fact]
    public void A_mate_who_arrives_late_has_not_lost_the_line_and_nobody_is_missed_for_him()
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert");
        Join(players: 2);
        UntilTheRelay(() => HasBegun && Q.FV.Global.TimeSpentInRaid > 5);
        var bot = GameManager.Instance!.GetPlayerViewsTeam().Single().Entity;
        var mate = Stranger = new(Port);
        UntilTheRelay(() => !Q.FV.Exists(bot) && GameManager.Instance.GetPlayerViewsTeam().Exists(static view => GameManager.Instance.GetName(view.Entity) == "Wim_"));
        HashSet<string> news = [];
        Stranger = null;
        Hear(5);
        mate.IsReady = true;
        Stranger = mate;
        Hear(5);
        Assert.DoesNotContain(news, static line => line.EndsWith("has lost the line") || line.EndsWith("has left the raid"));

        Stranger = null;
        Hear(5);
        Assert.Contains("Wim_ has lost the line", news);

        void Hear(int seconds)
        {
            var end = Q.FV.Number + seconds * Q.FV.UpdateRate;
            UntilTheRelay(() =>
            {
                news.UnionWith(HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.Entries.OfType<AnnouncementFeedInfo>().Select(static entry => entry.TextInfo.Value));
                return Q.FV.Number > end;
            });
        }
    }

    /// <summary>The server knows that the mate is back some seconds before his character moves again.</summary>
    [Fact]
    public void A_mate_whose_line_was_lost_in_a_raid_is_back_when_he_plays_again()
    {
        var (lin, squad) = SetOutWithLin();
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        Stranger = new(Port, lin.Session!.UserId) { IsReady = true };
        UntilTheRelay(() => HasBegun);

        Stranger.IsBusy = true;
        lin.Dispose();
        UntilTheRelay(() => Reads("Lin is offline"));
        lin.Reconnect();
        lin.JoinParty(squad);
        var later = Q.FV.Number + 8 * Q.FV.UpdateRate;
        UntilTheRelay(() =>
        {
            Assert.False(Reads("Lin is online again"));
            return Q.FV.Number > later;
        });
        Stranger.IsBusy = false;
        UntilTheRelay(() => Reads("Lin is online again"));

        static bool Reads(string news) => Words().Contains(news);
    }

    /// <summary>A mate's connection breaks while the raid loads. She is asked whether she wants to come back, and does.</summary>
    [Fact]
    public void Nobody_gives_up_a_mate_whose_line_breaks_on_the_way_into_the_raid()
    {
        var (lin, squad) = SetOutWithLin();
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        lin.Dispose();
        UntilTheRelay(() => Words().Contains("Lin is offline"));
        Assert.Contains("Who has only lost the line soon comes back.", Words());
        lin.Reconnect();
        lin.JoinParty(squad);
        UntilTheRelay(() => Words().Contains("Lin is online again"));
        Assert.Contains("You are one squad again.", Words());
    }

    /// <summary>The player leaves a raid that a teammate still loads. The banner about the teammate must be dropped: otherwise, it would wait for the player at
    /// home.</summary>
    [Fact]
    public void Who_has_left_a_raid_reads_nothing_of_a_mate_who_still_loads_it()
    {
        StartAtHome();
        var (lin, intro) = (Backend.Enter("Lin"), UIManager.Instance!.GetScreen<MatchIntroScreen>()!);
        lin.JoinParty(SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        SocialManager.Instance.Choice.SelectRaid("desert");
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        Stranger = new(Port, lin.Session!.UserId);
        UntilTheRelay(() =>
        {
            if (HasBegun && !intro.IsOpen) intro.Show();
            return UIManager.Instance.HasNotification("Lin isn't ready yet");
        });
        Frame(2);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome);
        intro.Hide();
        var end = Clock.SinceStart + 9;
        UntilTheRelay(() =>
        {
            Assert.DoesNotContain("Lin isn't ready yet", Words());
            return Clock.SinceStart > end;
        });
    }

    /// <summary>A teammate's connection is lost. In an arena his next characters appear all the same, but the player must read of the loss only once.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_mates_lost_line_is_told_once_and_not_after_the_match(bool isOver, int times)
    {
        BeginBesideStranger("arena");
        Pass(4);
        var told = 0;
        AnnouncementFeedUI.OnFeedInfoDisplayed.Subscribe(this, (_, kind, _) => told += kind == AnnouncementFeedUI.TypeFeedInfo.AllyLeft ? 1 : 0);
        Stranger = null;
        Truth.Global.Playing = !isOver;
        Pass(5);
        for (var life = 0; life < 2 && !isOver; life++)
        {
            // Without charges he dies at once. He would bleed for half a minute in each life, and be removed for his silence before the last one ends.
            var old = CharacterIn(Truth);
            Truth.Ref<LastStand>(old).CurrentCharges = 0;
            Simulation.GameFrame.get_Signals(Truth).OnDamageOverTime(
                new() { Element = Element.Fire, StartFrame = Truth.Clock, ValuePerSecond = 10000, Target = old, Duration = 5 });
            UntilTheRelay(() => CharacterIn(Q.FV) != old);
            Pass(1);
        }

        Assert.Equal((true, times), (Q.IsSilent(CharacterIn(Q.FV)), told));

        // Bots may kill him at any time. Then his next character is in the frame at once, but the client knows its name only a moment later.
        static EntityHandle CharacterIn(Frame frame)
        {
            foreach (var player in frame.Each<PlayerLink, PlayerCharacter>())
                if (frame.Ref<PlayerLink>(player).Username.ToString() == "Wim_") return player;
            return EntityHandle.None;
        }

        void Pass(int seconds)
        {
            var end = Q.FV.Number + seconds * Q.FV.UpdateRate;
            UntilTheRelay(() => Q.FV.Number > end);
        }
    }

    /// <summary>The player is down, and his mate's connection is lost. The player must read this: the mate's character still looks like one that is
    /// played.</summary>
    [Theory]
    [InlineData("desert")]
    [InlineData("arena")]    // there the mate's next character appears while he is away
    public void Who_lies_dying_is_promised_no_help_by_a_mate_whose_line_is_dead(string raid)
    {
        BeginBesideStranger(raid);
        var mate = Stranger!;
        var news = HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI;
        var notice = Scenes.Find<ReviveAvailabilityNotice>()!;
        var later = Q.FV.Number + 6 * Q.FV.UpdateRate;
        UntilTheRelay(() => Q.FV.Number > later);
        Assert.False(IsToldOfLine());

        Stranger = null;
        UntilTheRelay(IsToldOfLine);
        if (raid == "arena")
        {
            // Kills the teammate's character, and waits for his next one.
            var old = MateOfMine();
            Simulation.GameFrame.get_Signals(Truth).OnDamageOverTime(
                new() { Element = Element.Fire, StartFrame = Truth.Clock, ValuePerSecond = 10000, Target = old, Duration = 5 });
            Frame(60);
            UntilTheRelay(() => MateOfMine() is { IsNone: false } next && next != old && Truth.Exists(next) && Truth.Exists(Q.Me));
        }
        UntilTheRelay(() =>
        {
            // Strikes the player's character down. If his mate is stunned just then, the player dies at once, and his next character is struck down, too.
            if (Truth.TryGet(Q.Me, out LastStand fall) && !fall.IsActive)
            {
                Protect(Q.Me, MateOfMine());
                Truth.Ref<LastStand>(Q.Me).Activate(Truth, Q.Me);
                Truth.Ref<Health>(Q.Me).CurrentValue = 0;
            }

            return notice.Words == "Your mate has lost the line";
        });
        if (raid == "arena") return;
        Stranger = mate;
        UntilTheRelay(() => notice.Words == "Your mate can still help");

        EntityHandle MateOfMine() =>
            GameManager.Instance!.GetPlayerViewsTeam().Find(static view => GameManager.Instance!.GetName(view.Entity) == "Wim_")?.Entity ?? EntityHandle.None;
        bool IsToldOfLine() => news.Entries.OfType<AnnouncementFeedInfo>().Any(static entry => entry.TextInfo.Value == "Wim_ has lost the line");
    }

    [Fact]
    public void Who_leaves_a_raid_and_comes_back_may_only_watch_which_costs_nothing()
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Add(1000);
        Meet();
        Stranger = new(Port) { IsReady = true };
        UntilTheRelay(() => HasBegun);

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome);
        TakeUp("smg");
        var (worn, gold) = (new LoadoutInfo(Q.Me, Q.FV).Weapon.Config, ResourceManager.Instance!.Gold.Amount);
        Meet();

        // While the player joins, his machine may run the raid from its start, with his old character.
        UntilTheRelay(() => Q.IsPlaying && Q.Me.IsNone && CameraRig.Subject.Alive() && !UIManager.Instance!.LoadingScreen.Active);
        Assert.Equal(1, Q.FV.Count<CharacterController3D>());
        Assert.Equal((1, 0), (HUDManager.Instance!.InRaidHUD.Alpha, HUDManager.Instance.InLobbyHUD.Alpha));

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(() => IsAtHome);
        Frame(5);
        Assert.Equal((worn, gold), (new LoadoutInfo(Q.Me, Q.FV).Weapon.Config, ResourceManager.Instance!.Gold.Amount));
        Assert.Single(PlayerDataManager.Instance!.Belongings.LostLoadouts.All);

        void Meet()
        {
            SocialManager.Instance!.Choice.SelectRaid("scifi");
            Join(players: 2);
            UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        }
    }

    /// <summary>The client predicts the raid a little ahead, so the character seems to reach the landing zone before it is there. If the game already offered
    /// "Call" then, the player's press would reach the raid too early, and be lost.</summary>
    [Fact]
    public void Who_calls_the_helicopter_as_soon_as_he_can_gets_it()
    {
        StartAtHome();
        Join(players: 1);
        UntilTheRelay(() => HasBegun && PlayerControlsManager.Instance!.MovementJoystick.Node.ActiveInTree);
        var exit = EntityHandle.None;
        foreach (var way in Q.FV.Each<Extraction>())
            if (GameManager.Instance!.IsInSameTeamAsLocal(Q.FV.Ref<Extraction>(way).TeamId)) exit = way;
        Truth.Ref<Extraction>(exit).State = ExtractionState.Waiting;
        var middle = Q.FV.Ref<Transform3D>(exit).Position;
        Truth.Place(Q.Me, middle - (7 * FixedVector3.Forward), FixedQuaternion.Identity);

        Input.Keys.Add(Key.W);
        UntilTheRelay(() => InteractionPrompts.Instance!.ContextualActionButton.IsShown);
        Input.Keys.Add(Key.F);
        Frame();
        Input.Keys.Clear();
        var soon = Q.FV.Number + 60;
        UntilTheRelay(() => Q.FV.Number > soon);
        Assert.Equal(ExtractionState.Triggered, Q.FV.Ref<Extraction>(exit).State);
    }

    /// <summary>Joins a leader's squad and sets out for this raid. The server finds a match for the player at once.</summary>
    private SocialManager SetOutAsGuest(string raid, out FakeClient leader, out string squad)
    {
        StartAtHome();
        var social = SocialManager.Instance!;
        leader = Backend.Enter("Lin_");
        var party = squad = OpenSquad(leader).Id;
        MainThread.Post(() => MainThread.Forget(social.Squad.JoinSquad(party), "Joining"));
        Until(() => social.Squad.Members.Count == 2, "The squad");
        leader.SendPartyData(squad, PartyMessage.OpcodeSetSelectedRaid, $$"""{"raidID":"{{raid}}"}""");
        Frame(8);
        social.Matchmaking.SetReadyStatus(true);
        FakeClient.Match(Room, raid, (FakeClient)social.Client, Backend.Enter("Somebody"));
        Until(() => social.Matchmaking.IsInMatchOrFakeMatch, "The match");
        return social;
    }

    /// <summary>Sets out with Lin, who is in the player's squad and comes later.</summary>
    private (FakeClient Lin, string Squad) SetOutWithLin()
    {
        StartAtHome();
        var (lin, squad) = (Backend.Enter("Lin"), SocialManager.Instance!.Squad.Current!.Id);
        lin.JoinParty(squad);
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        SocialManager.Instance.Choice.SelectRaid("desert");
        Join(players: 2);
        return (lin, squad);
    }

    /// <summary>Searches for a match. The server sends the player and Wim to the same raid.</summary>
    private void FindWim()
    {
        var social = SocialManager.Instance!;
        Backend.IsCrowded = true;
        social.Choice.SelectRaid("desert");
        social.Matchmaking.SetReadyStatus(true);
        Until(() => social.Matchmaking.IsInMatchmaking, "The search");
        FakeClient.Match(Room, GameManager.Instance!.PlayData.RaidId, (FakeClient)social.Client, Backend.Enter("Wim"));
    }

    /// <summary>All items of the player, each with its place.</summary>
    private static string Has()
    {
        var (loadout, stash) = (new LoadoutInfo(Q.Me, Q.FV), PlayerDataManager.Instance!.Stash);
        return string.Join(' ', [.. LoadoutSlot.All.Select(slot => Name(loadout[slot.Slot])), "|", .. loadout.Backpack.Select(Name), "|", .. stash.Items.Select(Name)]);

        static string Name(InventoryItem item) => $"{ItemConfigs.ConfigOf(item)?.ItemId} {item.X} {item.Y}";
    }
}
