namespace Draskel.Generation;

/// A raid for several players. Every machine draws the same one from its plan and the relay's seed, so that no player can choose it.
public static class SharedRaid
{
    /// What a relay needs to step raids for several players.
    public static SessionRules Rules(AssetDatabase assets) =>
        new(new DraskelGame(), assets, (plan, seed) => Draw(plan, seed, assets)) { Hash = HashOf(assets) };

    /// See `SessionRules.Hash`.
    public static ulong HashOf(AssetDatabase assets) => assets.Hash ^ Recording.HashOf(Simulation.GameSchema.Instance);

    /// Reads the designers' data that the build has put beside the program.
    public static SessionRules ReadRules() => Rules(GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets);

    /// All that the raid's session starts with. Null: the plan names no mode for several players, or has too many of them.
    public static RuntimeConfig? Draw(RaidPlan plan, int seed, AssetDatabase assets)
    {
        // The lesson would take the choice of raids away from players who are taken along.
        var mode = assets.All.OfType<PlayData>().FirstOrDefault(mode => mode.id == plan.Mode && mode.id != PlayData.Intro);
        if (mode == null || plan.People > RuntimeConfig.MostPlayers) return null;
        var raid = mode.Describe(NewConfig(), plan.People == 0 ? RuntimeConfig.UnknownPlayers : plan.People, plan.IsAlone, assets);
        raid.Seed = seed;
        var generator = new RaidGenerator(
            assets, assets.All.OfType<ItemDatabase>().Single(), assets.All.OfType<BalancingSettings>().Single(), new ClientRandom(seed));
        raid.Content = [.. generator.GenerateRaid(mode).ToCommands().Select(Simulation.GameSchema.Commands.Encode)];
        return raid;
    }

    /// A configuration with the settings that are the same in all modes.
    public static RuntimeConfig NewConfig() => new()
    {
        GameplaySettings = AssetGuid.Of("gameplay"), MinEnemySpawnDistance = 256,
        SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30,
    };
}
