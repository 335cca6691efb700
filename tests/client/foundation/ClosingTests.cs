namespace Draskel.Client.Tests;

/// <summary>A player who closes a screen is often already clicking on the next thing.</summary>
public sealed class ClosingTests : PlayedTest
{
    [Fact]
    public void A_click_counts_from_the_moment_in_which_a_screen_closes()
    {
        StartAtHome();
        Frame(200);
        var (ui, lost) = (UIManager.Instance!, new List<string>());
        var stash = ui.GetScreen<PlayerStashScreen>()!;
        var way = UiCamera.ToScreen(HUDManager.Instance!.TutorialButton(HUDManager.ButtonType.Loadout)!.Node.Position);
        foreach (var screen in ui.Screens)
        {
            if (screen is EndScreen or HelperScreen or MatchIntroScreen or InventoryScreen) continue;
            foreach (var wait in (int[])[0, 1, 4])
            {
                ui.HideAll();
                Frame(30);
                screen.Show();
                Frame(30);
                if (!screen.IsOpen) continue;
                screen.Hide();
                if (screen.IsOpen) continue;
                Frame(wait);
                (Input.Mouse, Input.LeftButton) = (way, true);
                Frame();
                Input.LeftButton = false;
                Frame(2);
                if (!stash.IsOpen) lost.Add($"{screen.Node.Name} {wait}");
            }
        }
        ui.HideAll();
        Assert.True(lost.Count == 0, string.Join(", ", lost));
    }
}
