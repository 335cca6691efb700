/*
 * Gives a test a small raid that it drives tick by tick over a TestFrame. The constructors build a
 * config and an AssetDatabase, either from the tiny assets further down or from the flat field on
 * top of the designers' data, and mark the raid as begun. Join, Leave, Send and Hold only set a
 * slot's input, so nothing comes of them until Step runs; Draw, Play and TicksUntil step by
 * themselves. Assets find each other by name through AssetGuid.Of, so a new name has to be changed
 * wherever it is referred to.
 */
namespace Draskel.Simulation.Tests;

/// <summary>A raid to try rules in, without session, map file or designers' data. <c>new Arena().Join("ann").Join("bob").Step()</c>.</summary>
public sealed class Arena : IDisposable
{
    /// <summary>
    /// Read once, when an arena first asks for it, and then shared as the database below the own
    /// one of each such arena.
    /// </summary>
    private static readonly Lazy<AssetDatabase> DesignersData = new(SteadyContent.Read);

    private readonly TestFrame _test;

    public Arena(
        Action<RuntimeConfig>? configure = null, bool verified = true, SystemBase[]? systems = null, int slots = 4, params Asset[] assets)
        : this(Content(null, [.. assets, .. Field(), .. Basics()]), configure, verified, systems, slots) { }

    private Arena(AssetDatabase content, Action<RuntimeConfig>? configure, bool verified, SystemBase[]? systems, int slots)
    {
        var config = new RuntimeConfig
        {
            Seed = 3, Map = AssetGuid.Of("field"), GameplaySettings = Ref<AssetRefGameplaySettings>("gameplay"), PlayerCount = 1,
            TeamSize = 2, GameModeCode = GameMode.Raid, SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30, SoloMode = true,
        };
        // Runs after the defaults are set and before the frame is built, so a test can override
        // them in time.
        configure?.Invoke(config);
        _test = new TestFrame(new DraskelGame(), config, content, systems, verified, slots, log: (level, line) =>
        {
            // Errors has its list before the constructor's body runs, so a line logged while the
            // frame is being built is kept, too.
            if (level == LogLevel.Error) Errors.Add(line);
        });

        // The raid has begun: before its start, players can't act and nobody is hurt.
        Global.GameStartFrame = 1;
    }

    /// <summary>An arena with the game's own characters, enemies, items and rewards.</summary>
    public static Arena WithDesignersData(Action<RuntimeConfig>? configure = null, bool verified = true, int slots = 4) =>
        new(Content(DesignersData.Value, Field()), configure, verified, null, slots);

    /// <summary>The errors that the simulation has logged.</summary>
    public List<string> Errors { get; } = [];

    public Frame Frame => _test.Frame;
    public ref RaidGlobals Global => ref Frame.Global;
    public IEnumerable<T> Raised<T>() where T : EventBase => _test.Raised<T>();

    /// <summary>The events of the last tick, in their order.</summary>
    public IReadOnlyList<EventBase> Events => _test.Events;

    /// <summary>
    /// Copies the handles first, so that the caller may step or change the raid while it goes
    /// through them.
    /// </summary>
    public EntityHandle[] All<T>() where T : unmanaged, IComponent<T>
    {
        var found = new List<EntityHandle>();
        foreach (var entity in Frame.Each<T>()) found.Add(entity);
        return [.. found];
    }

    /// <summary>The items in an entity's grid.</summary>
    public InventoryItem[] ItemsOf(EntityHandle entity) => Frame.Heap.List(Frame.Ref<Inventory>(entity).InventoryItems).Span.ToArray();

    public int TeamOf(EntityHandle character) => Frame.Ref<PlayerLink>(character).TeamId;

    /// <summary>A hit that takes all of the target's health.</summary>
    public Arena Strike(EntityHandle target, EntityHandle source = default)
    {
        // Calls the damage signal at once, without waiting for a step. The value is a hundred
        // times the 100 health of a character in Basics.
        Frame.Signals.OnDamage(new DamageInfo { Source = source, Target = target, Value = 10_000, IsDirectDamage = true });
        return this;
    }

    /// <summary>Steps until the event is raised, and returns how many ticks that took. Throws if it takes too long.</summary>
    public int TicksUntil<T>() where T : EventBase
    {
        // Steps before it looks, so an event of the very first step gives 1. After 4999 steps
        // without one it gives up.
        for (var ticks = 1; ticks < 5000; ticks++)
        {
            if (Step().Raised<T>().Any()) return ticks;
        }

        throw new InvalidOperationException($"{typeof(T).Name} is never raised.");
    }

    /// <summary>A player joins with the next step, in the first free slot.</summary>
    public Arena Join(string name, Action<RuntimePlayer>? bring = null) =>
        Join(Array.FindIndex(_test.Next.Inputs, input => input.Absent), name, bring);

