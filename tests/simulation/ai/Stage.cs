/*
 * Builds a small raid around one agent and lets a test drive the agent's state machine by hand.
 * The constructor starts the simulation without AISystem, spawns the agent and then the scene, and
 * drops the events raised on the way. Run and Ask turn text into a new machine through Begin and
 * update it directly, so no tick passes; Step and Order run whole ticks instead. Both ways work on
 * the one frame held by _test, so what a call changes is still there for the next. Add makes an
 * entity from a word and calls itself for most words with a prefix.
 */
using System.Globalization;

namespace Draskel.Simulation.Tests;

/// <summary>A stage with one agent, which runs single actions and answers questions. Tests write both as in the data of a state machine. All other agents do
/// nothing.
/// <para>The agent stands in the middle of 60 x 60 units of ground and looks along z. A wall is ten units behind it, a house twenty units to its
/// right.</para></summary>
internal sealed class Stage : IDisposable
{
    private const short OwnTeam = 0, OtherTeam = 1;

    /// <summary>
    /// Read and baked once, when the type is first used. All stages hand this same database to
    /// their TestFrame.
    /// </summary>
    private static readonly AssetDatabase Content = WithGround(SteadyContent.Read());

    private readonly TestFrame _test;
    /// <summary>
    /// Gives each machine of this stage a name of its own: stage_0, stage_1 and so on.
    /// </summary>
    private int _machines;

    /// <summary><c>scene</c> lists things and their places: "foe 0 5, box 3 0".</summary>
    public Stage(string agent = "bot_medium", string scene = "", bool verified = true)
    {
        // The map's name must match that of the MapAsset which WithGround adds. The fixed seed
        // gives each run the same random numbers.
        var config = new RuntimeConfig
        {
            Seed = 1, Map = AssetGuid.Of("stage"), GameplaySettings = AssetGuid.Of("gameplay"), TeamSize = 2, SoloMode = true,
            GameModeCode = GameMode.Raid,
        };
        SystemBase[] systems = [.. SystemSetup.CreateSystems(config).Where(system => system is not AISystem)];
        _test = new TestFrame(new DraskelGame(), config, Content, systems, verified, log: static (level, line) =>
        {
            // An error in the log becomes an exception, so a test stops where it happened. Other
            // levels are ignored.
            if (level == LogLevel.Error) throw new InvalidOperationException(line);
        });
        // This tick runs before the globals and the team are written, so nothing it sets up can
        // replace the values below.
        _test.Step();

        Frame.Global.Playing = true;
        Frame.Global.RaidTimer = 600;
        var team = new Team { Id = OwnTeam };
        // This is the user id that Add gives to a "leader". A "mate" has the same team number, but
        // its id isn't in the member list.
        team.Members[0] = "leader";
        Frame.Heap.List(Frame.Global.Teams).Add(team);

        // The agent must exist before the scene, because Add writes to it: a foe becomes its
        // target, an owner its owner. Only a bot gets a PlayerLink here; other agents are spawned
        // as their prototype has them.
        Self = agent == "bot_medium" ? Character("Bot_1", OwnTeam, default) : Frame.SpawnAt(AssetGuid.Of(agent), default, 0);
        // "foe 0 5, box 3 0" falls into "foe 0 5" and "box 3 0", then into a word and two numbers.
        // Without RemoveEmptyEntries an empty scene would yield one empty thing, and words[1]
        // would be out of range.
        foreach (var words in scene.Split(", ", StringSplitOptions.RemoveEmptyEntries).Select(thing => thing.Split(' ')))
            Things.Add(Add(words[0], Number(words[1]), Number(words[2])));
        // Spawning may raise events; without this they would show up in the first look at Events.
        Forget();
    }

    public Frame Frame => _test.Frame;

    public EntityHandle Self { get; }

    /// <summary>The entities of the scene, in its order.</summary>
    public List<EntityHandle> Things { get; } = [];

    /// <summary>Where the agent is going, as "x z". Empty: nowhere.</summary>
    public string Goal => Own<NavMeshPathfinder>().HasGoal ? Text(Own<NavMeshPathfinder>().Target) : "";

    /// <summary>Degrees from z toward x.</summary>
    public int Heading => HeadingOf(Self);

    /// <summary>The names of all events since the last tick began, or since the last <c>Forget</c>.</summary>
    public string Events => string.Join(' ', _test.Events.Select(raised => raised.GetType().Name["Event".Length..]));

    public IEnumerable<T> Raised<T>() where T : EventBase => _test.Raised<T>();

