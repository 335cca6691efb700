using Draskel.Trials.Arena;

namespace Draskel.Simulation.Tests;

/// <summary>An empty floor with the data of <c>SteadyContent</c>, on which ann and bob stand. They are in different teams.</summary>
internal sealed class Yard : IDisposable
{
    private static readonly AssetDatabase Content = SteadyContent.Read();
    private static readonly UpgradeStats Skills = new()
    {
        ArmorSlotUnlock = true, DashAvailable = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2, PocketSlotUnlock = 3,
    };

    private readonly EmptyArena _floor;

    public Yard(int distance = 5)
    {
        _floor = new EmptyArena(Content, seed: 1, slots: 3);
        Ann = _floor.Join(Content.Find<WeaponConfig>("rifle"), default, skills: Skills);
        Bob = _floor.Join(Content.Find<WeaponConfig>("rifle"), new FixedVector3(0, 0, distance), skills: Skills);
        Frame.Global.RaidTimer = 600;
        _floor.Step(60);
    }

    /// <summary>Makes this the headquarters, where players can take items from their stash.</summary>
    public Yard AtHome()
    {
        Frame.RuntimeConfig.IsLobby = true;
        return this;
    }

    public Frame Frame => _floor.Frame;
    public EntityHandle Ann { get; }
    public EntityHandle Bob { get; }

    public IEnumerable<T> Raised<T>() where T : EventBase => _floor.Raised<T>();

    public ref Health Health(EntityHandle entity) => ref Frame.Ref<Health>(entity);

    public int HealthOf(EntityHandle entity) => Health(entity).CurrentValue;

    /// <summary>A third player joins, in the team of <c>other</c>.</summary>
    public EntityHandle JoinMateOf(EntityHandle other)
    {
        var mate = _floor.Join(null, new FixedVector3(-20, 0, 0));
        Frame.Ref<PlayerLink>(mate).TeamId = Frame.Ref<PlayerLink>(other).TeamId;
        return mate;
    }

    public Yard Move(EntityHandle character, Fixed x, Fixed z)
    {
        Frame.Place(character, new FixedVector3(x, 0, z), FixedQuaternion.Identity);
        return this;
    }

    public EntityHandle Place(string prototype, Fixed x, Fixed z) => Frame.SpawnAt(AssetGuid.Of(prototype), new FixedVector3(x, 0, z), 0);

    /// <summary>Puts a crate between ann and bob. The player in <c>slot</c> opens it.</summary>
    public EntityHandle OpenBox(int slot = 0)
    {
        var box = Place("box_crate", 1, Fixed.Ratio(5, 2));
        Send(slot, new InteractCommand { Interactable = box });
        return box;
    }

    /// <summary>Puts up a wall in front of ann, 10 m wide and 2 m high. <c>from</c> and <c>to</c>: where it begins and ends on the z axis.</summary>
    public void Wall(Fixed from, Fixed to) => Wall(from, to, Layers.Walls, height: 2);

    public void Wall(Fixed from, Fixed to, int layer, Fixed height)
    {
        var wall = Frame.Create();
        Frame.Set(wall, new Transform3D
        {
            Position = new FixedVector3(0, height / 2, (from + to) / 2), Rotation = FixedQuaternion.Identity,
        });
        Frame.Set(wall, new PhysicsCollider3D
        {
            Enabled = true, Layer = layer,
            Shape = new() { Type = ColliderShape.Box, Extents = new FixedVector3(5, height / 2, (to - from) / 2) },
        });
        Wait(Fixed.Ratio(1, 10));
    }

    /// <summary>A bot joins, in the team of <c>other</c>.</summary>
    public EntityHandle BotBeside(EntityHandle other, Fixed x, Fixed z)
    {
        var bot = Place("bot_medium", x, z);
        Frame.Set(bot, new PlayerLink { UserId = "bot", TeamId = Frame.Ref<PlayerLink>(other).TeamId, Character = bot });
        return bot;
    }

    public void Stand(EntityHandle entity, Fixed x, Fixed z) =>
        Frame.Place(entity, new FixedVector3(x, 0, z), FixedQuaternion.Identity);

    public Fixed ZOf(EntityHandle entity) => Frame.Ref<Transform3D>(entity).Position.Z;

