namespace Draskel.Lockstep;

/// <summary>The one table of collision layers: simulation and views both read it.
/// Masks are numbers that the compiler works out, since rules ask for them thousands of times in a tick.</summary>
public static class Layers
{
    /// <summary>Scenery without rules.</summary>
    public const int Default = 0;
    public const int Floor = 1;
    public const int IgnoreRaycast = 2;
    /// <summary>Blocks, houses, gates, fences.</summary>
    public const int Walls = 3;
    /// <summary>Players and bots.</summary>
    public const int Players = 4;
    public const int Interface = 5;
    public const int Enemies = 6;
    /// <summary>Barrels, pots, cash machines, practice targets.</summary>
    public const int Neutral = 7;
    /// <summary>The headquarters character in menus.</summary>
    public const int Rendering = 8;
    /// <summary>Extraction, doors, pickables, areas, mines.</summary>
    public const int Triggers = 9;
    /// <summary>Turrets, and walls that characters set up.</summary>
    public const int Deployables = 10;
    /// <summary>Containers and stations: they only block the way.</summary>
    public const int Props = 11;
    public const int Projectiles = 12;
    /// <summary>Dog and drones.</summary>
    public const int Companions = 13;

    /// <summary>No companions: only players and turrets of the own team are spared, so a dog would be shot by its owner.</summary>
    public static LayerMask PlayerHits => new(1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables);
    public static LayerMask EnemyHits => new(1 << Players | 1 << Deployables | 1 << Companions);
    /// <summary>What explosions of barrels and mines hit.</summary>
    public static LayerMask BlastHits => new(1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables | 1 << Companions);
    /// <summary>What the map's turrets hit.</summary>
    public static LayerMask TurretHits => new(1 << Players);
    /// <summary>What hacked and thrown turrets and companions hit.</summary>
    public static LayerMask AllyHits => new(1 << Players | 1 << Enemies);
    /// <summary>What blocks the view.</summary>
    public static LayerMask Sight => new(1 << Walls);
    public static LayerMask Ground => new(1 << Floor);
    /// <summary>What nobody gets through.</summary>
    public static LayerMask Scenery => new(1 << Walls | 1 << Props);
    /// <summary>What ends a knock-back or a knock-down.</summary>
    public static LayerMask Push => new(1 << Floor | 1 << Walls);
    /// <summary>What a walking player bumps into.</summary>
    public static LayerMask Solid => new(1 << Walls | 1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables | 1 << Props);
    /// <summary>The solid layers whose bodies give way.</summary>
    public static LayerMask Characters => new(1 << Players | 1 << Enemies);
    /// <summary>What sets off a trigger. Projectiles don't: they look for their targets themselves.</summary>
    public static LayerMask TriggerGuests => BlastHits;
}