    public void Forget() => Frame.Context.Events.Drop();

    /// <summary>
    /// Returns a reference, so an assignment through it changes the component in the frame.
    /// </summary>
    public ref T Own<T>() where T : unmanaged, IComponent<T> => ref Frame.Ref<T>(Self);

    /// <summary>
    /// The angle is signed: a quarter turn toward x gives 90, one the other way -90.
    /// </summary>
    public int HeadingOf(EntityHandle entity) =>
        FixedVector3.SignedAngle(FixedVector3.Forward, Frame.Ref<Transform3D>(entity).Forward, FixedVector3.Up).RoundToInt();

    public string PlaceOf(EntityHandle entity) => Text(Frame.Ref<Transform3D>(entity).Position);

    /// <summary>
    /// Writes to the transform at once, without walking there. The height becomes 0 and the heading
    /// stays.
    /// </summary>
    public void Move(EntityHandle entity, Fixed x, Fixed z) => Frame.Ref<Transform3D>(entity).Position = new FixedVector3(x, 0, z);

    /// <summary>
    /// The handles are gathered in a list of their own, so a caller may spawn or destroy entities
    /// while it goes through them.
    /// </summary>
    public List<EntityHandle> All<T>() where T : unmanaged, IComponent<T>
    {
        var found = new List<EntityHandle>();
        foreach (var entity in Frame.Each<T>()) found.Add(entity);
        return found;
    }

    /// <summary>Runs steps, separated by "; ". <c>turns</c>: how many times. The raid's tick stays the same.</summary>
    public Stage Run(string steps, int turns = 1)
    {
        // Replaces the agent's machine by one with a single state and no way out of it. All turns
        // of one call share that machine; the next call starts afresh.
        Begin(new StateDefinition { Name = "A", Tick = steps.Split("; ") });
        for (var i = 0; i < turns; i++) Behaviour<HFSMAgent>.Update(Frame, Self);
        return this;
    }

    public bool Ask(string question)
    {
        // A's only way out is the question itself: "HasTarget" becomes "HasTarget -> B". After one
        // update the agent is in B if the answer was yes, and still in A if not. The machine of an
        // earlier Run is replaced.
        Begin(new StateDefinition { Name = "A", Next = [$"{question} -> B"] }, new StateDefinition { Name = "B" });
        Behaviour<HFSMAgent>.Update(Frame, Self);
        return Behaviour<HFSMAgent>.StateName(Frame, Self) == "B";
    }

    /// <summary>
    /// Each name has its bit in PendingEvents. Looking at it doesn't clear it.
    /// </summary>
    public bool HasPendingEvent(EntityHandle agent, string name) =>
        (Frame.Ref<HFSMAgent>(agent).State.PendingEvents & Frame.Context.Assets.AgentEvents.Bit(name)) != 0;

    /// <summary>Runs whole ticks, without state machines. Only the last tick's events are kept.</summary>
    public Stage Step(int ticks = 1)
    {
        _test.Step(ticks);
        return this;
    }

    /// <summary>A player joins and sends a command.</summary>
    public void Order(Command command)
    {
        // Joining takes a tick of its own, ahead of the one that carries the command. Events of
        // the joining tick are gone when this returns.
        _test.With(0, new RuntimePlayer { UserId = "ann", Username = "ann", CharacterPrototype = AssetGuid.Of("player") }).Step();
        _test.With(0, command).Step();
    }

    /// <summary>A new item, as a player brings it or a loot table gives it.</summary>
    public InventoryItem Item(string name)
    {
        // The name must be that of an item in the content; for others Find gives null, and the
        // next line throws.
        var config = Content.Find<ItemConfig>(name)!;
        // The fresh id tells this item from others of the same config. Lay relies on it.
        var item = InventoryItem.FromConfig(config, config.ItemType, Frame.NextItemId(), 1);
        if (config is WeaponConfig) item.Data.Weapon.Level = 0;
        return item;
    }

    public void Put(EntityHandle grid, params string[] names)
    {
        foreach (var name in names)
        {
            var item = Item(name);
            // An item that finds no room fails the test here, so a scene can't be quietly short of
            // loot.
            Assert.True(Frame.Ref<Inventory>(grid).TryAddItem(Frame, ref item, out _, ignoreStackSize: true));
        }
    }

    /// <summary>
    /// Counts from the total, so the backpack must be empty and a watch must fill one cell: of 20
    /// slots with 2 to stay free, 18 get a watch. More free cells than slots make Repeat throw.
    /// </summary>
    public void FillBackpack(int freeCells = 0) => Put(Self, [.. Enumerable.Repeat("watch", Own<Inventory>().TotalSlots - freeCells)]);

