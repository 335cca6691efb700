namespace Draskel.Client.Tests;

public sealed class TestersToolsTests : PlayedTest
{
    private sealed class PausingScreen : UIScreen
    {
        public override bool CanClose => true;
        public override void OnShow() { }
        public override void OnHide() { }
    }

    public override void Dispose()
    {
        RaidManager.OverrideSpawnType = 0;
        base.Dispose();
    }

    private static Node Option(string name) => Scenes.Find<DebugPanel>()!.Node.AllInChildren<Tab>(inactive: true)
        .SelectMany(tab => tab.Node.Children).Single(row => row.Name == name);

    private void Hold(float x, float seconds)
    {
        (Input.Mouse, Input.LeftButton) = (new(x, 1060), true);
        Frame((int)(seconds * 64));
        Input.LeftButton = false;
        Frame(2);
    }

    [Fact]
    public void Holding_a_corner_opens_the_tools_but_firing_there_does_not()
    {
        var needed = Device.DebugBuild ? 2 : 4;
        StartAtHome();
        Hold(1900, needed - .5f);
        Hold(1900, needed - .5f);
        Assert.Null(Scenes.Find<TextInput>());
        Hold(1900, needed + .2f);
        var message = Scenes.Find<TextInput>()!;
        message.Value = "It broke";
        Input.Keys.Add(Key.F2); // once more
        Frame(2);
        Input.Keys.Clear();
        Assert.Equal("It broke", message.Value);
        Troubleshooter.Instance!.HideScreen();
        Hold(20, needed + .2f);
        Assert.True(DebugPanel.IsShown);
        DebugPanel.Hide();

        StartRaid();
        Hold(20, needed + .2f);
        Assert.False(DebugPanel.IsShown);
    }

    /// <summary>The log may become very long, since another machine can cause a line in each frame. A report contains only its end.</summary>
    [Fact]
    public void A_report_takes_along_the_end_of_an_endless_log()
    {
        StartAtHome();
        for (var i = 0; i < 3000; i++) Log.Info($"{new string('x', 1000)} {i}");
        Troubleshooter.Instance!.WriteLogFile();
        var written = Files.Read("log.txt")!;
        Assert.InRange(written.Length, 500_000, 1_100_000);
        Assert.Contains("x 2999", written);
    }

    [Theory]
    [InlineData("250", 250)]
    [InlineData("1e30", 999_999_999)]
    [InlineData("-5", 0)]
    [InlineData("NaN", 40)]
    [InlineData("much", 40)]
    public void The_panel_takes_only_numbers_that_fit(string typed, int gold)
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Set(40);
        DebugPanel.Show();
        var field = Option("Gold").InChildren<TextInput>(inactive: true)!;
        field.EndEdit.Raise(field.Value = typed);
        Assert.Equal((gold, $"{gold}"), (ResourceManager.Instance.Gold.Amount, field.Value));
    }

    [Fact]
    public void Every_button_that_calls_an_enemy_brings_one()
    {
        StartAtHome();
        DebugOptions.Current.DevScene();
        Until(() => Q.IsRunning && Q.FP.Exists(Q.Me), "The scene for trials");
        DebugPanel.Show();
        var (before, calls) = (Q.FV.Count<Enemy>(), Option("SpawnFodder").Parent!.Children);
        foreach (var call in calls) call.Get<Button>()!.Click(new());
        Frame(20);
        Assert.Equal(before + 10, Q.FV.Count<Enemy>());
    }

    [Fact]
    public void Of_two_keys_the_first_calls_its_enemies_around_the_spawner()
    {
        // The raid puts no enemies where players land, so all enemies near this place are the spawner's.
        StartRaid();
        var landing = Q.FV.Ref<Transform3D>(Q.Me).Position;
        var spawner = new DebugEnemySpawner { NumberOfEnemiesToSpawn = 5, SpawnRadius = 3, SpawnOffset = landing.ToVector() };
        Scenes.Add(new Node { spawner });
        Input.Keys.UnionWith([Key.Y, Key.U]);
        Frame(10);
        var near = 0;
        foreach (var enemy in Q.FV.Each<Enemy>())
            if (FixedVector3.Distance(Q.FV.Ref<Transform3D>(enemy).Position, landing) < 6) near++;
        Assert.Equal(5, near);
    }

    [Fact]
    public void A_screen_can_pause_a_raid_for_one()
    {
        StartRaid();
        var screen = new PausingScreen { Content = new(), PauseGameInSolo = true };
        Scenes.Add(new UiRect { screen, screen.Content });
        screen.Show();
        Frame(10);
        var time = Q.FV.Global.TimeSpentInRaid;
        Frame(30);
        Assert.Equal(time, Q.FV.Global.TimeSpentInRaid);
        screen.Hide();
        Frame(30);
        Assert.True(Q.FV.Global.TimeSpentInRaid > time);
    }
}
