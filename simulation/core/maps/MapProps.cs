namespace Draskel.Simulation;

/// <summary>The names of all props that maps can use. They are sorted by whether players expect to bump into them.
/// <para>Maps are checked without the engine, which builds the props. A test compares both lists with the catalogue of props that can be
/// drawn.</para></summary>
public static class MapProps
{
    /// <summary>Props that players can't walk through. Each has to stand on an obstacle of the same position and size.</summary>
    public static IReadOnlyList<string> Solid { get; } =
    [
        "adobe", "barrier", "boulder", "bus", "car", "column", "concrete", "container", "core", "crates", "digger", "fence", "hedge",
        "helicopter", "house", "hut", "low_wall", "machine", "pipes", "plane", "planter", "plinth", "rail", "rock", "rubble", "ruin",
        "sandbags", "scaffold", "shop", "silo", "stall", "statue", "temple", "tower", "tree", "truck", "villa", "wagon", "well",
    ];

    /// <summary>Players walk through or under these: they are flat, high up, thin or soft.</summary>
    public static IReadOnlyList<string> Passable { get; } =
    [
        "awning", "board", "cone", "court", "crane", "cypress", "dish", "flag", "flowers", "grass", "lamp", "lights", "mud", "neon",
        "palm", "paving", "pond", "ribs", "road", "rug", "sand", "scorch", "sign", "stones", "strip",
    ];
}
