/*
 * Runs the client through restarts to check what a player keeps: his unlocked maps, settings, gold
 * and problem reports. Start puts up an empty scene and then builds the main scene with a given
 * list of maps, so a test that calls it twice plays a restart. What should outlast the restart has
 * to be saved before the second call, and the managers' Instance properties have to be read again
 * after it. The tests of backups and reports also look into the files on disk, since part of the
 * result lies only there.
 */
namespace Draskel.Client.Tests;

/// <summary>Tests which maps are unlocked, and the settings, backups and problem reports. Their managers run, but no session does.</summary>
public sealed class PlayerTests : ClientTest
{
    /// <summary>
    /// The order counts: each map unlocks the one after it, and Start(2) offers the first two,
    /// desert and apo.
    /// </summary>
    private static readonly PlayData[] Maps = [.. new[] { "desert", "apo", "rome" }.Select(name => GameAssets.Find<PlayData>($"mode_{name}"))];

    private void Start(int offered = 3) => Start(Maps[..offered]);

    /// <summary>
    /// The empty scene comes first and gets a frame of its own, so that on a restart the old game
    /// is gone before the new one is built. The three frames at the end let the new managers start
    /// before a test asks them anything.
    /// </summary>
    private void Start(PlayData[] offered)
    {
        Scenes.Load("nothing");
        Frame();
        Scenes.Add(MainScene.Build(new() { PlayDataInfo = new() { AvailablePlayData = offered } }));
        Frame(3);
    }

    [Scene("nothing")]
    private static Node Nothing() => new();

    [Fact]
    public void Raids_open_one_after_the_other_and_stay_open()
    {
        Start(offered: 2);
        var game = GameManager.Instance!;
        Assert.Equal((false, true, false), (game.IsWorldLock("desert"), game.IsWorldLock("apo"), game.HasNewWorld()));

        // The tutorial's raid opens no map: it leads to the first one.
        game.PlayDataInfo.SetCurrentPlayData("Intro");
        Assert.False(game.TryUnlockNextWorld());
        game.PlayDataInfo.SetCurrentPlayData("desert");
        Assert.True(game.TryUnlockNextWorld());
        // The desert leads only to apo, and that is open by now.
        Assert.False(game.TryUnlockNextWorld());
        Assert.Equal((false, true), (game.IsWorldLock("apo"), game.HasNewWorld()));
        Assert.True(game.TellOfWorld("apo"));

        // Players can't choose this raid, so it doesn't become their last choice.
        game.PlayDataInfo.SetCurrentPlayData("Intro");
        game.SetStoryIndex(4);
        SaveManager.Instance!.Save();

        // Restarts the game as a newer version that has one more map.
        Start(offered: 3);
        game = GameManager.Instance!;
        // Rome is new in this start and still locked, as nothing has been won on apo. HasNewWorld
        // stays true: to be told of a map isn't yet to have seen it.
        Assert.Equal((false, false, true, true),
            (game.IsWorldLock("desert"), game.IsWorldLock("apo"), game.IsWorldLock("rome"), game.HasNewWorld()));
        Assert.Null(game.NewWorld);   // The player was told before the restart.
        Assert.Equal((4, "desert"), (game.StoryIndex, game.PlayDataInfo.LastWorldSelectId));
    }

    [Fact]
    public void A_map_that_a_new_version_puts_between_two_others_lies_on_the_way_from_one_to_the_other()
    {
        // This save is made while rome comes right after the desert. After the restart apo lies
        // between them, so a win on the desert has to open apo, and a win there rome.
        Start([Maps[0], Maps[2]]);
        SaveManager.Instance!.Save();
        Start();
        foreach (var (map, next) in new[] { ("desert", "apo"), ("apo", "rome") })
        {
            GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(map);
            Assert.True(GameManager.Instance.TryUnlockNextWorld());
            Assert.False(GameManager.Instance.IsWorldLock(next));
        }
    }

    /// <summary>The player restarts the game after each raid. It must still know in how many raids he has searched for the keycard.</summary>
    [Fact]
    public void Who_looks_for_a_key_card_long_enough_is_given_the_next_map()
    {
        Start();

        // Searches on a map that only the player's leader has opened don't count.
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData("apo");
        // Apo is still locked here, so even 99 searches on it must add nothing to the count for
        // rome.
        for (var raid = 0; raid < 99; raid++) GameManager.Instance.EndSearch(hasKeyCard: false);
        Assert.True(GameManager.Instance.IsWorldLock("rome"));
        foreach (var (map, next) in new[] { ("desert", "apo"), ("apo", "rome") })
        {
            var raids = GameAssets.Find<PlayData>($"mode_{map}").RaidsForKeyCard;
            // If a map asks for three raids, the next one is still locked after the first and the
            // second, and open after the third. A count that was kept only in memory would begin
            // again at each restart, and the last raid would open nothing.
            for (var raid = 1; raid <= raids; raid++)
            {
                GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(map);
                GameManager.Instance.EndSearch(hasKeyCard: false);
                Assert.Equal(raid < raids, GameManager.Instance.IsWorldLock(next));
                SaveManager.Instance!.Save();
                Start();
            }
            // The mark for the gift has come through a save and a restart, too, and goes out once
            // the map counts as seen.
            Assert.True(GameManager.Instance!.HasUnseenGift());
            GameManager.Instance.UpdateHasSeenNewWorld(next);
            Assert.False(GameManager.Instance.HasUnseenGift());
        }
    }

