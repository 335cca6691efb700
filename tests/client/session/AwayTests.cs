using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>A player is away while his raid goes on or ends: no item exists twice, and none vanishes without a message.</summary>
public sealed class AwayTests : CableTest
{
    private static Belongings Belongings => PlayerDataManager.Instance!.Belongings;

    /// <summary>The player has lent his gun to a stranger, who has gone home with it.</summary>
    [Theory]
    [InlineData("leaves by the menu", false, 1)]
    [InlineData("loses his line", true, 0)]
    [InlineData("is killed with his program", true, 0)]
    [InlineData("stays away", true, 0)]
    public void What_somebody_else_has_carried_out_is_not_there_twice(string way, bool keepsRest, int lost)
    {
        StartAtHome();
        TakeUp("smg");
        MultiplayerManager.Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>("plate")) });
        Frame(5);
        BeginBesideStranger();
        Truth.Ref<WeaponSlot>(Q.Me).WeaponInventoryItem = default;
        Pass(3);
        Stranger!.Leave();
        Stranger = null;
        Pass(3);
        if (way == "leaves by the menu")
        {
            Assert.True(RaidEndManager.Instance!.LeavingCosts);
            MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        }
        else if (way == "is killed with his program") Kill(Save);
        else Cable.IsOut = true;
        if (way == "stays away") Pass(90);
        if (way != "leaves by the menu")
        {
            UntilTheRelay(static () => Asks("Give it up") || IsAtHome);
            Cable.IsOut = false;
            UntilTheRelay(static () => Asks("Give it up") || Belongings.Raids.Count == 0);
            if (Asks("Give it up")) Press("Give it up");
        }

        UntilTheRelay(static () => IsAtHome && Belongings.Raids.Count == 0);
        Frame(5);
        Assert.Equal((false, keepsRest, lost), (Things().Contains("smg"), Things().Contains("plate"), Belongings.LostLoadouts.All.Count));
    }

    /// <summary>The raid's server never answers again, like a friend's computer that is off or has another address the next day.</summary>
    [Fact]
    public void Whose_server_never_answers_reads_where_his_things_are_and_has_them_when_no_raid_can_go_on_any_more()
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        BeginBesideStranger();
        Pass(3);
        Kill(Save);
        UntilTheRelay(static () => IsAtHome);
        Pass(30);
        var screens = UIManager.Instance!;
        screens.ShowPopup<LoadoutRetrievalScreen>();
        Frame(5);
        Assert.Contains(Scenes.FindAll<JuicyButton>(), static button => button.Caption.StartsWith("Settled by ", StringComparison.Ordinal));
        screens.HideAll();
        Assert.DoesNotContain("smg", Things());
        Assert.Contains("Your gear is still in a raid", Words());

        Belongings.Raids.Single().HeardAt -= TimeSpan.FromMinutes(16);
        UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal((things, 0), (Things(), Belongings.LostLoadouts.All.Count));
        Assert.False(SocialManager.Instance!.Matchmaking.IsUnarmed);
    }

    /// <summary>The servers of three raids are gone for good when the player starts the game the next day.</summary>
    [Fact]
    public void Who_has_several_raids_on_silent_servers_waits_no_longer_than_for_one()
    {
        StartAtHome();
        Cable.IsOut = true;
        foreach (var room in (string[])["first", "second", "third"])
        {
            var place = new ReconnectInformation("Wim", Guid.NewGuid(), "127.0.0.1", Cable.Port, "1", room);
            Belongings.SetOut("mode_desert_ftue", place.Write(), TimerManager.Time.GetLocalNow().DateTime.AddDays(-1));
        }
        Pass(100);
        Assert.Empty(Belongings.Raids);
    }

    /// <summary>The player's machine sleeps for a night before the relay could tell what the raid has left him. The night must not count as the relay's
    /// silence: otherwise, the raid would be called off, and he would lose what he had found.</summary>
    [Fact]
    public void Whose_machine_sleeps_for_a_night_still_has_what_he_was_flown_out_with()
    {
        BeginBesideStranger();
        var me = Q.Me;
        Pass(3);
        BreakConnection();
        Truth.Heap.List(Truth.Ref<Inventory>(me).InventoryItems).Add(ItemConfigs.Make(GameAssets.Find<ItemConfig>("rifle")));
        Truth.Ref<PlayerCharacter>(me).Extracted = true;
        Pass(20);
        TurnClock(TimeSpan.FromHours(10));
        Pass(5);
        Cable.IsOut = false;
        UntilTheRelay(static () => Belongings.Raids.Count == 0);
        Frame(5);
        Assert.Contains("rifle", Things());
    }

    [Fact]
    public void Who_is_struck_down_on_his_way_back_reads_what_he_has_lost()
    {
        BeginBesideStranger();
        var me = Q.Me;
        Truth.Ref<PlayerLink>(me).Gold = 70;
        Pass(3);
        BreakConnection();
        Cable.IsOut = false;
        UntilTheRelay(static () => Asks("Back to your raid"));
        Truth.Ref<Health>(me) = Truth.Ref<Health>(me) with { CurrentValue = 0, IsDead = true };
        Press("Back to your raid");
        var page = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() => page.IsOpen);
        Assert.Equal(70, page.ScreenLoot.Gold);
    }

    /// <summary>The raid was on "rome", and the player has chosen another map at home since then.</summary>
    [Fact]
    public void A_keycard_that_was_carried_out_meanwhile_opens_the_map_behind_its_own()
    {
        StartAtHome();
        GameManager.Instance!.UnlockWorld("rome");
        MeetAt(Cable.Port);
        BeginBesideStranger("rome");
        var me = Q.Me;
        Pass(3);
        Kill(Save);
        Truth.Heap.List(Truth.Ref<Inventory>(me).InventoryItems).Add(ItemConfigs.Make(GameAssets.Find<ItemConfig>("keycard")));
        Truth.Ref<PlayerLink>(me).Gold = 70;
        Truth.Ref<PlayerCharacter>(me).Extracted = true;
        UntilTheRelay(static () => IsAtHome);
        SocialManager.Instance!.Choice.SelectRaid("desert");
        var raids = GameManager.Instance.PlayDataInfo.AvailablePlayData;
        var next = raids[Array.FindIndex(raids, static raid => raid.RaidId == "rome") + 1].RaidId;
        Assert.True(GameManager.Instance.IsWorldLock(next));
        Pass(5);
        Cable.IsOut = false;
        var page = UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!;
        UntilTheRelay(() => page.IsOpen);
        Frame(5);
        Assert.Equal((false, 70), (GameManager.Instance.IsWorldLock(next), page.ScreenLoot.Gold));
    }

    [Fact]
    public void Who_has_left_the_waiting_room_and_come_again_can_still_fall_while_he_is_away()
    {
        WaitBesideStranger();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        UntilTheRelay(static () => IsAtHome);
        Stranger!.IsReady = true;
        Join(players: 2);
        UntilTheRelay(static () => HasBegun);
        var me = Q.Me;
        BreakConnection();
        Truth.Ref<Health>(me) = Truth.Ref<Health>(me) with { CurrentValue = 0, IsDead = true };
        Pass(3);
        Cable.IsOut = false;
        UntilTheRelay(static () => IsAtHome && Belongings.Raids.Count == 0);
        Assert.Single(Belongings.LostLoadouts.All);

        // While he reads the raid's end, nothing of the headquarters shows between its words.
        var page = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() => page.IsOpen);
        Assert.Equal(0, HUDManager.Instance!.InLobbyHUD.Alpha);
        page.Disconnect();
        UntilTheRelay(() => IsAtHome && !page.IsOpen);
        Assert.Equal((1, true), (HUDManager.Instance.InLobbyHUD.Alpha, HUDManager.Instance.InLobbyHUD.Interactable));
    }

    [Fact]
    public void Who_tries_in_vain_to_get_back_can_still_give_it_up()
    {
        StartAtHome();
        BeginBesideStranger();
        Pass(3);
        BreakConnection();
        for (var i = 0; i < 2; i++)
        {
            Cable.IsOut = false;
            UntilTheRelay(static () => Asks("Back to your raid"));
            Cable.IsOut = true;
            Press("Back to your raid");
            UntilTheRelay(static () => UIManager.Instance is { LoadingScreen.Active: true });
            UntilTheRelay(static () => UIManager.Instance is { LoadingScreen.Active: false });
        }

        Answer("Give it up");
        UntilTheRelay(static () => IsAtHome && UIManager.Instance is { LoadingScreen.Active: false });
    }

    [Fact]
    public void Whose_program_ended_in_a_raid_alone_can_set_out_again_at_once()
    {
        StartAtHome();
        TakeUp("smg");
        MultiplayerManager.Instance!.ConnectToSessionGame("", 1);
        UntilTheRelay(() => HasBegun);
        Frame(5);
        Kill(Save);
        UntilTheRelay(static () => IsAtHome);
        Frame(10);
        Assert.Contains("smg", Things());
        Assert.False(SocialManager.Instance!.Matchmaking.IsUnarmed);
        UntilTheRelay(static () => SocialManager.Instance.Squad.Members is [{ Loadout.WeaponId: "smg" }]);
    }

    /// <summary>A player who ends the game in his first lesson starts it over, however often he does so: nothing else teaches him to walk and shoot.</summary>
    [Fact]
    public void Who_ends_the_game_in_his_first_lesson_begins_it_anew()
    {
        Prefs.Set("avoid_ftue", 0);
        Scenes.Load(GameScenes.Start);
        for (var i = 0; i < 3; i++)
        {
            if (i > 0) Kill(Save);
            UntilTheRelay(static () => HasBegun || IsAtHome);
            Assert.Equal(PlayData.Intro, GameManager.Instance!.PlayData.RaidId);
            Assert.False(new LoadoutInfo(Q.Me, Q.FV).Weapon.IsNull());
            Frame(5);
        }

        Assert.Single(Belongings.Raids);
    }
}
