/*
 * Drives the menu's SaveManager through its ways to write and reload progress: losing focus, Save,
 * Load, manual copies, parts registered with Keep, and timers. The tests share the one static
 * manager, so what they set in memory reaches save.json only by a save, and Load is what shows
 * whether it lasted. Failures are judged by the recorded faults and by what the file still holds,
 * not by exceptions.
 */
namespace Draskel.Client.Tests;

public sealed class SavingTests : MenuTest
{
    private static SaveManager Saves => SaveManager.Instance!;

    [Fact]
    public void Leaving_the_window_saves_unless_that_is_forbidden()
    {
        Saves.SetCanSave(false);
        Input.Focused = false;
        Frame();
        Assert.False(SaveManager.HasSave);
        // Focus must return for a frame, so that setting it to false below is a new loss of focus.
        Input.Focused = true;
        Frame();

        Saves.SetCanSave(true);
        // The default JSON encoder would write + and < as escape codes, so finding the plain text
        // also proves that the file stays readable.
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

    /// <summary><c>throws</c>: one part of the save throws an exception. False: its value is NaN, which can't be written.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_fails_to_write_keeps_his_last_save_and_stops_nobody(bool throws)
    {
        var raids = 1;
        // The part writes 1 while raids is 1. At 2 it throws or yields NaN, which makes both later
        // saves fail for this part alone.
        SaveManager.Keep(Saves, "raids", () => raids < 2 ? raids : throws ? throw new InvalidOperationException("Oh") : float.NaN, _ => { });
        Saves.Save();
        raids = 2;
        ResourceManager.Instance!.Gold.Set(5000);
        Saves.Save();
        Saves.Save();
        // Two saves failed, yet one fault is recorded: the same failing part isn't reported again.
        Assert.Single(Faults());
        Frame(20);
        Assert.Contains(Words(), words => words.Contains("A part of your progress can't be saved"));

        Assert.True(SaveManager.HasSave);
        var saved = SaveObject.Read(Files.Read("save.json")!).Save;
        // The failing part keeps its 1 from the first save, while the gold changed afterwards is
        // written as 5000.
        Assert.Equal((1, 5000), ((int)saved["raids"]!, (int)saved["gold"]!["amount"]!));
    }

    [Fact]
    public void Who_comes_after_the_save_was_loaded_reads_his_part_before_he_writes()
    {
        // The saved 7 is there before anyone keeps "raids". If Save asked the writer first, it
        // would overwrite 7 with 0.
        SaveManager.SaveObject.Save["raids"] = 7;
        var raids = 0;
        SaveManager.Keep(Saves, "raids", () => raids, saved => raids = (int)saved!);
        Saves.Save();
        Assert.Equal(7, raids);
    }

    [Fact]
    public void Backups_never_replace_each_other_and_a_moved_save_is_gone()
    {
        Saves.Save();
        Saves.AddManualSave(move: false);
        Saves.AddManualSave(move: false);
        SaveManager.SetInt("raids", 1);
        Saves.AddManualSave(move: false);
        // Three copies and one move make four backups. The move takes the current save away, so
        // the Load after it no longer finds "raids".
        Saves.AddManualSave(move: true);
        Saves.Load();
        Assert.Equal((4, false), (Saves.GetManualSave().Length, SaveManager.HasKey("raids")));

        // With four backups, index 7 selects the last one, at 3, and -2 becomes 0.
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
        // Two days have now passed of nine. Asking again with one day returns the same timer, and
        // it ends in the next frame only if the shorter time was taken over.
        running.StartTime -= TimeSpan.FromDays(2);
        Assert.Same(running, TimerManager.CreateInternetTimer(TimeSpan.FromDays(1), "over"));
        Saves.Save();
        Saves.Load();

        // The handler removes all timers while they are being checked. It is attached after Load,
        // to the timer found by name then.
        TimerManager.GetInternetTimer("over")!.OnTimerEnd += TimerManager.CleanAllTimersNoGoing;
        Assert.Equal(TimeSpan.FromHours(1), TimerManager.GetInternetTimer("idle")!.GetTimer());
        Frame();
        Assert.False(TimerManager.TimerExist("idle") || TimerManager.TimerExist("over"));
        TimerManager.RemoveInternetTimer("over");
        Assert.Equal(["NO Timer with id over exists"], Faults());
    }
}
