/*
 * Wraps an Arena with two ready prototypes, "fighter" and "foe", and whatever assets a test adds.
 * A test places characters, may arm them or hit them directly, and then runs ticks with Step or
 * Story. All methods work on the arena's one frame, so setup done before a step is what its
 * systems see. Dispose also checks the arena's errors, so a test can still fail as it leaves its
 * using block.
 */
namespace Draskel.Simulation.Tests;

/// <summary>An empty floor on which characters of two teams and enemies stand, without players. All look along z.</summary>
internal sealed class Fight : IDisposable
{
    private readonly Arena _arena;

    public Fight(params Asset[] assets) : this(verified: true, assets) { }

    /// <summary>
    /// Both prototypes share Body, and with it shape and health. Only the fighter has a PlayerLink,
    /// which holds the team, and a LastStand. A test's own prototypes and configs must be given
    /// here, since Place and Arm refer to them by id.
    /// </summary>
    public Fight(bool verified, params Asset[] assets) => _arena = new Arena(verified: verified, assets:
    [
        Arena.Prototype("fighter", [.. Body(Layers.Players), new PlayerLinkPrototype(), new PlayerCharacterPrototype(),
            new LastStandPrototype
            {
                MaxCharges = 2, CurrentCharges = 2, DelayBeforeDeath = 30, RecoveryDuration = 1, GettingUpDuration = 1,
                InvulnerabilityFramesOnGettingDown = 30,
            },
            new DodgePrototype()]),
        Arena.Prototype("foe", [.. Body(Layers.Enemies), new EnemyPrototype(), new NavMeshSteeringAgentPrototype()]),
        .. assets,
    ]);

    /// <summary>A bullet that flies straight on until it hits something or has flown as far as it reaches.</summary>
    public static Asset[] Bullet(int speed) =>
    [
        new ProjectileConfig { Name = "bullet_config" },
        Arena.Prototype("bullet", new Transform3DPrototype(), Trigger(Layers.Projectiles, Fixed.Ratio(1, 10)), new ProjectilePrototype
        {
            Config = Arena.Ref<AssetRefProjectileConfig>("bullet_config"), TravelSpeed = speed, ShallExpireWithTraveledDistance = true,
        }),
    ];

    /// <summary>
    /// Names neither an offset nor a shape type, so the shape has its default type and sits at the
    /// entity's own place.
    /// </summary>
    public static PhysicsCollider3DPrototype Trigger(int layer, Fixed radius) =>
        new() { IsTrigger = true, Layer = layer, Shape = new() { Radius = radius } };

    /// <summary>A map with nothing but a wall across, which reaches half a unit to each side of <c>z</c>.</summary>
    public static MapAsset Wall(int z) => new()
    {
        Name = "field",
        StaticColliders =
        [
            new() { Layer = Layers.Walls, Position = new(0, 1, z), Type = ColliderShape.Box, Extents = new(3, 3, Fixed.Half) },
        ],
    };

    public Frame Frame => _arena.Frame;

    public IEnumerable<T> Raised<T>() where T : EventBase => _arena.Raised<T>();

    /// <summary>Runs these ticks, and returns the names of all events that begin with <c>subject</c>, without this word. Of equal names in a row, only the
    /// first is listed.</summary>
    public string Story(int ticks, string subject)
    {
        var names = new List<string>();
        for (var tick = 0; tick < ticks; tick++)
        {
            // Events are read after every single tick, so those of earlier ticks aren't lost. The
            // names of their types must begin with "Event", which is cut off.
            foreach (var name in _arena.Step().Events.Select(raised => raised.GetType().Name["Event".Length..]))
            {
                // Compares with the last name listed, not the last one raised. With subject
                // "Entity", the events EntityEntered, Damaged, EntityEntered give one "Entered",
                // also across ticks.
                if (name.StartsWith(subject, StringComparison.Ordinal) && name != names.LastOrDefault()) names.Add(name);
            }
        }

        return string.Join(' ', names.Select(name => name[subject.Length..]));
    }