    public string In(EntityHandle grid) =>
        string.Join(' ', Frame.Heap.List(Frame.Ref<Inventory>(grid).InventoryItems).Span.ToArray().Select(NameOf));

    /// <summary>Equips the agent with a new item. Empty <c>name</c>: nothing happens.</summary>
    public void Wear<T>(string name) where T : unmanaged, IEquipmentSlot<T>
    {
        if (name != "") Assert.True(Own<T>().TryEquip(Frame, Item(name), EntityHandle.None));
    }

    public string Worn<T>() where T : unmanaged, IEquipmentSlot<T> => NameOf(T.ItemOf(ref Own<T>()));

    /// <summary><c>what</c>: one of the words below, an item that lies on the ground, or a prototype.</summary>
    public EntityHandle Add(string what, Fixed x, Fixed z)
    {
        var place = new FixedVector3(x, 0, z);
        // Prefixes are split off first: "dead-foe" becomes "dead" and "foe", Add makes the foe,
        // and Kill marks it. A "foe" also becomes the agent's target, the last one if there are
        // several. That holds for "dead-foe" but not for "down-foe", which goes straight to
        // Character. "busy" and "deserted" return the box, not the looter. Words that match no
        // pattern are looked up as an item first, then taken for a prototype.
        return what.Split('-') switch
        {
            ["foe"] => Own<TargetProvider>().TargetEntity = Character("foe", OtherTeam, place),
            ["mate"] => Character("mate", OwnTeam, place),
            ["leader"] => Character("leader", OwnTeam, place),
            ["owner"] => Adopt(Character("owner", OwnTeam, place)),
            ["down", var who] => KnockOut(Character(who, who == "foe" ? OtherTeam : OwnTeam, place)),
            ["dead", var who] => Kill(Add(who, x, z)),
            ["box"] => Box("box_crate", place),
            ["solo" or "drop"] => Box($"box_{what}", place),
            ["busy", var box] => Occupy(Add(box, x, z), Character("looter", OtherTeam, place), leaves: false),
            ["deserted", var box] => Occupy(Add(box, x, z), Character("looter", OtherTeam, place), leaves: true),
            ["opened", var box] => Open(Add(box, x, z)),
            [("own" or "other") and var team, var state] => Exit(team == "own" ? OwnTeam : OtherTeam, state, place),
            _ => Content.Find<ItemConfig>(what) != null ? Lay(Item(what), place) : Frame.SpawnAt(AssetGuid.Of(what), place, 0),
        };
    }

    public void Dispose() => _test.Dispose();

    /// <summary>
    /// Leaves out the height. A place with x 2.34 and z -5 reads "2.3 -5": 23.4 is rounded to 23
    /// and divided by 10.
    /// </summary>
    public static string Text(FixedVector3 place) => $"{Text(place.X)} {Text(place.Z)}";

    /// <summary>The number as text, rounded to a tenth.</summary>
    public static string Text(Fixed number) => ((number * 10).RoundToInt() / 10m).ToString("0.#", CultureInfo.InvariantCulture);

    /// <summary>
    /// The exception carries the text, so a slip in a scene shows which word was meant to be a
    /// number.
    /// </summary>
    private static Fixed Number(string text) => Fixed.TryParse(text, out var number) ? number : throw new FormatException(text);

    /// <summary>
    /// Gives empty text when no config is found, so Worn and In need no check for it.
    /// </summary>
    private string NameOf(InventoryItem item) => item.Config.Find(Frame)?.Name ?? "";

    private void Begin(params StateDefinition[] states)
    {
        // The machine starts in "A", so one of the states must have that name.
        var machine = new StateMachine { Name = $"stage_{_machines++}", Initial = "A", States = states };
        Frame.Context.Assets.Add(machine);
        machine.Loaded(Frame.Context.Assets);
        // Stops at a machine that didn't load well. Otherwise a misspelled question could pass for
        // a plain no.
        Assert.Empty(machine.Faults);
        // Agents whose prototype has no state machine get an empty one. Root has to be set before
        // Start, which is told only the frame and the entity.
        if (!Frame.Has<HFSMAgent>(Self)) Frame.Set(Self, default(HFSMAgent));
        Own<HFSMAgent>().State.Root = machine.Id;
        Behaviour<HFSMAgent>.Start(Frame, Self);
    }

