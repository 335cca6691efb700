namespace Draskel.Lockstep;

/// The one table of collision layers: simulation and views both read it.
public static class Layers
{
    /// Scenery without rules.
    public const int Default = 0;
    public const int Floor = 1;
    public const int IgnoreRaycast = 2;
    /// Blocks, houses, gates, fences.
    public const int Walls = 3;
    /// Players and bots.
    public const int Players = 4;
    public const int Interface = 5;
    public const int Enemies = 6;
    /// Barrels, pots, cash machines, practice targets.
    public const int Neutral = 7;
    /// The headquarters character in menus.
    public const int Rendering = 8;
    /// Extraction, doors, pickables, areas, mines.
    public const int Triggers = 9;
    /// Turrets.
    public const int Deployables = 10;
    /// Containers and stations: they only block the way.
    public const int Props = 11;
    public const int Projectiles = 12;
    /// Dog and drones.
    public const int Companions = 13;

    /// No companions: only players and turrets of the own team are spared, so a dog would be shot by its owner.
    public static LayerMask PlayerHits { get; } = Of(Players, Enemies, Neutral, Deployables);
    public static LayerMask EnemyHits { get; } = Of(Players, Deployables, Companions);
    /// Of barrels and mines.
    public static LayerMask BlastHits { get; } = Of(Players, Enemies, Neutral, Deployables, Companions);
    /// Of the map's turrets.
    public static LayerMask TurretHits { get; } = Of(Players);
    /// Of hacked and thrown turrets, and of companions.
    public static LayerMask AllyHits { get; } = Of(Players, Enemies);
    /// What blocks the view.
    public static LayerMask Sight { get; } = Of(Walls);
    public static LayerMask Ground { get; } = Of(Floor);
    /// What nobody gets through.
    public static LayerMask Scenery { get; } = Of(Walls, Props);
    /// What ends a knock-back or a knock-down.
    public static LayerMask Push { get; } = Of(Floor, Walls);
    /// What a walking player bumps into.
    public static LayerMask Solid { get; } = Of(Walls, Players, Enemies, Neutral, Deployables, Props);
    /// Of the solid ones, those that give way.
    public static LayerMask Characters { get; } = Of(Players, Enemies);
    /// Who sets off a trigger. Projectiles don't: they look for their targets themselves.
    public static LayerMask TriggerGuests { get; } = BlastHits;

    private static LayerMask Of(params ReadOnlySpan<int> layers)
    {
        var bits = 0;
        foreach (var layer in layers) bits |= 1 << layer;
        return new LayerMask(bits);
    }
}
