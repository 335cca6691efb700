/*
 * Plays through the menu's UIManager: which screen counts as visible, which currencies are shown,
 * and how banners and toasts take turns. Screens are opened by type and closed directly or by
 * clicks, and notices are queued through static calls. What is on screen is then looked up in the
 * scene, because a banner or toast exists as a node only while it is shown. Most steps need frames
 * in between, as queued banners and screen animations advance with them.
 */
namespace Draskel.Client.Tests;

public sealed class UIManagerTests : MenuTest
{
    [Fact]
    public void The_squads_waiting_screen_is_open_but_hides_nothing()
    {
        Open<MatchmakingScreen>();
        // UIOpen counts the waiting screen, IsUIOpen() doesn't. Code that asks whether something
        // covers the view must use the second.
        Assert.Equal((true, false), (Ui.UIOpen, Ui.IsUIOpen()));
        var raids = Open<RaidSelectionScreen>();
        Assert.Equal([raids, raids], new[] { Ui.GetVisibleScreen(), Ui.GetScreen(ScreenType.SelectRaid) });
        // Both screens are open here, so HideAll has to close the waiting screen as well.
        Ui.HideAll();
        Assert.False(Ui.UIOpen);
    }

    [Fact]
    public void When_all_screens_close_none_brings_back_another()
    {
        Open<SettingsScreen>();
        // The button with the player's name opens the name screen from the settings, which
        // normally makes the settings its way back.
        Click("PLAYER000001");
        Assert.True(Ui.GetScreen<ChooseNameScreen>()!.IsOpen);
        Ui.HideAll();
        Frame(30);
        Assert.Null(Ui.GetVisibleScreen());

        // Opened on its own, the name screen must have no way back left from the earlier visit, or
        // the settings would reappear.
        Open<ChooseNameScreen>().Hide();
        Frame(30);
        Assert.Null(Ui.GetVisibleScreen());
    }

    [Fact]
    public void The_screen_that_opened_last_decides_on_the_currencies()
    {
        Open<RaidSelectionScreen>();
        var settings = Open<SettingsScreen>();
        var currencies = Scenes.Find<DynamicCurrencyDisplayer>()!;
        // The settings ask for no currencies although the raid screen below them asked for all.
        // Closing the settings gives the choice back at once, without a frame.
        Assert.Equal(TypeCurrencyDisplay.None, currencies.Type);
        settings.Hide();
        Assert.Equal(TypeCurrencyDisplay.All, currencies.Type);
    }

    [Fact]
    public void Where_only_the_gold_is_shown_a_button_opens_the_rest_for_a_while()
    {
        Open<RaidSelectionScreen>();
        var currencies = Scenes.Find<DynamicCurrencyDisplayer>()!;
        // Only the gold is left, so the button for the rest is there to be clicked. The full row
        // closes by itself within four seconds.
        currencies.DisplayCurrency(TypeCurrencyDisplay.Currency);
        Frame(64);
        var more = currencies.Node.InChildren<JuicyButton>()!;
        Assert.False(currencies.AlreadyShow);
        Click(more.Node);
        Assert.True(currencies.AlreadyShow);
        Frame(64 * 4);
        Assert.False(currencies.AlreadyShow);
    }

    [Fact]
    public void Scraps_say_where_they_come_from_when_they_are_pressed_and_nothing_covers_them()
    {
        Open<RaidSelectionScreen>();
        var row = (UiRect)Scenes.Find<DynamicCurrencyDisplayer>()!.Node;
        // The presses run in order and the notices add up: near the right edge none comes, at 300
        // none while input is blocked, and one once it is free.
        var told = Array.ConvertAll([(10, false), (300, true), (300, false)], press =>
        {
            Ui.BlockRaycastTutorial(press.Item2);
            // Size times (1 - pivot) is the right edge seen from the pivot, and the press lies
            // that many units to its left. For a row 800 wide with pivot .5, a press of 300 lands
            // at 400 - 300 = 100.
            Click(UiCamera.ToScreen(row.ToWorld(new(row.Size.X * (1 - row.Pivot.X) - press.Item1, 0, 0))));
            return Scenes.FindAll<NotificationTextUI>().Length;
        });
        Assert.Equal([0, 0, 1], told);
    }

    [Fact]
    public void A_banner_makes_room_for_a_new_level_and_comes_again()
    {
        UIManager.Notify(null, "You joined the squad", "", null);
        Frame(30);
        var level = Open<LevelUpScreen>();
        Frame(2);
        // The banner isn't finished but put back: its node is gone two frames after the screen
        // opens, and it returns once the screen has closed.
        Assert.Empty(Scenes.FindAll<NotificationPopup>());
        level.Hide();
        Frame(60);
        Assert.Equal("You joined the squad", Assert.Single(Scenes.FindAll<NotificationPopup>()).Node.InChildren<Text>()!.Value);
    }

    [Theory]
    [InlineData("Error adding friend", "Player not found. Check the name, and that both games use the same --server.")]
    [InlineData("PLAYER000001 has invited you to join the squad", "This player has said no. You can ask again tomorrow.")]
    public void A_banner_has_room_for_all_its_lines(string title, string message)
    {
        UIManager.Notify(null, title, message, null);
        Frame(30);
        var banner = (UiRect)Assert.Single(Scenes.FindAll<NotificationPopup>()).Node;
        // For each text the upper edge comes first, then the lower one, in the order of the
        // children.
        float[] edges = [.. banner.AllInChildren<Text>().SelectMany(static text => (float[])[text.Rectangle.Corners()[1].Y, text.Rectangle.Corners()[0].Y])];
        float[] all = [banner.Corners()[1].Y, .. edges, banner.Corners()[0].Y];
        // Heights fall from the banner's top through all the text edges to its bottom. If a text
        // overlapped the next or left the banner, the order would break.
        Assert.Equal(all.OrderDescending(), all);
        // The natural height is what the text needs. It must fit its rectangle, and at least 1
        // shows that the text isn't empty.
        Assert.All(banner.AllInChildren<Text>(), static text => Assert.InRange(text.NaturalSize.Y, 1, text.Rectangle.Size.Y + .1f));
    }

