/*
 * Drives whole starts and reloads of the game through its static managers, and checks what stands
 * in the scene afterwards. Most tests bring the player home first, act, and then let frames pass
 * until the state they wait for is reached. The others need no start: they look at how managers
 * replace each other, at the settings and at the log.
 */
namespace Draskel.Client.Tests;

public sealed class StartTests : PlayedTest
{
    private sealed class Keeper : Manager<Keeper>;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Of_two_managers_the_new_one_stays_unless_they_outlive_scenes(bool outlive)
    {
        // The first keeper is in the scene before the second one is made. With outlive true the
        // pair must be alive as (true, false), otherwise as (false, true).
        var (first, second) = (InScene(new Keeper { OutlivesScenes = outlive }), InScene(new Keeper { OutlivesScenes = outlive }));
        Assert.Same(outlive ? first : second, Keeper.Instance);
        Assert.Equal((outlive, !outlive), (first.Alive(), second.Alive()));
        Keeper.Instance!.Node.Destroy();
        Assert.Null(Keeper.Instance);
    }

    [Fact]
    public void A_reload_saves_and_leads_home_again_with_everything_there_once()
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Set(321);
        InitializationManager.Instance!.ReloadGame();
        Frame();
        // Fetched only after the frame, so that the splash belongs to the manager that is there
        // once the reload has begun.
        var splash = InitializationManager.Instance!.SplashCanvas;
        Assert.True(splash.Active);
        Until(() => !splash.Active, "The end of the splash");

        Assert.Equal((true, 321), (IsAtHome, ResourceManager.Instance!.Gold.Amount));
        Assert.False(UIManager.Instance!.LoadingScreen.Active);
        Assert.Single(Scenes.FindAll<DeepLinkAttribution>());
        Assert.Single(Scenes.FindAll<UIManager>());
    }

    [Fact]
    public void A_newcomer_wears_what_he_can_and_nothing_that_he_has_yet_to_learn()
    {
        StartAtHome();
        var skills = SkillTreeManager.Instance!.UpgradeStats;
        // Both directions count: an unlocked slot must hold an item, and a locked one must be
        // empty.
        Assert.All(LoadoutSlot.All, slot => Assert.Equal(
            EquipmentSlots.IsUnlocked(skills, slot.Slot), !EquipmentSlots.ItemOf(Q.FP, Q.Me, slot.Slot).IsNull()));
        // Without a locked slot, the check above would say nothing about what he has yet to learn.
        Assert.Contains(LoadoutSlot.All, slot => !EquipmentSlots.IsUnlocked(skills, slot.Slot));
    }

    [Fact]
    public void A_newcomer_is_armed_even_if_no_server_answered_at_his_first_start()
    {
        Backend.Failures["Login"] = new Online.BackendUnreachableException("The server doesn't answer.");
        Scenes.Load(GameScenes.Start);
        Until(static () => Words().Contains("Connection Error"), "The note about the server");
        Backend.Failures.Clear();
        // The login fails until the failures are cleared, so only this second start can lead home.
        InitializationManager.Instance!.ReloadGame();
        Until(static () => IsAtHome, "The headquarters");
        Assert.False(EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull());
    }

    [Fact]
    public void The_splash_goes_even_when_its_fade_is_killed()
    {
        StartAtHome();
        Frame(10);
        Tweens.KillAll();
        // No frame passes after the kill, so killing the fade must itself hide the splash.
        Assert.False(InitializationManager.Instance!.SplashCanvas.Active);
    }

    [Fact]
    public void The_settings_leave_out_no_gradient_and_name_only_templates_that_exist()
    {
        var settings = GameSettings.Instance;
        Assert.All(Enum.GetValues<GameSettings.ColorGradientType>(), type => Assert.NotNull(settings.GetGradient(type)));
        Assert.All(Enum.GetValues<Difficulty>(), difficulty => Assert.NotNull(settings.GetDifficultyData(difficulty)));
        for (var rarity = Rarity.Common; rarity <= Rarity.Legendary; rarity++)
        {
            var data = settings.GetQualityData(rarity);
            Assert.All(new[] { data.PickableBeamPrefab, data.PickablePickupEffectPrefab, data.PickableTrailPrefab },
                name => Assert.Contains(name, Content.Templates));
            Assert.Equal(data.Color, settings.GetRarityData(rarity).Color);
        }
        // A rarity outside the range gets data without a beam and the gradient of Common, not an
        // exception.
        Assert.Null(settings.GetQualityData((Rarity)7).PickableBeamPrefab);
        Assert.Equal(settings.GetRarityGradient(Rarity.Common), settings.GetRarityGradient((Rarity)7));
    }

    [Fact]
    public void A_silent_channel_still_tells_what_went_wrong()
    {
        var (lines, channel) = (new List<string>(), new LogTolvanhex.Logger("Save", "magenta") { LogEnabled = true });
        Log.Written.Subscribe(this, line => lines.Add(line.Text));
        channel.Log("Game saved!");
        channel.LogEnabled = false;
        channel.Log("Game saved!");
        channel.LogFormat("{0}", "Game saved!");
        channel.LogWarning("Old");
        channel.LogError("Lost");
        channel.LogException(new IOException("Full"));
        const string mark = "<b>[<color=magenta>Save</color>]</b>";
        // Six calls come before this, but only four lines: the silent channel drops the second Log
        // and the LogFormat, while warning, error and exception still get through. The exception
        // carries no channel mark.
        Assert.Equal([$"{mark} Game saved!", $"WARNING: {mark} Old", $"ERROR: {mark} Lost", "IOException: Full"], lines);
        Assert.Equal(2, Faults().Length);
    }
}
