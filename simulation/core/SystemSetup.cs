namespace Draskel.Simulation;

/// <summary>The steps of a tick. Signals reach the systems in the same order, so a change to it changes the game's rules.</summary>
public static class SystemSetup
{
    /// <summary>Creates the same list for the headquarters, for raids and for deathmatches. Systems look at the session's config themselves.</summary>
    public static SystemBase[] CreateSystems(SessionConfig config) =>
    [
        // What everything else stands on: physics, navigation, the map's entities and the players' connections.
        new PlaceholderSystem("culling"),
        new PhysicsSystem(),
        new PlaceholderSystem("debug commands"),
        new NavigationSystem(),
        new MapEntitySystem(),
        new PlayerConnectionSystem(),

        // Changes to the map come before all that lives on it.
        new InjectAssetSystem(),
        new UtilsSystem(),

        // Enemies and bots decide, then players' characters move. `NavigationSystem` moves enemies and bots.
        new EnemySystem(),
        new EnemySpawningSystem(),
        new AISystem(),
        new DashSystem(),
        new MovementSystem(),
        new PlayerSpawnSystem(),

        // Weapons fire before fire and poison hurt their victims. Characters drop their items after they were killed.
        new WeaponSystem(),
        new HealthSystem(),
        new InventorySystem(),
        new PickableSystem(),
        new TargetSystem(),
        new LastStandSystem(),
        new KnockDownSystem(),

        // Scores, rewards and the raid's end depend on the result of the fighting.
        new ScoreSystem(),
        new PerkSystem(),
        new RaidSystem(),
        new DeathmatchSystem(),
        new ExtractionSystem(),

        new ProjectileSystem(),
        new MapLeaderSystem(),
        new InteractableSystem(),
        new QuickActionItemSystem(),
        new DamageAreaSystem(),
        new ExplosiveBarrelSystem(),
        new DoorSystem(),
        new EntityMotionReplicatorSystem(),
        new TeamSystem(),

        // When the raid starts, `PlayerSystem` equips the bots. Teams and scores are ready by then.
        new PlayerSystem(),
        new BarkingSystem(),
        new NPCSystem(),
        new KnockBackSystem(),
        new PassiveItemSystem(),
        new StunSystem(),
        new ArmorSystem(),
        new HealingAreaSystem(),
        new AutomaticTurretSystem(),
        new InvisibilityAreaSystem(),
        new SpeedModifierSystem(),
        new SpeedModifierAreaSystem(),
        new MineSystem(),
        new ExecutionSystem(),
        new PinataSystem(),
        new DroneSystem(),
        new DogSystem(),
    ];
}