    /// <summary>A banner moves up when a page opens below it: otherwise, it would catch the player's first press on the page.</summary>
    [Fact]
    public void A_banner_goes_up_into_the_head_of_a_page_that_opens_below_it()
    {
        UIManager.Notify(null, "You joined the squad", "", null);
        Frame(30);
        var before = Place();
        var page = Open<BattlePassScreen>();
        Frame(30);
        // At least 50 units higher than before, but not above 1080.
        Assert.InRange(Place(), before + 50, 1080);

        // A banner waits until dialogue and large announcements have ended: they would cover it.
        Ui.HoldsNotices = static () => true;
        Frame(2);
        Assert.Empty(Scenes.FindAll<NotificationPopup>());
        Ui.HoldsNotices = static () => false;
        // The banner returns to its first place only because the page is closed as well as the
        // hold lifted.
        page.Hide();
        Frame(60);
        Assert.Equal(before, Place(), 1f);

        static float Place() => ((UiRect)Assert.Single(Scenes.FindAll<NotificationPopup>()).Node).Anchored.Y;
    }

    [Fact]
    public void What_is_to_be_tapped_at_home_never_lies_over_a_raid()
    {
        Ui.CanTapNotices = true;
        // This notice has an action, so it may only be shown while notices can be tapped. The one
        // without an action overtakes it, though it was queued later.
        UIManager.Notify(null, "Rome is open", "", static () => { });
        Ui.CanTapNotices = false;
        UIManager.Notify(null, "You joined the squad", "", null);
        Frame(30);
        Assert.Equal("You joined the squad", Shown());
        // The second banner ends in these four seconds. The first must still wait rather than take
        // the free place or be dropped.
        Frame(4 * 64);
        Assert.Empty(Scenes.FindAll<NotificationPopup>());
        Ui.CanTapNotices = true;
        Frame(30);
        Assert.Equal("Rome is open", Shown());

        static string Shown() => Assert.Single(Scenes.FindAll<NotificationPopup>()).Node.InChildren<Text>()!.Value;
    }

    [Fact]
    public void Blocked_buttons_take_no_click()
    {
        var settings = Open<SettingsScreen>();
        var close = settings.Node.InChildren<JuicyButton>()!;
        Ui.BlockRaycast(true);
        // Calling the button directly passes by the pointer, so this shows that the button itself
        // refuses while input is blocked.
        close.Press(new());
        close.Click(new());
        Assert.Equal((false, true), (close.IsPressed, settings.IsOpen));
        Ui.BlockRaycast(false);
        Click(close.Node);
        Assert.False(settings.IsOpen);
    }

    [Fact]
    public void Banners_come_one_by_one_however_the_last_one_ended()
    {
        var tapped = new List<string>();
        // Each banner ends in a different way: by a tap, by killed tweens, and by its time running
        // out. After any of these the next one must follow, or the queue would stand still.
        foreach (var name in new[] { "tapped", "killed", "waited for" }) UIManager.Notify(null, name, "", () => tapped.Add(name));
        Frame(30);
        Click(Assert.Single(Scenes.FindAll<NotificationPopup>()).Node.Children[0]);
        Assert.Equal(["tapped"], tapped);
        // This ends the second banner, so 30 frames later the third is on screen.
        Tweens.KillAll();
        Frame(30);
        Assert.Equal("waited for", Assert.Single(Scenes.FindAll<NotificationPopup>()).Node.InChildren<Text>()!.Value);
        Frame(4 * 64);
        Assert.Empty(Scenes.FindAll<NotificationPopup>());
    }

    [Fact]
    public void No_toast_stays()
    {
        UIManager.Toast("One");
        // After three seconds the first toast is still there; half a second later only the second
        // is left.
        Frame(3 * 64);
        UIManager.Toast("Two");
        Assert.Equal(2, Scenes.FindAll<NotificationTextUI>().Length);
        Frame(32);
        Assert.Single(Scenes.FindAll<NotificationTextUI>());
        // The toast must go at once, without a frame, even when its tween doesn't run to its end.
        Tweens.KillAll();
        Assert.Empty(Scenes.FindAll<NotificationTextUI>());
    }

    [Theory]
    [InlineData("Nova 7", true)]
    [InlineData("Bob", false)]
    [InlineData("No-va", false)]
    public void A_name_is_taken_or_refused(string name, bool isTaken)
    {
        var settings = Open<SettingsScreen>();
        Click("PLAYER000001");
        var field = Scenes.Find<TextInput>()!;
        Type(field, name);
        // A refused name is replaced in the field by the old one, so field and account agree in
        // both cases.
        Assert.Equal(isTaken ? name : "PLAYER000001", field.Value);
        Assert.Equal((field.Value, !isTaken), (SocialManager.Instance!.Account.DisplayName, Ui.GetScreen<DialogScreen>()!.IsOpen));
        // The event carries the name that was replaced, and a refused name sends none.
        Assert.Equal(isTaken ? ["PLAYER000001"] : [], Events("Player_Update_Name_FirstTime").Select(told => (string?)told["properties"]!["old"]));
        Frame(20);
        // Taking a name closes the name screen and leads back to the settings; a refusal leaves
        // them closed.
        Assert.Equal(isTaken, settings.IsOpen);
    }
}
