namespace Draskel.Lockstep;

/// The one table of collision layers: simulation and views both read it.
/// Masks are numbers that the compiler works out, since rules ask for them thousands of times in a tick.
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
    public static LayerMask PlayerHits => new(1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables);
    public static LayerMask EnemyHits => new(1 << Players | 1 << Deployables | 1 << Companions);
    /// What explosions of barrels and mines hit.
    public static LayerMask BlastHits => new(1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables | 1 << Companions);
    /// What the map's turrets hit.
    public static LayerMask TurretHits => new(1 << Players);
    /// What hacked and thrown turrets and companions hit.
    public static LayerMask AllyHits => new(1 << Players | 1 << Enemies);
    /// What blocks the view.
    public static LayerMask Sight => new(1 << Walls);
    public static LayerMask Ground => new(1 << Floor);
    /// What nobody gets through.
    public static LayerMask Scenery => new(1 << Walls | 1 << Props);
    /// What ends a knock-back or a knock-down.
    public static LayerMask Push => new(1 << Floor | 1 << Walls);
    /// What a walking player bumps into.
    public static LayerMask Solid => new(1 << Walls | 1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables | 1 << Props);
    /// The solid layers whose bodies give way.
    public static LayerMask Characters => new(1 << Players | 1 << Enemies);
    /// What sets off a trigger. Projectiles don't: they look for their targets themselves.
    public static LayerMask TriggerGuests => BlastHits;
}