    /// <summary>
    /// All characters are medium bots; name and team alone tell them apart. The link points back to
    /// the bot itself.
    /// </summary>
    private EntityHandle Character(string name, short team, FixedVector3 place)
    {
        var bot = Frame.SpawnAt(AssetGuid.Of("bot_medium"), place, 0);
        Frame.Set(bot, new PlayerLink { UserId = name, TeamId = team, Character = bot });
        return bot;
    }

    /// <summary>
    /// An agent that isn't a Dog must have a Drone. The assignment's value is the owner, which so
    /// ends up in Things.
    /// </summary>
    private EntityHandle Adopt(EntityHandle owner) => Frame.Has<Dog>(Self) ? Own<Dog>().Owner = owner : Own<Drone>().Owner = owner;

    /// <summary>
    /// Health is 0 but IsDead isn't touched, which is the difference from Kill.
    /// </summary>
    private EntityHandle KnockOut(EntityHandle character)
    {
        Frame.Ref<LastStand>(character).IsActive = true;
        Frame.Ref<LastStand>(character).DeathCountDown = 30;
        Frame.Ref<Health>(character).CurrentValue = 0;
        return character;
    }

    /// <summary>
    /// Writes the fields directly, without a damage signal, so the dead character still exists as
    /// an entity.
    /// </summary>
    private EntityHandle Kill(EntityHandle character)
    {
        Frame.Ref<Health>(character).CurrentValue = 0;
        Frame.Ref<Health>(character).IsDead = true;
        return character;
    }

    /// <summary>A box with a ring in it.</summary>
    private EntityHandle Box(string prototype, FixedVector3 place)
    {
        var box = Frame.SpawnAt(AssetGuid.Of(prototype), place, 0);
        Put(box, "ring");
        return box;
    }

    private EntityHandle Occupy(EntityHandle box, EntityHandle user, bool leaves)
    {
        Frame.Ref<Interactable>(box).User = user;
        // The user is destroyed only after its handle is stored, so the box names a user who no
        // longer exists.
        if (leaves) Frame.Destroy(user);
        return box;
    }

    private EntityHandle Open(EntityHandle box)
    {
        // Only the flag changes; the ring that Box put in is still there.
        Frame.Ref<Container>(box).AlreadyOpen = true;
        return box;
    }

    private EntityHandle Exit(short team, string state, FixedVector3 place)
    {
        var exit = Frame.SpawnAt(AssetGuid.Of("extraction"), place, 0);
        ref var zone = ref Frame.Ref<Extraction>(exit);
        zone.TeamId = team;
        // The state is the second half of the word, in capitals or not. An unknown one throws.
        zone.State = Enum.Parse<ExtractionState>(state, ignoreCase: true);
        return exit;
    }

    private EntityHandle Lay(InventoryItem item, FixedVector3 place)
    {
        PickableSystem.CreatePickable(Frame, Self, item);
        // CreatePickable is given no place and its result isn't used here, so the new entity is
        // found by the item's id. Single throws unless exactly one matches.
        var pickable = All<Pickable>().Single(thing => Frame.Ref<Pickable>(thing).InventoryItem.InstanceId == item.InstanceId);
        Frame.Place(pickable, place, FixedQuaternion.Identity);
        Frame.Ref<Pickable>(pickable).Source = EntityHandle.None;   // no character has just dropped it
        return pickable;
    }

    private static AssetDatabase WithGround(AssetDatabase content)
    {
        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(default, new FixedVector2(60, 60), 0));
        // The house is a patch of region 3 on the same ground, from x 16 to 24 and z -4 to 4.
        baker.AddGround(Outline.Box(new FixedVector2(20, 0), new FixedVector2(8, 8), 0), region: 3);
        var ground = baker.Bake("stage/Navmesh");
        var assets = new AssetDatabase(content);
        assets.Add(ground);
        // Extents are half sizes: the floor's top is at height 0, and the wall spans x -5 to 5, z
        // -10.5 to -9.5 and is two units high. The wall is a collider alone; the baker isn't told
        // of it.
        assets.Add(new MapAsset
        {
            Name = "stage", NavMeshes = [ground],
            StaticColliders =
            [
                new() { Layer = Layers.Floor, Type = ColliderShape.Box, Position = new(0, -1, 0), Extents = new(30, 1, 30) },
                new() { Layer = Layers.Walls, Type = ColliderShape.Box, Position = new(0, 1, -10), Extents = new(5, 1, Fixed.Half) },
            ],
        });
        return assets;
    }
}