    /// <summary>
    /// The name becomes the UserId, too, by which Character finds the player later. bring runs last
    /// and can replace what is set here, such as the character's prototype.
    /// </summary>
    public Arena Join(int slot, string name, Action<RuntimePlayer>? bring = null)
    {
        var player = new RuntimePlayer { Username = name, UserId = name, CharacterPrototype = Ref<AssetRefEntityPrototype>("player") };
        bring?.Invoke(player);
        _test.With(slot, player);
        return this;
    }

    public Arena Leave(int slot)
    {
        _test.With(slot, PlayerInput.Nobody);
        return this;
    }

    public Arena Send(int slot, Command command)
    {
        _test.With(slot, command);
        return this;
    }

    /// <summary>Adds content to the raid, as every machine generates it. Once all players are there, each tick creates one part of it.</summary>
    public Arena Draw(params Command[] content)
    {
        // Commands go into the config in encoded form. There is one step for each, so two commands
        // take two ticks.
        Frame.RuntimeConfig.Content.AddRange(content.Select(GameSchema.Commands.Encode));
        return Step(content.Length);
    }

    public Arena Hold(int slot, Input input)
    {
        _test.With(slot, input.Pack());
        return this;
    }

    public Arena Step(int ticks = 1)
    {
        _test.Step(ticks);
        return this;
    }

    /// <summary>The character of the player with this name, or <c>None</c>.</summary>
    public EntityHandle Character(string name)
    {
        foreach (var entity in Frame.Each<PlayerLink>())
        {
            if (Frame.Ref<PlayerLink>(entity).UserId == name) return entity;
        }

        return EntityHandle.None;
    }

    /// <summary>Takes the raid back to before its start.</summary>
    public Arena BeforeItBegins()
    {
        Global.GameStartFrame = 0;
        return this;
    }

    /// <summary>Takes the raid through its whole start. <c>slots</c>: how many players confirm it. Without a <c>map</c> it has two spawn points and two exits.</summary>
    public Arena Play(int slots = 1, SpawnMapCommand? map = null)
    {
        // Players must have joined slots 0 to slots - 1 beforehand, since the loops send to these.
        // The whole start takes 1 + 2 + 1 + 2 = 6 ticks.
        BeforeItBegins();
        // Lets the joined players in first, as content is created only once all of them are there.
        Step();
        Draw(map ?? Map(), new ReadyRaidCommand { RaidDuration = 600 });
        // Players confirm in two rounds with a step between them, so that the first command has
        // been handled before the second is sent.
        for (var slot = 0; slot < slots; slot++) Send(slot, new ReadyToStartCommand());
        Step();
        for (var slot = 0; slot < slots; slot++) Send(slot, new ReadyToStartVerificationCommand());
        return Step(2);
    }

    /// <summary>Puts an entity on the ground at this place, looking along z.</summary>
    public Arena Place(EntityHandle entity, Fixed x, Fixed z)
    {
        Frame.Place(entity, new FixedVector3(x, 0, z), FixedQuaternion.Identity);
        return this;
    }

    public FixedVector3 PositionOf(EntityHandle entity) => Frame.Ref<Transform3D>(entity).Position;

    /// <summary>
    /// Spawn points and exits lie before the field's wall at z 30, and each exit is 10 ahead of a
    /// spawn point.
    /// </summary>
    public static SpawnMapCommand Map() => new()
    {
        Map = Ref<AssetRefMapAsset>("field"),
        SpawnPoints = [new FixedVector3(-20, 0, 0), new FixedVector3(20, 0, 0)],
        ExitPoints = [new FixedVector3(-20, 0, 10), new FixedVector3(20, 0, 10)],
    };

    public static InventoryItem Item(string name, ItemType type = default) =>
        new() { Config = Ref<AssetRefItemConfig>(name), Type = type, StackSize = 1 };

    /// <summary>
    /// Makes the reference by reflection, because a generic constraint can't demand a constructor
    /// with a parameter. The struct needs a public one that takes an AssetGuid, or this throws.
    /// Whether an asset has this name isn't checked here.
    /// </summary>
    public static T Ref<T>(string name) where T : struct => (T)Activator.CreateInstance(typeof(T), AssetGuid.Of(name))!;

    public static EntityPrototype Prototype(string name, params ComponentPrototype[] components) =>
        new() { Name = name, Components = components };

    public void Dispose() => _test.Dispose();

    /// <summary>
    /// below is a database to build upon, or null. Additions go to the new database, so the shared
    /// designers' data stays the same for other arenas. FinishLoading comes after the last Add.
    /// </summary>
    private static AssetDatabase Content(AssetDatabase? below, Asset[] assets)
    {
        var database = new AssetDatabase(below) { AgentEvents = new DraskelGame().AgentEvents };
        foreach (var asset in assets) database.Add(asset);
        database.FinishLoading();
        return database;
    }