    [Fact]
    public void Looking_at_the_settings_changes_none_and_changes_hold_at_once()
    {
        Start();
        var (settings, sounds) = (UIManager.Instance!.GetScreen<SettingsScreen>()!, AudioManager.Instance!);
        // The value differs from the 1 of the other volume, so the test notices if the screen
        // mixes up the two or writes a default over the player's choice.
        sounds.MusicVolume = .7f;
        Prefs.Save();
        var before = Files.Read("preferences.json");

        settings.Show();
        // The screen gets time both open and closed, so that a write which comes some frames late
        // is noticed as well.
        Frame(20);
        settings.Hide();
        Frame(20);
        Assert.Equal(before, Files.Read("preferences.json"));

        settings.Show();
        Frame();
        var (sliders, toggles) = (settings.Node.AllInChildren<Slider>(), settings.Node.AllInChildren<Toggle>());
        // The sliders come in the order of the tree: sounds first, then music.
        Assert.Equal([1, .7f], sliders.Select(slider => slider.Value));
        sliders[0].Value = .5f;
        toggles[0].Click(new());
        // Neither Hide nor Save has been called since the change: the managers must follow the
        // controls directly.
        Assert.Equal((.5f, 1f, false),
            (sounds.SoundsVolume, ScreenResolution.Instance!.CurrentScale, PerformanceManager.Instance!.PerformanceModeEnabled));
    }

    [Fact]
    public void A_backup_brings_its_state_back_and_keeps_the_present_one()
    {
        Start();
        var (save, gold) = (SaveManager.Instance!, ResourceManager.Instance!.Gold);
        gold.Set(10);
        save.Save();
        save.AddManualSave(move: false);
        var backup = Assert.Single(save.GetManualSave());

        gold.Set(99);
        // Loading takes the chosen backup off the list and puts the present state, with 99 gold,
        // there instead. The save right after it must not write the 99 over the state that was
        // brought back, or the restart would not find 10.
        save.LoadSaveManual(backup);
        save.TrySave();   // as when the window closes before the game has restarted
        Assert.NotEqual(backup, Assert.Single(save.GetManualSave()));
        Start();
        Assert.Equal(10, ResourceManager.Instance!.Gold.Amount);
        Assert.Contains("99", Files.Read(save.GetManualSave()[0]));
    }

    [Fact]
    public void A_report_carries_the_save_and_the_log_but_not_without_a_word()
    {
        Start();
        // JSON escapes the quotes inside this text. If it were cut out only up to the first of
        // them, its end would stay in the report, so the test looks for "back in" below.
        PlayerDataManager.Instance!.Belongings.SetOut("desert", "what \"lets\" him back in", default);
        SaveManager.Instance!.Save();
        Frame();
        var reports = Troubleshooter.Instance!;
        reports.ShowScreen();
        // The text is still empty, so not even the folder for letters may appear.
        Await(reports.SendMail());
        Assert.False(Directory.Exists(Path.Combine(Files.Folder, "letters")));

        reports.Node.AllInChildren<TextInput>()[0].Value = "The door was gone.";
        Await(reports.SendMail());
        var letter = Assert.Single(Directory.GetDirectories(Path.Combine(Files.Folder, "letters")));
        Assert.Contains("The door was gone.", File.ReadAllText(Path.Combine(letter, "letter.txt")));
        // GetFiles promises no order, so the names are sorted before they are compared.
        Assert.Equal(["letter.txt", "log.txt", $"save_{Device.Version}_Level0.json"],
            Directory.GetFiles(letter).Select(Path.GetFileName).Order(StringComparer.Ordinal));
        var save = File.ReadAllText(Path.Combine(letter, $"save_{Device.Version}_Level0.json"));
        Assert.Equal((true, false), (save.Contains("desert", StringComparison.Ordinal), save.Contains("back in", StringComparison.Ordinal)));

        // Who looks for the fault plays on with it.
        Assert.NotEmpty(SaveObject.Read(save).Save);
    }

    /// <summary>The account isn't an address, so sending fails at once, as with a mail server that refuses the report.</summary>
    [Fact]
    public void A_report_is_not_lost_if_the_disk_refuses_it_or_it_cant_be_sent()
    {
        Start();
        var (reports, letters) = (Troubleshooter.Instance!, Path.Combine(Files.Folder, "letters"));
        Files.Replace("report.json", """{ "Host": "127.0.0.1", "Account": "reports" }""");
        // A file takes the folder's name, so the folder can't be created. The screen must then
        // stay open with the player's text in it, for him to try again.
        Files.Replace("letters", "No folder can be created here.");
        reports.ShowScreen();
        reports.Node.AllInChildren<TextInput>()[0].Value = "The door was gone.";
        Await(reports.SendMail());
        Assert.Equal((true, "The door was gone."), (reports.IsOpen, reports.Node.AllInChildren<TextInput>()[0].Value));

        Files.Delete("letters");
        // This time the letter reaches the disk, though not the mail server. That is enough to
        // close the screen, and a notification comes up within a few frames.
        Await(reports.SendMail());
        Assert.False(reports.IsOpen);
        Assert.Contains("The door was gone.", File.ReadAllText(Path.Combine(Assert.Single(Directory.GetDirectories(letters)), "letter.txt")));
        Frame(3);
        Assert.NotNull(Scenes.Find<NotificationPopup>());
    }
}
