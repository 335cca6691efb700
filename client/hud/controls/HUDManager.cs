using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What is always on the screen: one layer in raids, another one at home.
public sealed class HUDManager : Manager<HUDManager>
{
    const float SecondsUntilOver = 2;

    public required Group InRaidHUD { get; init; }
    public required Group InLobbyHUD { get; init; }

    /// The way into the raid. Forcing: without another lesson.
    public void TryDeploy(bool forcing = false)
    {
        var manager = GameManager.Instance!;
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

        var price = manager.PlayData.cost;
        if (SocialManager.Instance!.IsLeader && !ResourceManager.Instance!.gold.CanRemove(price))
        {
            DialogScreen.Show(DialogScreen.DialogType.Warning, "Not enough cash", $"You need <sprite name=gold> {price} to start the game", () => { }, null);
            return;
        }
        Tracking.TrackEvent("HQ_Play_Raid", new() { ["raid_id"] = manager.currentWorldIndex });
        SocialManager.Instance.SetReadyStatus(true);
    }

    public void DisplayRaidSelection()
    {
        UIManager.Instance!.ShowPopup<RaidSelectionScreen>();
        Tracking.TrackEvent("HQ_Maps_Opened");
    }

    /// The headquarters' layer.
    public static UiRect BuildLobby(out Group group)
    {
        group = new Group();
        var play = new JuicyButton { Style = ButtonStyle.Next };
        play.Clicked.Subscribe(play, () => Instance!.TryDeploy());
        var settings = new JuicyButton { Icon = Icon.Gear, Style = ButtonStyle.Tool };
        settings.Clicked.Subscribe(settings, () => UIManager.Instance!.ShowPopup<SettingsScreen>());
        return new UiRect("Lobby HUD", At.Full())
        {
            new Canvas(), group,
            new UiRect("Level", At.TopLeft(230, -60, 400, 90)) { new Painted(PaintLevel) { HitTarget = false } },
            new UiRect("Settings", At.TopRight(-90, -56, 120, 82)) { settings },
            SelectedPlayDataDisplay.Build(),
            new UiRect("Play", At.BottomRight(-240, 110, 400, 130))
            {
                play, new UiRect("Word", At.Full()) { new Text { Value = "Play", Style = Theme.Display, Color = Theme.OnAccent } },
            },
        };
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Show(raid: true));
        MultiplayerManager.OnLobbyStarted.Subscribe(this, () => Show(raid: false));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () => UIManager.Instance?.HideAll());
        SimulationEvents.Subscribe<EventKilled>(this, OnKilled);
        SimulationEvents.Subscribe<EventPlayerCommittedExtraction>(this, OnExtracted);
        Show(raid: false);
    }

    protected override void OnFrame()
    {
        if (GameManager.Instance?.currentState == GameManager.State.Lobby && UIManager.Instance is { } screens && !screens.IsUIOpen())
        {
            if (Keys.Down(Key.Enter)) TryDeploy();
        }
        else if (Q.IsPlaying && Keys.Down(Key.Tab) && UIManager.Instance?.GetScreen<InventoryScreen>() is { } bag)
        {
            if (bag.IsOpen) bag.Hide();
            else bag.Show();
        }
    }

    void Show(bool raid)
    {
        (InRaidHUD.Alpha, InRaidHUD.Interactable, InRaidHUD.BlocksHits) = (raid ? 1 : 0, raid, raid);
        (InLobbyHUD.Alpha, InLobbyHUD.Interactable, InLobbyHUD.BlocksHits) = (raid ? 0 : 1, !raid, !raid);
        if (raid) UIManager.Instance?.currencyDisplayer.DisplayCurrency(TypeCurrencyDisplay.None);
    }

    void OnKilled(EventKilled killed)
    {
        if (!Q.IsMe(killed.character) || killed.HasActiveDefibrillator || UIManager.Instance?.GetScreen<HUDGameOver>() is not { } over) return;
        var mode = GameManager.Instance!.PlayData;
        var byPlayer = Q.FP.Has<PlayerLink>(killed.killer);
        over.Note([.. RaidManager.Instance!.LastWorn, .. RaidManager.Instance.LastCarried], RaidManager.Instance.LastGold, byPlayer ? mode.loseScore : 0);
        EndWith(over);
    }

    void OnExtracted(EventPlayerCommittedExtraction left)
    {
        if (!Q.IsMe(left.PlayerEntity) || UIManager.Instance?.GetScreen<ExploreSuccessPopup>() is not { } success) return;
        success.Note(new LoadoutInfo(left.PlayerEntity, Q.FP).backpack, RaidManager.Instance!.LastGold, GameManager.Instance!.PlayData.winScore);
        EndWith(success);
    }

    /// The raid goes on behind it, but no longer for this player.
    void EndWith(EndScreen screen)
    {
        InRaidHUD.Fade(0, SecondsUntilOver / 2);
        Invoke(screen.Show, SecondsUntilOver);
    }

    static void PaintLevel(Painter paint, Rect area)
    {
        if (LevelManager.Instance is not { } level || SocialManager.Instance is not { } social) return;
        var (within, whole) = (level.GetCurrentLevelXP(), level.GetCurrentLevelMaxXP());
        paint.Glass(area, area.Height / 2);
        LevelDisc.Draw(paint, new Vector2(area.X + 45, area.Centre.Y), level.CurrentLevelDisplay);
        paint.Text(Theme.Label, social.Account.DisplayName, new Vector2(area.X + 96, area.Y + 30), Theme.Text);
        paint.Text(Theme.Caption, $"{within:N0} / {whole:N0}", new Vector2(area.Right - 28, area.Y + 31), Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new Rect(area.X + 94, area.Y + 54, 278, 16), within / (float)whole, Theme.Accent);
    }
}
