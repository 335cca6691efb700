using System.Numerics;
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>What a squad sees and chooses at home, and how it sets out.</summary>
public sealed class SquadScreenTests : MateTest
{
    private static string Offered => string.Join(' ', Scenes.FindAll<JuicyButton>().Select(static button => button.Caption).Where(static caption => caption is "Play" or "Ready"));

    [Fact]
    public void It_stays_whoever_leaves_and_whoever_leads_then_can_play()
    {
        var (lin, me) = (Join(), SocialManager.Instance!);
        Assert.Equal((true, "Ready"), (IsShown, Offered));
        lin.SendPartyData(me.Squad.Current!.Id, PartyMessage.OpcodeSentCancelRaid, "");
        lin.LeaveParty(me.Squad.Current.Id);
        Frame(8);
        Assert.Equal((true, "Play"), (IsShown, Offered));

        lin.JoinParty(me.Squad.Current.Id);
        Frame(8);
        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving"));
        Frame(8);
        Assert.Equal((true, "Play"), (IsShown, Offered));

        // A player who has closed the page sees it again when another one joins.
        HUDManager.Instance!.SwitchBetweenHQAndSquad();
        Assert.False(IsShown);
        lin.JoinParty(me.Squad.Current.Id);
        Frame(8);
        Assert.True(IsShown);
    }

    /// <summary>The leader changes the raid while the player looks through his stash, so the player isn't ready any more. He must read it: otherwise, the two
    /// would wait for each other.</summary>
    [Fact]
    public void Who_looks_through_his_stash_hears_that_his_leader_has_changed_the_raid()
    {
        var lin = Join();
        var me = SocialManager.Instance!;
        var screens = UIManager.Instance!;
        Choose(lin, "desert", soloMode: true);
        me.Matchmaking.SetReadyStatus(true);
        Frame(8);
        screens.GetScreen(ScreenType.StashScreen)!.Show();
        Choose(lin, "desert", soloMode: false);
        Assert.False(me.Matchmaking.IsReady);
        Until(static () => Words().Contains("You aren't ready any more"), "The news");
        Scenes.Find<NotificationPopup>()!.OnTap();
        Frame(60);
        Assert.Equal((false, true), (screens.IsUIOpen(), IsShown));
        Assert.Equal("Next raid: Desert, with opponents", Banner);
    }

    [Fact]
    public void Who_comes_home_reads_what_his_leader_has_chosen_meanwhile()
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        Backend.Relay = new("local", "127.0.0.1", 9);
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        Frame(8);
        lin.SendPartyData(squad, PartyMessage.OpcodeForceMatchmakingStart, PartyBody.Write(new { MatchID = lin.Session!.UserId, playID = "desert", region = "eu" }));
        Frame(8);

