namespace Draskel.Generation;

/// A raid for several. Every machine draws the same one from what the relay and the room's mode say, so that nobody can choose it.
public static class SharedRaid
{
    /// What a relay needs to step such raids.
    public static SessionRules Rules(AssetDatabase assets) => new(new DraskelGame(), assets) { Admits = room => TryDraw((RuntimeConfig)room, assets) };

    /// Reads the designers' data that the build has put beside the program.
    public static SessionRules ReadRules() => Rules(GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets);

    /// Puts the whole raid into what its session starts with. False: there is no such mode.
    public static bool TryDraw(RuntimeConfig room, AssetDatabase assets)
    {
        if (assets.Find<PlayData>(room.Mode) is not { } mode) return false;
        var generator = new RaidGenerator(
            assets, assets.All.OfType<ItemDatabase>().Single(), assets.All.OfType<BalancingSettings>().Single(), new ClientRandom(room.Seed));
        room.Content = [.. generator.GenerateRaid(mode).ToCommands().Select(Simulation.GameSchema.Commands.Encode)];
        return true;
    }
}
