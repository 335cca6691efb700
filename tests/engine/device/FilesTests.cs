namespace Draskel.Engine.Tests;

public class FilesTests : FrameTest
{
    private readonly string _folder = Files.Folder = Directory.CreateTempSubdirectory("draskel").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(_folder, true);
    }

    [Fact]
    public void Preferences_outlive_the_game_once_the_player_has_left()
    {
        Prefs.Set("volume", .5f);
        Prefs.Set("name", "Mara");
        Prefs.Set("quality", 2);
        Input.Focused = false;
        Frame();

        Engine.Reset();
        Assert.Equal((.5f, "Mara", 2), (Prefs.Get("volume", 1f), Prefs.Get("name", ""), Prefs.Get("quality", 0)));
        Assert.Equal(7, Prefs.Get("name", 7));
    }

    [Fact]
    public void Preferences_that_change_while_the_window_is_minimised_outlive_the_game()
    {
        Input.Focused = false;
        Frame();
        Prefs.Set("rating", 2);
        Engine.Close();
        Engine.Reset();
        Assert.Equal(2, Prefs.Get("rating", 0));
    }

    [Fact]
    public void Broken_preferences_are_the_usual_ones()
    {
        Files.Replace("preferences.json", "{ \"volume\": ");
        Assert.Equal(1, Prefs.Get("volume", 1f));
        Prefs.Set("volume", .5f);
        Prefs.Save();
        Engine.Reset();
        Assert.Equal(.5f, Prefs.Get("volume", 1f));
    }

    [Fact]
    public void A_save_takes_the_old_ones_place_and_backups_are_listed_by_name()
    {
        Files.Replace("save.json", "old");
        Files.Copy("save.json", "V2_BackUP.json");
        Files.Replace("save.json", "new");
        Files.Move("save.json", "V1_BackUP.json");
        Assert.Equal(["V1_BackUP.json", "V2_BackUP.json"], Files.List("*BackUP.json"));
        Assert.Equal((null, "new"), (Files.Read("save.json"), Files.Read("V1_BackUP.json")));
        Assert.Equal(2, Files.List("*").Length);
        Files.Delete("save.json");
    }

    [Fact]
    public async Task A_save_waits_for_a_program_that_looks_at_the_old_one()
    {
        Assert.SkipUnless(OperatingSystem.IsWindows(), "Files that are open can be replaced there.");
        Files.Replace("save.json", "old");
        var scanner = new FileStream(Path.Combine(_folder, "save.json"), FileMode.Open, FileAccess.Read, FileShare.Read);
        var looking = Task.Run(async () =>
        {
            await Task.Delay(200);
            scanner.Dispose();
        }, TestContext.Current.CancellationToken);
        Files.Replace("save.json", "new");
        Assert.Equal("new", Files.Read("save.json"));
        await looking;
    }

    [Fact]
    public void Nobody_else_at_the_machine_reads_what_is_written()
    {
        if (OperatingSystem.IsWindows()) return;
        File.WriteAllText(Path.Combine(_folder, "preferences.json.new"), "left by a crash, for all to read");
        Prefs.Set("place", "the key to a raid");
        Prefs.Save();
        Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(_folder, "preferences.json")));
    }
}
