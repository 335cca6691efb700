namespace Draskel.Lockstep;

/// <summary>All collision layers, for the simulation and the views.
/// <para>Masks are written as constants, since rules use them thousands of times in a tick.</para></summary>
public static class Layers
{
    /// <summary>Objects that no rule concerns.</summary>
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
    /// <summary>Characters that menus show, such as the player's own.</summary>
    public const int Rendering = 8;
    /// <summary>Extraction, doors, pickables, areas, mines.</summary>
    public const int Triggers = 9;
    /// <summary>Turrets, and walls that characters set up.</summary>
    public const int Deployables = 10;
    /// <summary>Containers, stations and low walls: they block the way, but neither shots nor views.</summary>
    public const int Props = 11;
    public const int Projectiles = 12;
    /// <summary>Dog and drones.</summary>
    public const int Companions = 13;

    /// <summary>What players' shots hit. Companions aren't included, so players can't shoot dogs and drones.</summary>
    public static LayerMask PlayerHits => new(1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables);
    public static LayerMask EnemyHits => new(1 << Players | 1 << Deployables | 1 << Companions);
    /// <summary>What explosions of barrels and mines hit.</summary>
    public static LayerMask BlastHits => new(1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables | 1 << Companions);
    /// <summary>What the map's turrets aim at until they are hacked. Their shots can also hit enemies.</summary>
    public static LayerMask TurretHits => new(1 << Players);
    /// <summary>What companions aim at, and also turrets that players have thrown, and the map's turrets once they are hacked.</summary>
    public static LayerMask AllyHits => new(1 << Players | 1 << Enemies);
    /// <summary>What blocks the view.</summary>
    public static LayerMask Sight => new(1 << Walls);
    public static LayerMask Ground => new(1 << Floor);
    /// <summary>What no character can get through.</summary>
    public static LayerMask Scenery => new(1 << Walls | 1 << Props);
    /// <summary>What ends a knock-back or a knock-down.</summary>
    public static LayerMask Push => new(1 << Floor | 1 << Walls);
    /// <summary>What a walking player bumps into.</summary>
    public static LayerMask Solid => new(1 << Walls | 1 << Players | 1 << Enemies | 1 << Neutral | 1 << Deployables | 1 << Props);
    /// <summary>The layers whose bodies can be pushed aside.</summary>
    public static LayerMask Characters => new(1 << Players | 1 << Enemies);
    /// <summary>What sets off a trigger. Projectiles don't: they look for their targets themselves.</summary>
    public static LayerMask TriggerGuests => BlastHits;
}
