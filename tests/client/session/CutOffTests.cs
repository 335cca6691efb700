using System.Reflection;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// What becomes of a player's things, and what he is told, when his line or his program ends in a raid or beside its end.
public sealed class CutOffTests : CableTest
{
    static readonly PlayData desert = GameAssets.Find<PlayData>("mode_desert_ftue");
    static readonly PropertyInfo TimerRaid = typeof(PlayData).GetProperty(nameof(PlayData.TimerRaid))!;

    readonly object? usualTimer = TimerRaid.GetValue(desert);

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
        Truth.Heap.List(Truth.Ref<Inventory>(me).InventoryItems).Add(ItemConfigs.Make(GameAssets.Find<ItemConfig>("ring")));
        Truth.Ref<PlayerLink>(me).Gold = 70;
        UntilTheRelay(() => Q.FV.Ref<PlayerLink>(me).Gold == 70);
        Cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        if (lost == "game")
        {
            InitializationManager.Instance!.ReloadGame();
            UntilTheRelay(() => !Asks("Back to your raid"));
            UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));
        }
        UntilTheRelay(() => Stranger!.Raid!.Game!.Verified.IsDead(me));
        Cable.IsOut = false;
        Press("Back to your raid");
        var page = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() =>
        {
            // Time has killed him, and has no name.
            if (Truth.IsDead(me)) Truth.Ref<PlayerCharacter>(me).LastDamageSource = rival;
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
        Cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
        Assert.True(Asks("Give it up"));
        InitializationManager.Instance!.ReloadGame();
        UntilTheRelay(() => !Asks("Back to your raid"));
        UntilTheRelay(() => IsAtHome && Asks("Back to your raid"));
        var since = Stranger!.Raid!.Game!.Verified.Number;
        Assert.Equal(2, Stranger.Raid.Game.Verified.Count<PlayerLink>());

        // Players press Escape to get rid of a dialog.
        Cable.IsOut = false;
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

    /// However he comes home from a raid in which nobody else was left, or to which nobody had ever come.
    [Theory]
    [InlineData("loads", "game", "See what is left")]
    [InlineData("loads", "game", "Give it up")]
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
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: moment == "plays" ? 1 : 2);
        UntilTheRelay(() => moment switch
        {
            "loads" => OpenRaid.Current is { HasCharacter: true },
            "plays" => HasBegun,
            _ => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me),
        });
        if (moment != "loads") Frame(2);
        Cable.IsOut = true;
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
            Cable.IsOut = false;
        }

        if (answer != "")
        {
            UntilTheRelay(() => Asks(answer));
            Press(answer);
        }
        Cable.IsOut = false;
        UntilToldAtHome(moment == "plays" ? $"Nobody else was in it. {RaidEndManager.KitIsBack}" : $"It hadn't begun for you. {RaidEndManager.KitIsWorn}");
        Frame(5);
        Assert.Equal((things, 0), (Things(), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed));
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// His line may be dead, and nobody knows it yet: his character would still have all that, and others could take it.
    [Theory]
    [InlineData("leaves", false)]
    [InlineData("leaves", true)]
    [InlineData("closes the game", false)]
    [InlineData("closes the game", true)]
    public void Who_goes_before_his_raid_begins_has_his_things_only_when_the_relay_has_heard_it(string way, bool isLineDead)
    {
        var things = WaitBesideStranger();
        var (me, others) = (Q.Me, Stranger!.Raid!.Game!);

        Cable.IsOut = isLineDead;
        if (way == "leaves") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        else CloseWindow();
        Stranger.IsReady = true;
        UntilTheRelay(() => IsAtHome && others.Verified.Global.Playing);

        // Long enough to take something.
        var begun = others.Verified.Number;
        UntilTheRelay(() => others.Verified.Number > begun + 120);
        Assert.Equal((isLineDead, !isLineDead), (others.Verified.Exists(me), Things() == things));

        Cable.IsOut = false;
        if (way == "leaves" && !isLineDead) Assert.False(UIManager.Instance!.GetScreen<DialogScreen>()!.IsOpen);
        else UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal((!isLineDead, isLineDead ? 1 : 0), (Things() == things, LoadoutRetrievalManager.Instance!.Loadouts.All.Count()));
    }

    /// His line had a break, so the relay can't know what he has seen. The next day it knows nothing at all.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_loses_anything_in_a_raid_that_has_begun_for_nobody(bool isNextDay)
    {
        var things = WaitBesideStranger();
        Cable.IsOut = true;
        Pass(120);
        CloseWindow();
        if (isNextDay) LosePlace();
        Cable.IsOut = false;
        UntilToldAtHome($"It hadn't begun for you. {RaidEndManager.KitIsWorn}");
        Frame(5);
        Assert.Equal(things, Things());

        void Pass(int frames) => UntilTheRelay(() => frames-- == 0);
    }

    /// The dead and those aboard may look on, and can take nothing.
    [Theory]
    [InlineData("dead", true)]
    [InlineData("aboard", true)]
    [InlineData("alive", false)]
    public void Only_company_that_could_take_something_costs_him_his_things(string other, bool isBack)
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        BeginBesideStranger();
        var (me, rival) = (Q.Me, Q.Players.Single(static player => GameManager.Instance!.GetName(player) == "Wim_"));

        Truth.Ref<Health>(me).DamageReducedToOne = true;
        if (other == "dead") (Truth.Ref<Health>(rival).CurrentValue, Truth.Ref<Health>(rival).IsDead) = (0, true);
        if (other == "aboard") Truth.Ref<PlayerCharacter>(rival).Extracted = true;
        var later = Q.FV.Number + 10 * 60;
        UntilTheRelay(() => Q.FV.Number > later);
        Cable.IsOut = true;
        UntilTheRelay(() => Asks("Give it up"));
        Cable.IsOut = false;
        Press("Give it up");
        UntilToldAtHome("Your raid is over");
        Assert.Equal(isBack, Things() == things);
        Assert.Equal(isBack ? 0 : 1, LoadoutRetrievalManager.Instance!.Loadouts.All.Count());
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
        SocialManager.Instance!.Choice.SelectRaid("scifi");
        MeetAt(Cable.Port);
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

            // Only the relay knows that he has lost nothing.
            Cable.IsOut = false;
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
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => HasBegun);
        var me = Q.Me;
        Cable.IsOut = true;
        Stranger = new(Port) { IsReady = true };
        UntilTheRelay(() => Asks("Give it up") && Stranger.Raid?.Game is { } game && game.Verified.Global.Playing && game.Verified.IsDead(me));
        if (isOver)
        {
            Stranger.Leave();
            Stranger = null;
            AwaitMinute();
            if (answer == "Give it up") AskInVain();
        }

        Cable.IsOut = false;
        Press(answer);
        UntilToldAtHome("Your raid is over");
        Assert.DoesNotContain(Words(), static words => words.Contains(RaidEndManager.KitIsBack, StringComparison.Ordinal));
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Fact]
    public void Who_reads_how_his_raid_has_ended_needs_no_line_for_it()
    {
        StartAtHome();
        EndSoon(BeginAlone);
        var result = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        UntilTheRelay(() => result.IsOpen);
        Cable.IsOut = true;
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

        static bool Says(string words) => Words().Any(line => line.StartsWith(words, StringComparison.Ordinal));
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
    [Theory]
    [InlineData("falls")]
    [InlineData("server is shut down")]
    public void Whose_raid_has_ended_can_come_back_until_that_is_saved(string how)
    {
        StartAtHome();
        if (how == "falls") EndSoon(BeginAlone);
        else BeginAlone();
        bool? couldReturn = null;
        SaveManager.OnSave.Subscribe(RaidEndManager.Instance!, _ =>
        {
            if (RaidEndManager.Instance is { IsOver: true }) couldReturn ??= MultiplayerManager.Instance!.CanReturn;
        });
        if (how != "falls") EndRelay();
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
        Assert.Equal((false, false, 1),
            (MultiplayerManager.Instance!.CanReturn, Asks("Back to your raid"), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed));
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

        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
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
        Cable.IsOut = false;
        if (answer != "") Press(answer);
        UntilTheRelay(() => moment == "is aboard" && !isAlone ? UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!.IsOpen : answer == "Back to your raid" ? HasBegun : IsAtHome);
        UntilTheRelay(() => MultiplayerManager.Instance is { IsGivingUp: false });
        Frame(2);
        var statistics = PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics;
        Assert.Equal((weapons, played, completed), (Owned() - before + 1, statistics.RaidPlayed, statistics.RaidCompleted));

        int Owned() => PlayerDataManager.Instance!.Stash.Items.Concat(PlayerDataManager.Instance.LoadoutInfo.Items).Count(item => item.Config == weapon);
    }

    /// A raid whose time is up kills whoever is still there. Who comes back to it finds the same rules.
    static void EndSoon(Action begin)
    {
        TimerRaid.SetValue(desert, 12);
        begin();
    }

    /// The relay has to know how things stand before he gets on.
    void FlyOut()
    {
        var exit = EntityHandle.None;
        foreach (var way in Q.FV.Each<Extraction>())
            if (Q.FV.Ref<Extraction>(way).TeamID == Q.FV.Ref<PlayerLink>(Q.Me).TeamID) exit = way;
        Truth.Ref<Health>(Q.Me).DamageReducedToOne = true;

        // Whoever comes back in the first minute would step a raid in which nobody was moved.
        UntilTheRelay(() => !MultiplayerManager.Instance!.IsOnline() || Q.FV.Number > 33 * 60);
        ref var zone = ref Truth.Ref<Extraction>(exit);
        (zone.State, zone.DelayBeforeLeaving) = (ExtractionState.READY, 0);
        Truth.Place(Q.Me, Truth.Ref<Transform3D>(exit).Position, FixedQuaternion.Identity);
        var later = Q.FV.Number + (MultiplayerManager.Instance!.IsOnline() ? 28 : 1) * 60;
        UntilTheRelay(() => Q.FV.Number > later);
        MultiplayerManager.Send(new TriggerExtractionCommand { ExtractionEntity = exit });
        UntilTheRelay(() => UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!.IsOpen);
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

    public override void Dispose()
    {
        TimerRaid.SetValue(desert, usualTimer);
        base.Dispose();
    }

    /// And starts the game again.
    void CloseWindow()
    {
        Engine.Engine.Close();
        InitializationManager.Instance!.ReloadGame(save: false);
        while (RaidEndManager.Instance != null) Frame();
    }
}
