using Draskel.Engine.Themes;

namespace Draskel.Client;

/// All managers, screens and cameras. Maps come and go beside it.
static class MainScene
{
    static readonly string[] worlds = ["mode_desert", "mode_apo", "mode_rome", "mode_constru", "mode_resi", "mode_scifi"];

    [Scene(GameScenes.Main)]
    static Node Build()
    {
        Joystick move = new() { DeadZone = .1f }, aim = new();
        PlayData[] raids = [.. worlds.Select(GameAssets.Find<PlayData>)];
        var inRaid = new Group();
        var main = new Node
        {
            new Node("Save") { new SaveManager() },
            new Node("Timers") { new TimerManager() },
            new Node("Performance") { new PerformanceManager() },
            new Node("Resolution") { new ScreenResolution() },
            new Node("Audio") { new AudioManager() },
            new Node("Currencies") { new ResourceManager() },
            new Node("Level") { new LevelManager() },
            new Node("Skills") { new SkillTreeManager() },
            new Node("Player")
            {
                new PlayerDataManager { StarterItems = ["outfit_1", "rifle", "vest", "bandage", "grenade", "smg", "bandage"] },
            },
            new Node("Game") { new GameManager { AvoidFTUE = true, PlayDataInfo = new() { availablePlayDatas = raids } } },
            new Node("Sessions") { new MultiplayerManager(), new CustomCallbacks(), new LocalInput() },
            new Node("Raid") { new RaidManager() },
            new Node("Surroundings") { new Surroundings() },
            new Node("Effects") { new RaidEffects(), new RaidSounds() },
            new Node("Reports") { new Troubleshooter() },
            CameraManager.Build(),
            new UiRect("Controls", At.Full())
            {
                new Canvas { SortingOrder = -1 }, new PlayerControlsManager { MovementJoystick = move, AimJoystick = aim }, new MouseAim(),
                new UiRect("Move", At.BottomLeft(256, 256, 300, 300)) { move },
                new UiRect("Aim", At.BottomRight(-256, 256, 300, 300)) { aim },
            },
            RaidHud.Build(inRaid),
            HUDManager.BuildLobby(out var inLobby),
            new Node("HUD") { new HUDManager { InRaidHUD = inRaid, InLobbyHUD = inLobby } },
            Screens(raids),
        };

        // Whoever is connected last begins the game: everybody has to be there.
        main.Add(new Node("Social") { new SocialManager() });
        return main;
    }

    static UiRect Screens(PlayData[] raids)
    {
        var (loading, currencies) = (Cover.Build("Loading", new Group(), null), new DynamicCurrencyDisplayer { HitTarget = false });
        var reconnecting = new UiRect("Reconnecting", At.Top(0, -160, 400, 60)) { new Plate(Ground.Glass), new Text { Value = "Reconnecting…", Style = Theme.Label } };
        var (blocker, lessonBlocker) = (Blocker("Blocker"), Blocker("Lesson blocker"));
        var notices = new UiRect("Notices", At.Top(0, 0, 620, 10));
        reconnecting.Active = false;
        return new UiRect("Screens", At.Full())
        {
            new Canvas { SortingOrder = 10 },
            new UIManager
            {
                LoadingScreen = loading, currencyDisplayer = currencies, reconnectText = reconnecting,
                RaycastBlock_OBJ = blocker, RaycastBlock_TUTO = lessonBlocker, _notificationContainer = notices,
            },
            MatchmakingScreen.Build(),
            RaidSelectionScreen.Build(raids.Length),
            PlayScreen.Build(raids),
            SettingsScreen.Build(),
            ChooseNameScreen.Build(),
            HelperFTUR_Screen.Build(),
            InventoryScreen.Build(),
            ExploreSuccessPopup.Build(),
            HUDGameOver.Build(),
            DialogScreen.Build(),
            new UiRect("Currencies", At.TopRight(-660, -56, 680, 64)) { new Canvas { OverrideSorting = true, SortingOrder = 20, TakesHits = false }, currencies },
            notices, reconnecting, blocker, lessonBlocker, loading,
        };
    }

    static UiRect Blocker(string name)
    {
        var blocker = new UiRect(name, At.Full()) { new Canvas { OverrideSorting = true, SortingOrder = 400 }, new Painted(static (_, _) => { }) };
        blocker.Active = false;
        return blocker;
    }
}
