using System.Reflection;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>What becomes of a player's items, and what he is shown, when his connection or his program ends during a raid or near its end.</summary>
public sealed class CutOffTests : CableTest
{
    private static readonly PlayData Desert = GameAssets.Find<PlayData>("mode_desert_ftue");
    private static readonly PropertyInfo TimerRaid = typeof(PlayData).GetProperty(nameof(PlayData.TimerRaid))!;

    private readonly object? _usualTimer = TimerRaid.GetValue(Desert);

    /// <summary>The player's character stays in the raid, for everybody to hit. After a restart the game no longer knows what he had found.</summary>
    [Theory]
    [InlineData("line", 2, 70, "Beaten by Wim_")]
    [InlineData("game", 1, 0, "Beaten by Wim_")]
    public void Whose_character_was_killed_meanwhile_is_told_what_he_has_lost(string lost, int items, int gold, string killer)
    {
        StartAtHome();
        MultiplayerManager.Send(new AddNewInventoryItemCommand { Owner = Q.Me, InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>("smg")) });
        Frame(5);
        BeginBesideStranger();
        var me = Q.Me;
        var rival = Q.Players.Single(player => GameManager.Instance!.GetName(player) == "Wim_");
        Truth.Heap.List(Truth.Ref<Inventory>(me).InventoryItems).Add(ItemConfigs.Make(GameAssets.Find<ItemConfig>("ring")));
        Truth.Ref<PlayerLink>(me).Gold = 70;
        UntilTheRelay(() => Q.FV.Ref<PlayerLink>(me).Gold == 70);
        if (lost == "game") Kill(Save);
        else BreakConnection();
        Truth.Ref<PlayerCharacter>(me).LastDamageSource = rival;
        Truth.Ref<Health>(me).CurrentValue = 0;
        Truth.Ref<Health>(me).IsDead = true;
        Pass(1);
        Cable.IsOut = false;
        var page = UIManager.Instance?.GetScreen<HUDGameOver>();
        UntilTheRelay(() => (page = UIManager.Instance?.GetScreen<HUDGameOver>()) is { IsOpen: true });
        Assert.Equal((items, gold, killer), (page!.ScreenLoot.ItemCount, page.ScreenLoot.Gold, page.KillerText.Value));
        Assert.Equal((1, 0), (PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics.Deaths, PlayerDataManager.Instance!.Belongings.Raids.Count));
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Fact]
    public void A_player_is_told_that_his_character_lies_on_the_ground_before_he_goes_back()
    {
        BeginBesideStranger();
        var me = Q.Me;
        BreakConnection();
        Truth.Ref<Health>(me).CurrentValue = 0;
        Cable.IsOut = false;
        UntilTheRelay(static () => Asks("Back to your raid"));
        Assert.Contains(Words(), static words => words.Contains("It has been struck down", StringComparison.Ordinal));
        Assert.DoesNotContain(Words(), static words => words.Contains("waits for", StringComparison.Ordinal));
    }

    [Fact]
    public void Whose_raid_is_given_up_has_left_it_for_the_others_too()
    {
        BeginBesideStranger();
        Kill(Save);
        UntilTheRelay(static () => IsAtHome);
        Cable.IsOut = false;
        UntilTheRelay(static () => Asks("Back to your raid"));
        var others = Stranger!.Raid!.Game!.Verified;
        Assert.Equal(2, others.Count<PlayerLink>());

        // Players press Escape to get rid of a dialog. This one must stay open until the player has decided whether he goes back to his raid.
        Input.Keys.Add(Key.Escape);
        Frame();
        Input.Keys.Clear();
        Frame(30);
        Assert.True(Asks("Give it up"));

        var since = others.Number;
        Press("Give it up");
        UntilTheRelay(() => others.Count<PlayerLink>() == 1);
        Assert.InRange(others.Number - since, 0, 5 * 60);
        UntilToldAtHome($"Your character is no longer there. {RaidEndManager.KitIsLost}");
    }

    /// <summary>The other player has left the raid before it began. Then this player goes, too. However he does so, he must lose nothing.</summary>
    [Theory]
    [InlineData("leaves")]
    [InlineData("closes the game")]
    [InlineData("loses his line")]
    [InlineData("is killed with his program")]
    public void Who_goes_before_his_raid_begins_has_all_his_things(string way)
    {
        var things = WaitBesideStranger();
        Stranger!.Leave();
        Stranger = null;
        if (way == "leaves") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        if (way == "closes the game") CloseWindow();
        if (way == "is killed with his program") Kill(Save);
        if (way == "loses his line") BreakConnection();
        UntilTheRelay(static () => IsAtHome);
        Cable.IsOut = false;
        if (way is "loses his line" or "is killed with his program") Answer("Give it up");

        UntilTheRelay(static () => PlayerDataManager.Instance!.Belongings.Raids.Count == 0);
        Frame(5);
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    [Theory]
    [InlineData(2, "server", true)]    // others are still awaited
    [InlineData(2, "player", true)]
    [InlineData(2, "program", true)]
    [InlineData(1, "server", true)]
    [InlineData(1, "player", false)]
    [InlineData(1, "program", true)]    // nobody else was in it
    public void Only_a_raid_that_is_played_costs_its_entry(int players, string goes, bool isBack)
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Add(1000);
        SocialManager.Instance!.Choice.SelectRaid("scifi");
        MeetAt(Cable.Port);
        var (before, price) = (ResourceManager.Instance.Gold.Amount, EntryFee.Price);
        Join(players);
        UntilTheRelay(() => players == 1 ? HasBegun : Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        Frame(3);
        Assert.Equal(before - price, ResourceManager.Instance.Gold.Amount);

        if (goes == "player") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        else
        {
            if (goes == "server") EndRelay();
            else Kill(Save);
            UntilTheRelay(static () => IsAtHome);

            // After a restart, the game learns only from the relay that the player has lost nothing.
            Cable.IsOut = false;
            if (goes == "program") UntilTheRelay(static () => Asks("Give it up"));
            if (goes == "program") Press("Give it up");
        }
        Frame(3);
        UntilTheRelay(static () => IsAtHome && PlayerDataManager.Instance!.Belongings.Raids.Count == 0);
        Frame(5);

        // The price is paid back only once, even if the program ends now.
        Kill(Save);
        UntilTheRelay(() => IsAtHome);
        Frame(5);
        Assert.Equal(isBack ? before : before - price, ResourceManager.Instance!.Gold.Amount);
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

        // Presses "Continue" until the player is at home: a new level may open a page of its own.
        UntilTheRelay(() =>
        {
            foreach (var button in Scenes.FindAll<Button>().Where(static button => button.Caption == "Continue").ToArray()) button.Clicked.Raise();
            return IsAtHome;
        });
    }

    /// <summary>The game ended during a raid that the player played alone. At home he reads that the raid is over: otherwise, he would look for the items that
    /// he had found there.</summary>
    [Fact]
    public void Whose_game_ended_in_a_raid_that_he_played_alone_is_told_so_once()
    {
        StartRaid();
        UntilTheRelay(static () => RaidEndManager.Instance!.IsAtStake);
        Frame(2);
        Kill(Save);
        UntilTheRelay(() => IsAtHome && Says(RaidEndManager.EndedWithGame));
        Kill(Save);
        UntilTheRelay(() => IsAtHome);
        Frame(60);
        Assert.False(Says(RaidEndManager.EndedWithGame));

        static bool Says(string words) => Words().Any(line => line.StartsWith(words, StringComparison.Ordinal));
    }

    /// <summary>The player's machine may fall asleep between the raid's end and the page that shows it.</summary>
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

    /// <summary>Whenever the program is killed, the next start finds the player's weapon in one place, and no raid is counted twice.</summary>
    [Theory]
    [InlineData("waits for others", false, "Back to your raid", 0, 0)]
    [InlineData("waits for others", false, "Give it up", 0, 0)]   // no other player had come
    [InlineData("plays", false, "Back to your raid", 0, 0)]
    [InlineData("plays", false, "Give it up", 0, 0)]              // nobody else was in it
    [InlineData("is aboard", false, "", 1, 1)]                    // the relay has seen the player board
    [InlineData("reads his result", false, "", 1, 1)]
    [InlineData("goes home", false, "", 1, 1)]
    [InlineData("plays", true, "", 0, 0)]                         // that raid ends with the program
    [InlineData("is aboard", true, "", 0, 0)]
    [InlineData("reads his result", true, "", 1, 1)]
    [InlineData("goes home", true, "", 1, 1)]
    public void Whose_program_is_killed_loses_and_wins_nothing_by_it(string moment, bool isAlone, string answer, int played, int completed)
    {
        StartAtHome();
        var weapon = new LoadoutInfo(Q.Me, Q.FV).Weapon.Config;
        var before = Owned();
        string? save = null;
        RaidEndManager.OnOver.Subscribe(this, _ =>
        {
            if (moment == "is aboard") save ??= Save;
        });
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
        {
            if (moment == "goes home") save ??= Save;
        });

        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        if (isAlone) MultiplayerManager.Instance!.ConnectToSessionGame("", 1);
        else Join(players: 1);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        if (moment != "waits for others") UntilTheRelay(() => HasBegun);
        if (moment is not ("waits for others" or "plays")) FlyOut();
        if (moment == "goes home") MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Kill(save ?? Save);

        UntilTheRelay(() => IsAtHome);
        Cable.IsOut = false;
        if (answer != "")
        {
            UntilTheRelay(() => Asks(answer));
            Press(answer);
        }

        UntilTheRelay(() => answer == "Back to your raid" ? HasBegun : IsAtHome && PlayerDataManager.Instance!.Belongings.Raids.Count == 0);
        Frame(5);
        var statistics = PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics;
        Assert.Equal((1, played, completed), (Owned() - before + 1, statistics.RaidPlayed, statistics.RaidCompleted));

        int Owned() => PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items).Count(item => item.Config == weapon);
    }

    /// <summary>Begins a raid whose time is soon up, which kills all players in it. The changed rules also hold for a player who comes back to it.</summary>
    private static void EndSoon(Action begin)
    {
        TimerRaid.SetValue(Desert, 12);
        begin();
    }

    /// <summary>Brings the player out of the raid by helicopter.</summary>
    private void FlyOut()
    {
        var exit = EntityHandle.None;
        foreach (var way in Q.FV.Each<Extraction>())
            if (Q.FV.Ref<Extraction>(way).TeamId == Q.FV.Ref<PlayerLink>(Q.Me).TeamId) exit = way;
        Protect(Q.Me);

        // Waits until the raid has run for more than half a minute. A player who comes back earlier runs the raid from its beginning, and the changes that the
        // test makes below would be missing there.
        UntilTheRelay(() => !MultiplayerManager.Instance!.IsOnline() || Q.FV.Number > 33 * 60);
        ref var zone = ref Truth.Ref<Extraction>(exit);
        zone.State = ExtractionState.Ready;
        zone.DelayBeforeLeaving = 0;
        Truth.Place(Q.Me, Truth.Ref<Transform3D>(exit).Position, FixedQuaternion.Identity);
        var later = Q.FV.Number + (MultiplayerManager.Instance!.IsOnline() ? 28 : 1) * 60;
        UntilTheRelay(() => Q.FV.Number > later);
        MultiplayerManager.Send(new TriggerExtractionCommand { ExtractionEntity = exit });
        UntilTheRelay(static () => UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!.IsOpen);
    }

    public override void Dispose()
    {
        TimerRaid.SetValue(Desert, _usualTimer);
        base.Dispose();
    }

    /// <summary>Closes the game by its window, and starts it again.</summary>
    private void CloseWindow()
    {
        Engine.Engine.Close();
        InitializationManager.Instance!.ReloadGame(save: false);
        while (RaidEndManager.Instance != null) Frame();
    }
}