    public EntityHandle Fighter(int team, Fixed x = default, Fixed z = default)
    {
        var entity = Place("fighter", x, z);
        // The prototype names no team, so it is written right after the spawn, before a tick can
        // see the fighter.
        Frame.Ref<PlayerLink>(entity).TeamId = (short)team;
        return entity;
    }

    /// <summary>
    /// A foe has no PlayerLink and so no team number.
    /// </summary>
    public EntityHandle Foe(Fixed x = default, Fixed z = default) => Place("foe", x, z);

    public EntityHandle Place(string prototype, Fixed x = default, Fixed z = default, Fixed y = default) =>
        Frame.SpawnAt(AssetGuid.Of(prototype), new FixedVector3(x, y, z), 0);

    /// <summary>Degrees to the right of z.</summary>
    public int YawOf(EntityHandle entity) =>
        FixedVector3.SignedAngle(FixedVector3.Forward, Frame.Ref<Transform3D>(entity).Forward, FixedVector3.Up).RoundToInt();

    public int HealthOf(EntityHandle entity) => Frame.Ref<Health>(entity).CurrentValue;

    /// <summary>
    /// Sends the signal itself, so neither weapon, bullet nor distance plays a part.
    /// </summary>
    public void Hit(EntityHandle source, EntityHandle target, int damage) =>
        Frame.Signals.OnDamage(new DamageInfo { Source = source, Target = target, Value = damage });

    /// <summary>Gives the entity a loaded, raised weapon, whose trigger stays pulled.</summary>
    public ref Weapon Arm(EntityHandle entity, WeaponConfig config)
    {
        // The config must be among the assets given to the constructor, as the item holds only a
        // reference by id. Weapons made here all have the item id 1.
        var item = InventoryItem.FromConfig(new AssetRefItemConfig(config.Id), ItemType.Weapon, 1, 1);
        ref var slot = ref Frame.Ref<WeaponSlot>(entity);
        slot.Set(Frame, ref item, sendEvent: false);
        // Enemies and characters keep the pulled trigger in different components, and a character
        // must be aiming as well.
        if (Frame.Has<Enemy>(entity)) Frame.Ref<Enemy>(entity).IsTryingToUseWeapon = true;
        if (Frame.Has<PlayerCharacter>(entity)) Aim(entity);
        // Refers to the weapon inside the slot. A caller must take it with ref to change that
        // weapon; a plain variable gets a copy.
        return ref slot.WeaponInventoryItem.Data.Weapon;
    }

    /// <summary>
    /// Writes the state of a character that is already aiming, so no ticks go into raising the
    /// weapon. The entity must have a PlayerCharacter, which a foe lacks.
    /// </summary>
    public void Aim(EntityHandle entity)
    {
        ref var character = ref Frame.Ref<PlayerCharacter>(entity);
        character.IsTryingToUseWeapon = true;
        character.AimingTimer = 1;
        character.PostReloadingTimer = 1;
    }

    public Fight Step(int ticks = 1)
    {
        _arena.Step(ticks);
        return this;
    }

    public void Dispose()
    {
        // The arena goes first, so it is released even if the check for errors then fails the
        // test.
        _arena.Dispose();
        Assert.Empty(_arena.Errors);
    }

    /// <summary>
    /// The capsule is 1.8 high and its centre is raised by half of that, 0.9, so its lower end is
    /// at the entity's position and it stands on the floor. Change height and offset together.
    /// Tests count damage from the health of 100.
    /// </summary>
    private static ComponentPrototype[] Body(int layer) =>
    [
        new Transform3DPrototype(),
        new PhysicsCollider3DPrototype
        {
            Layer = layer,
            Shape = new()
            {
                Type = ColliderShape.Capsule, Radius = Fixed.Ratio(4, 10), Height = Fixed.Ratio(18, 10),
                Offset = new(0, Fixed.Ratio(9, 10), 0),
            },
        },
        new HealthPrototype { MaxValue = 100 },
        new TargetPrototype { IsActive = true }, new TargetProviderPrototype(),
        new WeaponSlotPrototype(), new ArmorSlotPrototype(),
        new DamageOverTimePrototype(), new SpeedModifierPrototype(), new StunPrototype(), new KnockBackPrototype(),
        new KnockDownPrototype(),
    ];
}
