namespace Draskel.Client.Tests;

/// <summary>The settings during a raid: the player can leave it or change the volume without dying.</summary>
public sealed class RaidMenuTests : HudTest
{
    [Fact]
    public void Escape_opens_the_settings_and_from_there_the_player_can_leave_without_his_backpack()
    {
        StartSafeRaid();
        Carry("ring", "smg");
        Strike(Key.Escape);
        Pass(1);
        var settings = Screen<SettingsScreen>();
        Assert.True(settings.IsOpen);

        // The raid is paused, since no other player is in it.
        var time = Q.FP.Global.TimeSpentInRaid;
        Pass(1);
        Assert.Equal(time, Q.FP.Global.TimeSpentInRaid);
        Strike(Key.Escape);
        Pass(1);
        Assert.Equal((false, true), (settings.IsOpen, Q.FP.Global.TimeSpentInRaid > time));

        // The keys alone reach the way out. The player is asked before he leaves.
        Strike(Key.Escape);
        Pass(1);
        var leave = Scenes.FindAll<JuicyButton>().Single(button => button.Caption == "Leave the raid");
        for (var i = 0; i < 20 && Keys.Pointed != leave; i++) Strike(Key.Tab);
        Strike(Key.Enter);
        Pass(1);
        Assert.Contains("What you carry is lost.\nAt home you can get back what you wore at the start.", Words());

        // None of these keys confirms the question, not even F, with which players loot and open things in a raid.
        foreach (var no in (Key[])[Key.Escape, Key.F, Key.Enter])
        {
            Strike(no);
            Pass(1);
            Assert.Equal((no, true, false), (no, Q.IsPlaying, Screen<DialogScreen>().IsOpen));
            Strike(Key.Enter);
            Pass(1);
        }
        Strike(Key.Tab);
        Strike(Key.Enter);
        Until(() => IsAtHome, "The way home");
        Assert.Equal((false, 0), (UIManager.Instance!.IsUIOpen(), new LoadoutInfo(Q.Me, Q.FP).Backpack.Length));

        // At home the same button quits the game.
        settings.Show();
        Pass(1);
        var last = Scenes.FindAll<JuicyButton>().Single(static button => button.Icon == Engine.Themes.Icon.Exit && button.Node.ActiveInTree);
        Assert.Equal(("Quit the game", false), (last.Caption, Device.Quits));
        last.Click(new());
        Assert.True(Device.Quits);
    }

    [Fact]
    public void What_is_told_waits_for_whoever_looks_at_the_settings()
    {
        StartSafeRaid();
        var settings = Screen<SettingsScreen>();
        var news = Hud.AnnouncementDisplayer;
        var time = Q.FP.Global.TimeSpentInRaid;
        settings.Show();

        // Lets the raid go on while the settings are open, as it does with several players. With one player they pause it.
        UIScreen.OnPause.Raise(false);
        news.ShowBigAnnouncement("Cease-fire", "Players can't hurt each other.");
        UIManager.Notify(null, "You left the squad", "", null);
        Pass(10);
        Assert.Equal((true, true, 0), (Q.FP.Global.TimeSpentInRaid > time + 5, news.IsCallingOut, Scenes.FindAll<NotificationPopup>().Count()));
        settings.Hide();
        Pass(2);
        Assert.True(news.IsCallingOut);
        Pass(2);
        Assert.Equal((false, 1), (news.IsCallingOut, Scenes.FindAll<NotificationPopup>().Count()));
    }

    [Fact]
    public void Who_comes_back_from_the_settings_reads_all_that_is_still_true()
    {
        StartSafeRaid();
        var (settings, news) = (Screen<SettingsScreen>(), Hud.AnnouncementDisplayer);
        news.CleanAnnouncement();
        settings.Show();
        UIScreen.OnPause.Raise(false);
        Q.FP.Global.RaidTimer = 50;
        Frame(2);
        Assert.Equal("Last minute!", news.Headline);
        news.ShowBigAnnouncement("Cease-fire", "Players can't hurt each other.");
        news.ShowBigAnnouncement("Extraction open", "Call it from the zone.");
        Q.FP.Global.RaidTimer = 20;
        Frame(2);
        settings.Hide();
        List<string> read = [];
        for (var i = 0; i < 64 * 7; i++)
        {
            Frame();
            if (news.IsCallingOut && read.LastOrDefault() != news.Headline) read.Add(news.Headline);
        }
        Assert.Equal(["Cease-fire", "Extraction open"], read);
        Assert.False(news.IsCallingOut);
    }

    [Fact]
    public void The_bag_leaves_no_ring_behind_and_arrows_walk_again()
    {
        StartSafeRaid();
        Until(() => PlayerControlsManager.Instance!.MovementJoystick.Node.ActiveInTree, "The controls");
        Strike(Key.Tab);
        Pass(1);
        Strike(Key.Down);
        Assert.NotNull(Keys.Pointed);
        Strike(Key.Tab);
        Pass(1);
        Input.Keys.Add(Key.Up);
        Frame(2);
        Assert.Equal((null, new(0, 1)), (Keys.Pointed, PlayerControlsManager.Instance!.WalkingKeys));
    }
}
