namespace Draskel.Client.Tests;

public sealed class SavingTests : MenuTest
{
    static SaveManager Saves => SaveManager.Instance!;

    static void Fail(SaveObject save) => throw new InvalidOperationException();

    [Fact]
    public void Leaving_the_window_saves_unless_that_is_forbidden()
    {
        Saves.SetCanSave(false);
        Input.Focused = false;
        Frame();
        Assert.False(SaveManager.HasSave);
        Input.Focused = true;
        Frame();

        Saves.SetCanSave(true);
        SaveManager.SetString("motto", "1+1<3");
        Input.Focused = false;
        Frame();
        Assert.Contains("1+1<3", Files.Read("save.json"));
    }

    [Fact]
    public void Each_version_is_noted_once()
    {
        SaveManager.SaveObject.Metadata.VersionHistory = ["0.0.1"];
        Saves.Save();
        Saves.Save();
        Saves.Load();
        Assert.Equal(["0.0.1", Device.Version], SaveManager.SaveObject.Metadata.VersionHistory);
    }

    [Fact]
    public void Whoever_fails_to_write_leaves_the_last_save_as_it_was()
    {
        SaveManager.SetInt("raids", 1);
        Saves.Save();
        SaveManager.SetInt("raids", 2);
        SaveManager.OnSave += Fail;
        Saves.Save();
        SaveManager.OnSave -= Fail;
        Faults();
        Saves.Load();
        Assert.Equal(1, SaveManager.GetInt("raids", 0));
    }

    [Fact]
    public void Backups_never_replace_each_other_and_a_moved_save_is_gone()
    {
        Saves.Save();
        Saves.AddManualSave(move: false);
        Saves.AddManualSave(move: false);
        SaveManager.SetInt("raids", 1);
        Saves.AddManualSave(move: false);
        Saves.AddManualSave(move: true);
        Saves.Load();
        Assert.Equal((4, false), (Saves.GetManualSave().Length, SaveManager.HasKey("raids")));

        var options = new DebugOptions { IndexSave = 7 };
        Assert.Equal(Saves.GetManualSave()[3], options.SelectedSave);
        options.IndexSave = -2;
        Assert.Equal(0, options.IndexSave);
    }

    [Fact]
    public void Timers_come_back_from_the_save_and_may_go_while_they_are_checked()
    {
        TimerManager.CreateInternetTimer(TimeSpan.FromHours(1), "idle");
        var running = TimerManager.CreateInternetTimer(TimeSpan.FromDays(9), "over");
        running.StartTimer();
        running._startTime -= TimeSpan.FromDays(2);
        Assert.Same(running, TimerManager.CreateInternetTimer(TimeSpan.FromDays(1), "over"));
        Saves.Save();
        Saves.Load();

        TimerManager.GetInternetTimer("over")!.OnTimerEnd.Subscribe(this, TimerManager.CleanAllTimersNoGoing);
        Assert.Equal(TimeSpan.FromHours(1), TimerManager.GetInternetTimer("idle")!.GetTimer());
        Frame();
        Assert.False(TimerManager.TimerExist("idle") || TimerManager.TimerExist("over"));
        TimerManager.RemoveInternetTimer("over");
        Assert.Equal(["NO Timer with id over exists"], Faults());
    }
}