        // No relay answers there. On a slow machine, the client would give up before the raid has begun, and go home.
        MultiplayerManager.Instance!.Client!.Disconnect();
        MultiplayerManager.Instance.ConnectToSessionGame("room", 1);
        Until(() => Q.IsPlaying, "The raid");
        Choose(lin, "rome", soloMode: false);
        MultiplayerManager.Instance.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Frame(60);
        Assert.Equal("Next raid: Rome, with opponents", Banner);
    }

    /// <summary>The player has pressed "Play" twice while the server was slow. The squad's page must not open in the raid, where it would take his controls
    /// away.</summary>
    [Fact]
    public void It_stays_closed_in_the_raid_of_who_has_pressed_play_twice_while_the_server_was_slow()
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        var silence = new TaskCompletionSource();
        Backend.Silence = silence.Task;
        for (var i = 0; i < 2; i++) MainThread.Post(static () => SocialManager.Instance!.Matchmaking.SetReadyStatus(true));
        Frame(4);
        silence.SetResult();
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me), "The raid");
        Frame(8);
        Assert.False(IsShown);
    }

    /// <summary>The page shows that a teammate is in a raid, even if he is no friend of the player.</summary>
    [Fact]
    public void A_mate_who_is_in_a_raid_isnt_only_called_not_ready()
    {
        StartAtHome();
        var lin = Backend.Enter("Lin");
        lin.JoinParty(SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => IsShown && SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        Assert.Equal("Not Ready", Line());
        lin.SetStatus("4");
        lin.SendPartyData(SocialManager.Instance.Squad.Current.Id, PartyMessage.OpcodeSetReadyStatus, $$"""{"userID":"{{lin.Session!.UserId}}","ready":false}""");
        Frame(8);
        Assert.Equal("In Raid", Line());
        lin.SetStatus("1");
        Frame(8);
        Assert.Equal("Not Ready", Line());

        static string Line() => Scenes.FindAll<SquadInfoDisplayer>().Single(static line => line.User.DisplayName == "Lin").Node.AllInChildren<Engine.Text>()
            .Select(static text => text.Value.Split('>')[^1]).Single(static words => words is "Not Ready" or "In Raid");
    }

    /// <summary>Escape presses buttons that close something, but never the one that sends a mate away.</summary>
    [Fact]
    public void A_leader_who_strikes_escape_at_home_keeps_his_mate()
    {
        StartAtHome();
        var (lin, isSentAway) = (Backend.Enter("Lin"), false);
        lin.PartyData += message => isSentAway |= message.OpCode == PartyMessage.OpcodeForceLeave;
        lin.JoinParty(SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => IsShown && SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        Until(static () => !UIManager.Instance!.IsCovered && !InitializationManager.Instance!.SplashCanvas.Active, "The sight of the yard");
        for (var times = 0; times < 3; times++)
        {
            Input.Keys.Add(Key.Escape);
            Frame(8);
            Input.Keys.Clear();
            Frame(30);
        }
        Assert.False(isSentAway);
    }

    /// <summary>A guest can leave the search's page with Escape. Otherwise, his leader could keep him there.</summary>
    [Fact]
    public void Who_follows_into_a_search_leaves_its_page_by_escape()
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        Until(static () => !UIManager.Instance!.IsCovered && !InitializationManager.Instance!.SplashCanvas.Active, "The sight of the yard");
        var raid = new { playID = GameManager.Instance!.PlayData.RaidId, region = "eu" };
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        Frame(8);
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingSearch, PartyBody.Write(raid));
        Frame(30);
        Assert.IsType<MatchIntroScreen>(UIManager.Instance!.GetVisibleScreen());
        Assert.DoesNotContain("Waiting for Lin…", Words());
        Frame(120, .1f);
        Assert.Contains("Waiting for Lin…", Words());
        Input.Keys.Add(Key.Escape);
        Frame(8);
        Input.Keys.Clear();
        Frame(30);
        Assert.Equal((false, false), (UIManager.Instance.GetScreen<MatchIntroScreen>()!.IsOpen, SocialManager.Instance.Matchmaking.IsReady));
    }

    /// <summary>A search ends in the same frame in which it begins. Its page must not open after that: it would never close.</summary>
    [Fact]
    public void A_search_that_ends_in_the_frame_in_which_it_begins_leaves_no_page_behind()
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        Frame(8);
        var raid = new { playID = GameManager.Instance!.PlayData.RaidId, region = "eu" };
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingSearch, PartyBody.Write(raid));
        lin.SendPartyData(squad, PartyMessage.OpcodeSentMatchmakingCancel, PartyBody.Write(new { automatic = false }));
        Frame(30);
        Assert.Equal((false, false), (UIManager.Instance!.GetScreen<MatchIntroScreen>()!.IsOpen, SocialManager.Instance.Matchmaking.IsReady));
    }

    /// <summary>A guest needs neither a keycard nor gold for his leader's raid, whether he could go there by himself or not.</summary>
    [Fact]
    public void Who_is_taken_along_needs_neither_a_key_card_nor_gold()
    {
        var (lin, me) = (Join(), SocialManager.Instance!);
        lin.SendPartyData(me.Squad.Current!.Id, PartyMessage.OpcodeSetSelectedRaid, PartyBody.Write(new { raidID = "rome", soloMode = false }));
        Frame(8);
        Assert.Contains(Choice(), static text => text.Value == "Your leader pays");
        lin.LeaveParty(me.Squad.Current.Id);
        Frame(8);
        Assert.DoesNotContain(Choice(), static text => text.Value == "Your leader pays");

        static IEnumerable<Engine.Text> Choice() => Scenes.Find<SelectedPlayDataDisplay>()!.Node.AllInChildren<Engine.Text>();
    }

    /// <summary>The leader's game has crashed, and the player leads the squad now. He must not be ready any more: the next player who joins and is ready would
    /// begin a raid that he doesn't expect.</summary>
    [Fact]
    public void Who_was_ready_for_a_leader_whose_game_has_crashed_isnt_ready_to_lead()
    {
        var (lin, me) = (Join(), SocialManager.Instance!);
        me.Matchmaking.SetReadyStatus(true);
        Frame(8);
        Assert.True(me.Matchmaking.IsReady);
        lin.LeaveParty(me.Squad.Current!.Id);
        Frame(8);
        Assert.Equal((true, false), (me.Squad.IsLeader, me.Matchmaking.IsReady));
    }

    [Fact]
    public void A_double_click_on_ready_makes_ready_and_a_later_one_takes_it_back()
    {
        Join();
        var (hud, me) = (HUDManager.Instance!, SocialManager.Instance!.Matchmaking);
        hud.ToggleReadyButton();    // the first time, this only shows how a raid goes
        hud.SetOut();
        Frame(8);
        hud.ToggleReadyButton();
        Frame(8);
        Assert.True(me.IsReady);
        Frame(40);
        hud.ToggleReadyButton();
        Frame(8);
        hud.ToggleReadyButton();
        Frame(8);
        Assert.False(me.IsReady);
    }

    /// <summary>The player was ready in his last squad. When he joins another one, the check mark must vanish from his "Ready" button: otherwise, he would feel
    /// ready, and his new leader would wait for him.</summary>
    [Fact]
    public void Who_was_ready_in_his_last_squad_isnt_told_that_he_is_in_the_next()
    {
        var (lin, me) = (Join(), SocialManager.Instance!);
        Choose(lin, "desert", soloMode: false);
        me.Matchmaking.SetReadyStatus(true);
        Frame(8);
        Assert.True(IsTicked());

        var mara = Backend.Enter("Mara");
        var squad = OpenSquad(mara);
        MainThread.Post(() => MainThread.Forget(me.Squad.JoinSquad(squad.Id), "Joining"));
        Until(() => me.Squad.Current?.Id == squad.Id && me.Squad.Members.Count > 1, "The other squad");
        Choose(mara, "desert", soloMode: false);
        Assert.Equal((false, false), (me.Matchmaking.IsReady, IsTicked()));

        static bool IsTicked() => Scenes.FindAll<JuicyButton>().Any(static button => button is { Caption: "Ready", Icon: Engine.Themes.Icon.Check });
    }

    /// <summary>A new player's first raid is an easier one, if he plays alone. It has only one place for each team, so a mate would land there as an
    /// opponent.</summary>
    [Theory]
    [InlineData(true, "desert")]
    [InlineData(false, "desert_FTUE")]
    public void A_newcomer_plays_the_easier_first_raid_only_when_he_is_alone(bool hasMate, string raid)
    {
        var lin = Join();
        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving"));
        Frame(8);
        if (hasMate) lin.JoinParty(SocialManager.Instance!.Squad.Current!.Id);
        Frame(8);
        UIManager.Instance!.GetScreen<HelperScreen>()!.ContinueFTUE();
        Assert.Equal(raid, GameManager.Instance!.PlayData.RaidId);
    }

    [Theory]
    [InlineData("desert_FTUE")]
    [InlineData("arena")]    // which only testers choose
    public void A_raid_that_nobody_finds_in_the_list_goes_with_the_leader(string raid)
    {
        var (lin, game) = (Join(), GameManager.Instance!);
        Choose(lin, raid, soloMode: false);
        Assert.Equal(raid, game.PlayData.RaidId);
        lin.LeaveParty(SocialManager.Instance!.Squad.Current!.Id);
        Frame(8);
        Assert.Equal("desert", game.PlayData.RaidId);
    }

    [Fact]
    public void Nobody_is_left_alone_with_a_map_that_only_his_leader_can_play()
    {
        var (lin, game) = (Join(), GameManager.Instance!);
        lin.SendPartyData(SocialManager.Instance!.Squad.Current!.Id, PartyMessage.OpcodeSetSelectedRaid, PartyBody.Write(new { raidID = "rome", soloMode = false }));
        Frame(8);
        Assert.Equal(("rome", true), (game.PlayData.RaidId, game.IsCurrentWorldLocked()));

        // The player has carried a keycard out of his leader's raid. It opens the next map for him, but doesn't choose it.
        game.EndSearch(hasKeyCard: true);
        Assert.False(game.IsWorldLock("constru"));

        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving"));
        Frame(8);
        Assert.Equal("desert", game.PlayData.RaidId);
    }

    [Theory]
    [InlineData("rome")]
    [InlineData("desert_FTUE")]
    [InlineData("arena")]
    public void Nor_whoever_has_lost_his_leader_in_the_raid_there(string raid)
    {
        var (lin, squad) = (Join(), SocialManager.Instance!.Squad.Current!.Id);
        Backend.Relay = new("local", "127.0.0.1", 9);
        lin.SendPartyData(squad, PartyMessage.OpcodeSetSelectedRaid, PartyBody.Write(new { raidID = raid, soloMode = false }));
        Frame(8);
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        Frame(8);
        lin.SendPartyData(squad, PartyMessage.OpcodeForceMatchmakingStart, PartyBody.Write(new { MatchID = lin.Session!.UserId, playID = raid, region = "eu", duration = 1f }));
        Frame(8);
        Assert.True(SocialManager.Instance.Matchmaking.IsInMatchOrFakeMatch);
        MultiplayerManager.Instance!.ConnectToSessionGame("room", 1);
        Until(() => Q.IsPlaying, "The raid");
        lin.LeaveParty(squad);
        Frame(8);
        MultiplayerManager.Instance.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Assert.Equal("desert", GameManager.Instance!.PlayData.RaidId);
    }

    [Fact]
    public void A_tester_can_play_one_match_after_the_other()
    {
        StartRaid("arena");
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Frame(8);
        Assert.Equal("arena", GameManager.Instance!.PlayData.RaidId);
    }

    [Fact]
    public void Friends_are_told_of_a_raid_that_the_player_plays_alone()
    {
        StartRaid();
        Frame(8);
        Assert.Equal(SocialManager.PlayerStatusCode.InRaid, SocialManager.Instance!.Status);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Frame(8);
        Assert.Equal(SocialManager.PlayerStatusCode.Online, SocialManager.Instance.Status);
    }

    [Fact]
    public void At_home_it_says_who_leads()
    {
        StartAtHome();
        Frame(20);
        Assert.Contains("<color=green>Leader", Words());
    }

    [Fact]
    public void Who_comes_home_while_the_server_is_away_can_set_out_again()
    {
        StartRaid();
        Frame(8);
        Backend.Failures["SetStatus"] = new BackendUnreachableException("The connection to the server broke.");
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        StartRaid();
    }

    [Fact]
    public void Who_waits_for_whom_is_said_beside_the_button()
    {
        var (lin, me) = (Join(), SocialManager.Instance!);
        Say(player: true, leader: false);
        Assert.Equal("Waiting for your squad", Waiting());
        Say(player: true, leader: true);
        Assert.Null(Waiting());
        Say(player: false, leader: null);
        Assert.Equal("Your squad is waiting for you", Waiting());

        void Say(bool player, bool? leader)
        {
            me.Matchmaking.SetReadyStatus(player);
            Frame(8);
            if (leader is { } isReady)
                lin.SendPartyData(me.Squad.Current!.Id, PartyMessage.OpcodeSetReadyStatus, PartyBody.Write(new { userID = lin.Session!.UserId, ready = isReady }));
            Frame(8);
        }

        static string? Waiting() => Words().SingleOrDefault(static text => text.Contains("waiting", StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>The leader has pressed "Play", but the player isn't ready. He must read it: otherwise, the two would wait for each other.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_isn_t_ready_reads_that_his_leader_has_pressed_Play(bool isInStash)
    {
        var lin = Join();
        if (isInStash) UIManager.Instance!.GetScreen(ScreenType.StashScreen)!.Show();
        lin.SendPartyData(SocialManager.Instance!.Squad.Current!.Id, PartyMessage.OpcodeSetReadyStatus, PartyBody.Write(new { userID = lin.Session!.UserId, ready = true }));
        Until(static () => Words().Contains("Your squad is waiting for you"), "The news");
    }

    /// <summary>The player leads, and has pressed "Play" before Lin was ready. When he is ready, she has to press it again, and must not count as ready until
    /// then: otherwise, he would read that all are ready, and neither would set out.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_leads_tells_the_squad_that_she_waits_and_sets_out_only_with_her_next_press(bool isInStash)
    {
        StartAtHome();
        var lin = Backend.Enter("Lin");
        var me = SocialManager.Instance!;
        var isWaiting = false;
        lin.PartyData += data =>
        {
            if (data.OpCode == PartyMessage.OpcodeSetReadyStatus)
                isWaiting = System.Text.Encoding.UTF8.GetString(data.Data).Contains("\"ready\":true", StringComparison.Ordinal);
        };
        lin.JoinParty(me.Squad.Current!.Id);
        lin.SetStatus("1");
        Until(() => me.Squad.Members.Count > 1, "The squad");
        HUDManager.Instance!.TryDeploy(forcing: true);
        Frame(8);
        Assert.True(isWaiting);
        Assert.Contains("Your squad isn't ready yet", Words());
        if (isInStash) UIManager.Instance!.GetScreen(ScreenType.StashScreen)!.Show();
        lin.SendPartyData(me.Squad.Current.Id, PartyMessage.OpcodeSetReadyStatus, PartyBody.Write(new { userID = lin.Session!.UserId, ready = true }));
        Until(() => Words().Contains("Your squad is ready") && !isWaiting, "The answer");
        Assert.DoesNotContain("Your squad isn't ready yet", Words());
        Assert.Equal((false, false), (me.Matchmaking.IsReady, me.Matchmaking.IsInMatchmaking));
    }

    /// <summary>The player leads, but has no weapon and so can't set out. Her teammate must not be called.</summary>
    [Fact]
    public void Whoever_leads_without_a_weapon_hears_of_that_and_calls_nobody()
    {
        StartAtHome();
        var lin = Backend.Enter("Lin");
        var me = SocialManager.Instance!;
        var isCalled = false;
        lin.PartyData += data => isCalled |= data.OpCode == PartyMessage.OpcodeSetReadyStatus;
        lin.JoinParty(me.Squad.Current!.Id);
        lin.SetStatus("1");
        PlayerDataManager.Instance!.Stash.AddInventoryItems([ItemConfigs.Make(GameAssets.Find<ItemConfig>("rifle"))]);
        MultiplayerManager.Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Weapon });
        Until(() => me is { Squad.Members.Count: > 1, Matchmaking.IsUnarmed: true }, "A squad whose leader has empty hands");
        HUDManager.Instance!.TryDeploy();
        Frame(8);
        Assert.Equal((true, false), (Words().Contains("There is one in your stash"), isCalled));
    }

    [Theory]
    [InlineData("JOIN!", 2, false)]
    [InlineData("DECLINE", 1, false)]
    [InlineData("DECLINE", 1, true)]
    public void An_invitation_is_shown_and_answered_once(string answer, int members, bool cameInRaid)
    {
        if (cameInRaid) StartRaid();
        else StartAtHome();
        var (lin, squad) = EnterLin();
        lin.Call(Procedure.RpcInvitePlayerToPlay,
            JsonSerializer.Serialize(new { playerId = SocialManager.Instance!.Account.Id, partyId = squad.Id, playID = "rome", version = Device.Version }));
        Frame(30);
        if (cameInRaid)
        {
            Assert.Equal(0, Questions());
            MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
            Until(static () => UIManager.Instance!.GetScreen<DialogScreen>()!.IsOpen, "The question");
            Frame(30);
        }
        Assert.Equal(1, Questions());
        Press(answer);
        Frame(60);
        Assert.Equal((0, members), (Questions(), SocialManager.Instance.Squad.Members.Count));

        static int Questions() => Scenes.FindAll<Button>().Count(static button => button.Caption is "Accept" or "JOIN!");
    }

    /// <summary>The player can answer an invitation on a banner, too, if another dialog has taken the place of the question. After that, he must not be asked
    /// again.</summary>
    [Theory]
    [InlineData("Accept")]
    [InlineData("No")]
    public void Who_has_answered_on_the_banner_is_not_asked_again(string answer)
    {
        StartAtHome();
        var (lin, squad) = EnterLin();
        lin.Call(Procedure.RpcInvitePlayerToPlay,
            JsonSerializer.Serialize(new { playerId = SocialManager.Instance!.Account.Id, partyId = squad.Id, playID = "rome", version = Device.Version }));
        Frame(30);
        UIManager.Instance!.HideAll();
        Frame(30);
        Press(answer);
        Frame(60);
        UIManager.Instance.HideAll();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome && !UIManager.Instance.IsCovered, "The way home");
        Frame(8);
        Assert.False(UIManager.Instance.GetScreen<DialogScreen>()!.IsOpen);
    }

    [Theory]
    [InlineData("outfit_3", "smg", "outfit_3", "smg")]
    [InlineData("from a newer game", "smg", "outfit_2", "smg")]
    [InlineData("smg", "", null, null)]    // A weapon is no outfit.
    public void A_place_in_the_yard_shows_what_its_member_wears(string outfit, string weapon, string? shownOutfit, string? shownWeapon)
    {
        var lin = Join();
        Wear("outfit_2", "pistol");
        var place = Scenes.Find<SquadLobbyPreview>()!.SquadMemberPreviews[0];
        Wear(outfit, weapon);
        var figure = place.PlayerView.CharacterView;
        Assert.Equal((shownOutfit, shownWeapon), (figure.OutfitView?.ItemConfig?.ItemId, figure.WeaponView?.ItemConfig?.ItemId));

        // An update that names only some of a member's looks leaves the others as they were.
        place.SetPreview("", "Mara", 7, SquadMemberPreview.Status.PlayerFound, "outfit_5", "", new() { SkinToneIndex = 3 });
        Assert.Equal(("outfit_5", shownWeapon, 3), (figure.OutfitView?.ItemConfig?.ItemId, figure.WeaponView?.ItemConfig?.ItemId, figure.SkinToneIndex));

        void Wear(string outfitId, string weaponId)
        {
            lin.SendPartyData(SocialManager.Instance!.Squad.Current!.Id, PartyMessage.OpcodeLoadoutChanged,
                PartyBody.Write(new SquadMemberLoadout { UserId = lin.Session!.UserId, OutfitId = outfitId, WeaponId = weaponId }));
            Frame(4);
        }
    }

    [Theory]
    [InlineData(SquadMemberPreview.Status.PendingInvite, true)]
    [InlineData(SquadMemberPreview.Status.PlayerFound, false)]
    public void A_name_in_the_yard_leads_to_friends_while_its_place_waits_for_somebody(SquadMemberPreview.Status status, bool leads)
    {
        StartAtHome();
        var place = Scenes.Find<SquadLobbyPreview>()!.SquadMemberPreviews[0];
        place.SetStatus(status);
        Until(static () => !InitializationManager.Instance!.SplashCanvas.Active, "The sight of the yard");

        // Names stand on the middle of their canvas.
        var name = CameraManager.Instance!.GameCamera.ToViewport(place.Node.AllInChildren<Canvas>().Single().Node.Position);
        (Input.Mouse, Input.LeftButton) = (new Vector2(name.X, name.Y) * Device.Window + new Vector2(0, 20), true);
        Frame();
        Input.LeftButton = false;
        Frame(20);
        var friends = UIManager.Instance!.GetScreen<SocialScreen>()!;
        Assert.Equal((leads, leads ? "prep" : null), (friends.IsOpen, friends.Context));
    }

    /// <summary>The text of the banner at home. Null: it hangs out of sight.</summary>
    private static string? Banner => Scenes.Find<MatchmakingStatusWidget>()!.Node.AllInChildren<Engine.Text>().Select(static text => text.Value).FirstOrDefault();

    private void Choose(FakeClient leader, string raidId, bool soloMode)
    {
        leader.SendPartyData(SocialManager.Instance!.Squad.Current!.Id, PartyMessage.OpcodeSetSelectedRaid, PartyBody.Write(new { raidID = raidId, soloMode }));
        Frame(8);
    }
}
