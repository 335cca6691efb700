namespace Draskel.Simulation;

/// <summary>The steps of a tick. Signals reach the systems in the same order, so a change to it changes the game's rules.</summary>
public static class SystemSetup
{
    /// <summary>The same list for the headquarters, for raids and for deathmatches: systems look at the config themselves.</summary>
    public static SystemBase[] CreateSystems(SessionConfig config) =>
    [
        // The ground.
        new IdleSystem("culling"),
        new PhysicsSystem(),
        new IdleSystem("debug commands"),
        new NavigationSystem(),
        new MapEntitySystem(),
        new PlayerConnectionSystem(),

        // Changes to the world itself come before all that lives in it.
        new InjectAssetSystem(),
        new UtilsSystem(),

        // Enemies and bots decide, then all characters move.
        new EnemySystem(),
        new EnemySpawningSystem(),
        new AISystem(),
        new DashSystem(),
        new MovementSystem(),
        new PlayerSpawnSystem(),

        // Shots, then what they do. Killed characters drop their items after their health is gone.
        new WeaponSystem(),
        new HealthSystem(),
        new InventorySystem(),
        new PickableSystem(),
        new TargetSystem(),
        new LastStandSystem(),
        new KnockDownSystem(),

        // The raid's rules see the fight's result.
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

        // Bots get their things here when the raid starts: teams and scores are ready by then.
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
