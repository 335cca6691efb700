namespace Draskel.Simulation;

/// <summary>The props that maps can name, as far as the rules care: whether players expect to bump into them.
/// Maps are checked without the engine, which builds the props; a test holds both lists against its catalogue.</summary>
public static class MapProps
{
    /// <summary>Each stands on an obstacle of its own place and size.</summary>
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
