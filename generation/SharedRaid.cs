namespace Draskel.Generation;

/// <summary>A raid for several players. Each player's game and the relay generate the same one from its plan and a seed. The seed comes from the relay, so that
/// no player can choose what is in the raid.</summary>
public static class SharedRaid
{
    /// <summary>What a relay needs to step raids for several players.</summary>
    public static SessionRules Rules(AssetDatabase assets) =>
        new(new DraskelGame(), assets, (plan, seed) => Draw(plan, seed, assets)) { Hash = HashOf(assets) };

    /// <summary>The hash by which relay and games notice that their rules or data differ (<c>SessionRules.Hash</c>).</summary>
    public static ulong HashOf(AssetDatabase assets) => assets.Hash ^ RecordingReader.HashOf(Simulation.GameSchema.Instance) ^ Code;

    /// <summary>The hash of the code that decides what happens in a raid: of this project, the simulation and its framework.</summary>
    private static ulong Code => SourceCode.Hash ^ Simulation.SourceCode.Hash ^ Lockstep.SourceCode.Hash;

    /// <summary>Reads the designers' data that the build has put beside the program.</summary>
    public static SessionRules ReadRules() => Rules(GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets);

    /// <summary>The configuration with which the raid's session starts. Null: the plan names no mode for several players, or has too many players.</summary>
    public static RuntimeConfig? Draw(RaidPlan plan, int seed, AssetDatabase assets)
    {
        // The raid of the first lesson is never shared: a player who was taken along into it could no longer choose his raids.
        var mode = assets.All.OfType<PlayData>().FirstOrDefault(mode => mode.RaidId == plan.Mode && mode.RaidId != PlayData.Intro);
        if (mode == null || plan.People > RuntimeConfig.MostPlayers) return null;
        var raid = mode.Describe(NewConfig(), plan.People == 0 ? RuntimeConfig.UnknownPlayers : plan.People, plan.IsAlone, assets);
        raid.Seed = seed;
        var generator = new RaidGenerator(
            assets, assets.All.OfType<ItemDatabase>().Single(), assets.All.OfType<BalancingSettings>().Single(), new ClientRandom(seed));
        raid.Content = [.. generator.GenerateRaid(mode).ToCommands().Select(Simulation.GameSchema.Commands.Encode)];
        return raid;
    }

    /// <summary>A configuration with the settings that are the same in all modes.</summary>
    public static RuntimeConfig NewConfig() => new()
    {
        GameplaySettings = AssetGuid.Of("gameplay"), MinEnemySpawnDistance = 256,
        SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30,
    };
}
