using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The headquarters' layer, and the way from there into a raid.
public sealed partial class HUDManager
{
    /// The way into the raid. Forcing: without another lesson.
    public void TryDeploy(bool forcing = false)
    {
        var manager = GameManager.Instance!;
        // In these chapters the story still has something to say.
        if (!manager.AvoidFTUE && manager.StoryIndex is 0 or 1 or 3 or 7) return;
        if (manager.IsCurrentWorldLocked())
        {
            UIManager.Toast("Carry a key card out of the last map first");
            return;
        }
        if (!forcing && Prefs.Get("helped_extract", 0) == 0)
        {
            Prefs.Set("helped_extract", 1);
            UIManager.Instance!.GetScreen<HelperFTUR_Screen>()?.DisplayHelper(HelperFTUR_Screen.TypeHelper.Extract);
            return;
        }

        if (!RaidEntry.CanPay)
        {
            var message = $"You need <sprite name=gold> {RaidEntry.Price} to start the game";
            DialogScreen.Show(DialogScreen.DialogType.Warning, "Not enough cash", message, () => { }, null);
            return;
        }
        Tracking.TrackEvent("HQ_Play_Raid", new() { ["raid_id"] = manager.currentWorldIndex });
        SocialManager.Instance!.SetReadyStatus(true);
    }

    public void DisplayRaidSelection()
    {
        UIManager.Instance!.ShowPopup<RaidSelectionScreen>();
        Tracking.TrackEvent("HQ_Maps_Opened");
    }

    UiRect BuildLobby()
    {
        var play = new JuicyButton { Caption = "Play", Lettering = Theme.Display, Style = ButtonStyle.Next };
        play.Clicked.Subscribe(play, () => TryDeploy());
        var settings = new JuicyButton { Icon = Icon.Gear, Style = ButtonStyle.Tool, OtherKey = Key.Escape };
        settings.Clicked.Subscribe(settings, () => UIManager.Instance!.ShowPopup<SettingsScreen>());
        return new UiRect("Lobby HUD", At.Full())
        {
            new Canvas { SortingOrder = Orders.Hud }, InLobbyHUD,
            new UiRect("Level", At.TopLeft(230, -60, 400, 90)) { new Painted(PaintLevel) { HitTarget = false } },
            new UiRect("Settings", At.TopRight(-90, -56, 120, 82)) { settings },
            SelectedPlayDataDisplay.Build(),
            PlaceButton("Loadout", "backpack", 0, static () => UIManager.Instance!.ShowPopup<PlayerStashScreen>()),
            new UiRect("Play", At.BottomRight(-240, 110, 400, 130)) { play },
        };
    }

    /// One below the other, on the left.
    static UiRect PlaceButton(string name, string picture, int place, Action open)
    {
        var button = new JuicyButton { Style = ButtonStyle.Second, Clicked = { open } };
        return new(name, At.Left(110, 189 - 136 * place, 150, 122))
        {
            button,
            HudParts.Drawing((paint, area) =>
            {
                paint.Picture(picture, Rect.Around(new(area.Centre.X, area.Y + 38), 76));
                paint.Text(Theme.Caption, name, new(area.Centre.X, area.Bottom - 28), Theme.Text, Align.Centre);
            }),
        };
    }

    static void PaintLevel(Painter paint, Rect area)
    {
        if (LevelManager.Instance is not { } level || SocialManager.Instance is not { } social) return;
        var (within, whole) = (level.GetCurrentLevelXP(), level.GetCurrentLevelMaxXP());
        paint.Glass(area, area.Height / 2);
        LevelDisc.Draw(paint, new Vector2(area.X + 45, area.Centre.Y), level.CurrentLevelDisplay);
        paint.Text(Theme.Label, social.Account.DisplayName, new Vector2(area.X + 96, area.Y + 30), Theme.Text);
        var end = new Vector2(area.Right - 28, area.Y + 31);
        paint.Text(Theme.Caption, $"{within:N0} / {whole:N0}", end, Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new Rect(area.X + 94, area.Y + 54, 278, 16), within / (float)whole, Theme.Accent);
    }
}
