namespace Draskel.Client;

/// All managers, screens and cameras. Maps come and go beside it.
static class MainScene
{
    static readonly string[] worlds = ["mode_desert", "mode_apo", "mode_rome", "mode_constru", "mode_resi", "mode_scifi"];

    [Scene(GameScenes.Main)]
    static Node Build()
    {
        PlayData[] raids = [.. worlds.Select(GameAssets.Find<PlayData>)];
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
            new Node("Statistics") { new PlayerStatisticsManager() },
            HelicopterShadowManager.Build(),
            new Node("Projectiles") { new ProjectileEvents() },
            new Node("Particles") { new ParticlePoolingManager() },
            new Node("Reports") { new Troubleshooter() },
            CameraManager.Build(),
            PlayerControlsManager.Build(),
            new Node("Hints") { new InspectableManager() },
            new Node("Numbers") { new DamageNumbersDisplayer() },
            HUDManager.Build(),
            UIManager.Build(raids),
        };

        // Whoever is connected last begins the game: everybody has to be there.
        main.Add(new Node("Social") { new SocialManager() });
        return main;
    }
}