    /// <summary>Flat ground with one wall, far ahead.</summary>
    private static Asset[] Field()
    {
        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(default, new FixedVector2(64, 64), 0));
        var ground = baker.Bake("field/Navmesh");
        // The baked mesh appears twice: the map points to it, and Content adds it to the database
        // like the other assets of this array.
        return
        [
            new MapAsset
            {
                Name = "field", NavMeshes = [ground],
                StaticColliders =
                [
                    new StaticCollider { Layer = Layers.Floor, Position = new(0, -1, 0), Extents = new(64, 1, 64) },
                    new StaticCollider { Layer = Layers.Walls, Position = new(0, 1, 30), Extents = new(10, 1, Fixed.Half) },
                ],
                EntityPrototypes = [Prototype("field/map", new GameMapPrototype { MapConfig = Ref<AssetRefMapConfig>("explore") })],
            },
            ground,
        ];
    }

    /// <summary>
    /// Other code asks for these names: gameplay in the config, player in Join, explore in Field.
    /// WithDesignersData leaves these assets out, so there the names are looked up in the database
    /// below.
    /// </summary>
    private static Asset[] Basics() =>
    [
        new ExploreMapConfig { Name = "explore" },
        new GameplaySettings
        {
            Name = "gameplay", Names = "Ada Ben", EasyBotPrototype = AssetGuid.Of("bot"), VeryEasyBotPrototype = AssetGuid.Of("bot"),
            ExtractPrototype = AssetGuid.Of("extraction"), ExtractPrototypeFTUE = AssetGuid.Of("extraction"),
            CoinConfig = AssetGuid.Of("coin"), ItemContainerPrototype = AssetGuid.Of("box"),
        },
        new CoinConfig { Name = "coin", MaxStackSize = 999 },
        new TrinketConfig { Name = "painting", SizeX = 2, SizeY = 1, ResourceAmount = 1 },
        Prototype("player", Character()),
        Prototype("bot", Character()),
        Prototype("extraction", new Transform3DPrototype(), new ExtractionPrototype { DelayBeforeReady = 1, DelayBeforeLeaving = 2 },
            new PhysicsCollider3DPrototype { IsTrigger = true, Layer = Layers.Triggers, Shape = new() { Radius = 3 } }),
        Prototype("box", new Transform3DPrototype(), new ContainerPrototype(), new InventoryPrototype { InitWidth = 4, InitHeight = 3 }),
    ];

    /// <summary>
    /// Player and bot share this recipe, but each call builds components of its own. Fractions are
    /// written as ratios, such as Ratio(3, 2) for 1.5, so no floating-point number is needed. The
    /// capsule is raised by 1, half its height, since an entity's position is at its feet.
    /// </summary>
    private static ComponentPrototype[] Character() =>
    [
        new Transform3DPrototype(),
        new PhysicsCollider3DPrototype
        {
            Layer = Layers.Players,
            Shape = new() { Type = ColliderShape.Capsule, Radius = Fixed.Ratio(4, 10), Height = 2, Offset = new(0, 1, 0) },
        },
        new CharacterController3DPrototype(),
        new CustomCharacterController3DPrototype
        {
            GroundLayerMask = Layers.Ground, GroundedDistanceCheck = Fixed.Ratio(8, 10), FallingAcceleration = 3,
        },
        new SprintPrototype { Delay = Fixed.Ratio(3, 2), BonusSpeed = Fixed.Ratio(3, 2) },
        new DashPrototype { MaxCharges = 2, CooldownDash = 3, DurationDash = Fixed.Ratio(1, 4), SpeedDash = 18 },
        new StunPrototype(),
        new KnockBackPrototype { Duration = Fixed.Ratio(2, 10), RecoveryDuration = Fixed.Ratio(1, 10), Obstacles = Layers.Push },
        new KnockDownPrototype { Duration = Fixed.Half, RecoveryDuration = Fixed.Ratio(9, 10), Obstacles = Layers.Push },
        new SpeedModifierPrototype(),
        new TargetProviderPrototype
        {
            IsActive = true, Distance = 13, ToleranceAngle = 22, DelayBetweenTargetChecks = Fixed.Ratio(1, 10),
            DistanceOverPriorityThreshold = Fixed.Ratio(6, 10), OriginOffset = FixedVector3.Up,
            TargetsLayerMask = Layers.PlayerHits, VisualObstaclesLayerMask = Layers.Sight,
        },
        new HealthPrototype { MaxValue = 100 },
        new PlayerCharacterPrototype(),
        new InventoryPrototype { InitWidth = 4, InitHeight = 3 },
        new TargetPrototype { IsActive = true, Offset = FixedVector3.Up, Priority = 3 },
        new WeaponSlotPrototype(), new ArmorSlotPrototype(), new OutfitSlotPrototype(),
    ];
}