    public InventoryItem Item(string name, int amount = 1)
    {
        var config = Content.Find<ItemConfig>(name)!;
        return InventoryItem.FromConfig(new AssetRefItemConfig(config.Id), config.ItemType, Frame.NextItemId(), amount);
    }

    /// <summary>Adds a new item in the first free place of a grid.</summary>
    public InventoryItem Put(EntityHandle grid, string name, int amount = 1)
    {
        var item = Item(name, amount);
        Assert.True(Frame.Ref<Inventory>(grid).AddWhole(Frame, ref item));
        return item;
    }

    public void Wear<T>(EntityHandle entity, string name) where T : unmanaged, IEquipmentSlot<T> =>
        Assert.True(Frame.Ref<T>(entity).TryEquip(Frame, Item(name), EntityHandle.None));

    public InventoryItem Worn<T>(EntityHandle entity) where T : unmanaged, IEquipmentSlot<T> => T.ItemOf(ref Frame.Ref<T>(entity));

    public string NameOf(in InventoryItem item) => item.Config.Find(Frame)?.Name ?? "";

    /// <summary>What lies in a grid, in the order of its list.</summary>
    public string[] In(EntityHandle grid) => [.. ItemsIn(grid).Select(item => NameOf(item))];

    public string[] OnTheGround() => [.. Fallen().Select(item => NameOf(item))];

    /// <summary>Drops a new item, as if it had been in the backpack of <c>dropper</c>.</summary>
    public Yard Drop(EntityHandle dropper, string name, int amount = 1)
    {
        InventorySystem.Drop(Frame, dropper, Item(name, amount));
        return this;
    }

    /// <summary>How many units of an item lie on the ground.</summary>
    public int Fallen(string name) => Fallen().Where(item => NameOf(item) == name).Sum(item => item.StackSize);

    public List<EntityHandle> Pickables()
    {
        var found = new List<EntityHandle>();
        foreach (var entity in Frame.Each<Pickable>()) found.Add(entity);
        return found;
    }

    public void Hit(EntityHandle source, EntityHandle target, int damage) =>
        Frame.Signals.OnDamage(new DamageInfo { Source = source, Target = target, Value = damage });

    /// <summary>Gives ann this input for one tick. Before and afterwards she presses nothing, so that the game sees a button go down.</summary>
    public Yard Press(Input input)
    {
        _floor.Hold(0, default(Input));
        _floor.Step();
        _floor.Hold(0, input);
        _floor.Step();
        _floor.Hold(0, default(Input));
        return this;
    }

    public Yard UseGadget() => Press(new Input { QuickActionButton1 = new(true) });

    public Yard Hold(Input input)
    {
        _floor.Hold(0, input);
        return this;
    }

    public Yard Send(Command command) => Send(0, command);

    /// <summary>Sends a command of the player in <c>slot</c>, and runs one tick. Ann plays in slot 0, and bob in slot 1.</summary>
    public Yard Send(int slot, Command command)
    {
        _floor.Send(slot, command);
        _floor.Step();
        return this;
    }

    public Yard LoseConnection(int slot)
    {
        _floor.LoseConnection(slot);
        return this;
    }

    public void Leave(int slot)
    {
        _floor.Leave(slot);
        _floor.Step();
    }

    public Yard Wait(Fixed seconds)
    {
        _floor.Step((seconds * EmptyArena.TicksPerSecond).RoundToInt());
        return this;
    }

    /// <summary>How many ticks pass until the event is raised. -1: it isn't raised in this time.</summary>
    public int TicksUntil<T>(int seconds) where T : EventBase
    {
        for (var tick = 1; tick <= seconds * EmptyArena.TicksPerSecond; tick++)
        {
            _floor.Step();
            if (Raised<T>().Any()) return tick;
        }

        return -1;
    }

    public void Dispose() => _floor.Dispose();

    private InventoryItem[] ItemsIn(EntityHandle grid) => Frame.Heap.List(Frame.Ref<Inventory>(grid).InventoryItems).Span.ToArray();

    private IEnumerable<InventoryItem> Fallen() => Pickables().Select(entity => Frame.Ref<Pickable>(entity).InventoryItem);
}
