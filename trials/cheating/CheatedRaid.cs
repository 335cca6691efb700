using Draskel.Lockstep;
using Draskel.Simulation;
using PlayData = Draskel.Generation.PlayData;

namespace Draskel.Trials.Cheating;

/// <summary>A raid from its first player to the end of its time, in which a player with a changed client finds items to steal and players to hurt. Its three
/// players are Ann, Bob and Mal. Ann and Bob are a squad that Ann leads. Mal is alone, owns nothing, and stands far from everything. The raid's modifier
/// depends on the seed.</summary>
public sealed class CheatedRaid : IDisposable
{
    public const int Ann = 0, Mal = 2;

    public const int Seconds = 600;

    private const int Players = 3;
    private static readonly FixedVector3 FarCorner = new(80, 0, 80);
    private static readonly MapAsset Ground = MakeGround();

    private readonly TestFrame _test;
    private readonly IEnumerator<string> _course;
    private readonly Command?[] _commands = new Command?[Players + 1];
    private readonly PlayerData?[] _data = new PlayerData?[Players + 1];

    public CheatedRaid(AssetDatabase content, int seed)
    {
        var assets = new AssetDatabase(content);
        assets.Add(Ground);
        foreach (var mesh in Ground.NavMeshes) assets.Add(mesh);
        var coming = content.Find<PlayData>("mode_apo")!.ArrivalsIn(content);
        var config = new RuntimeConfig
        {
            Seed = seed, Map = Ground.Id, GameplaySettings = AssetGuid.Of("gameplay"), TeamSize = 2, PlayerCount = -1, MaxBots = 5,
            SecondsBeforeAutoGeneration = 3, SecondsBeforeAutoStart = 5, GameModeCode = GameMode.Raid, ScoreModeCode = ScoreMode.Kill,
            KillStreakConfigs = [new() { Score = 1, Action = AssetGuid.Of("streak_perk") }], Arrivals = coming,
        };
        var modifier = (int)((uint)seed % coming.Modifiers.Count);
        config.Content = [.. Content(modifier).Select(GameSchema.Commands.Encode)];
        _test = new TestFrame(new DraskelGame(), config, assets, slots: Players + 1, log: (level, line) =>
        {
            if (level == LogLevel.Error) Faults.Add(line);
        });
        _course = Course().GetEnumerator();
    }

    public static AssetGuid Map => Ground.Id;

    public Frame Frame => _test.Frame;

    /// <summary>Errors that the simulation has logged.</summary>
    public List<string> Faults { get; } = [];

    /// <summary>A description of what happens in the raid now, such as "waiting for friends".</summary>
    public string Phase => _course.Current;

    public EntityHandle Character(int slot)
    {
        foreach (var entity in Frame.Each<PlayerLink>())
        {
            if (Frame.Ref<PlayerLink>(entity).Player.Slot == slot) return entity;
        }

        return EntityHandle.None;
    }

    /// <summary>Prepares what honest players do in the next tick. False: the raid is over.</summary>
    public bool Prepare()
    {
        if (!_course.MoveNext()) return false;
        _test.Next.Commands.CopyTo(_commands, 0);
        _test.Next.Players.CopyTo(_data, 0);
        return true;
    }

    /// <summary>Whether the player sends no command in the prepared tick.</summary>
    public bool IsSilent(int slot) => _commands[slot] == null;

    /// <summary>Runs the prepared tick. <c>command</c> and <c>data</c> take the place of what the player <c>cheat</c> would honestly send.</summary>
    public void Step(Command? command = null, PlayerData? data = null, int cheat = Mal)
    {
        _commands.CopyTo(_test.Next.Commands, 0);
        _data.CopyTo(_test.Next.Players, 0);
        if (command != null) _test.With(cheat, command);
        if (data != null) _test.With(cheat, data);
        _test.Step();
    }

    public void Dispose() => _test.Dispose();

    /// <summary>Prepares the raid's ticks one after the other, and returns the name of the phase each time. <c>Step</c> runs them.</summary>
    private IEnumerable<string> Course()
    {
        for (var slot = 0; slot < Players; slot++) Join(slot);
        while (!Frame.Global.AskedForGenerationCommand) yield return "waiting for friends";

        while (!Frame.Global.IsRaidReady) yield return "the raid is made";
        for (var tick = 0; tick < 60; tick++) yield return "everybody loads the map";
        foreach (var command in (Command[])[new ReadyToStartCommand(), new ReadyToStartVerificationCommand()])
        {
            for (var slot = 0; slot < Players; slot++) _test.With(slot, command);
            yield return "everybody is ready";
            yield return "everybody is ready";
        }

        Frame.Place(Character(Mal), FarCorner, FixedQuaternion.Identity);
        SetScene();
        for (var tick = 0; tick < 300; tick++) yield return "the raid";

        Frame.Signals.OnDamage(new DamageInfo { Target = Character(Mal), Value = 1000, IsDirectDamage = true });
        for (var tick = 0; tick < 120; tick++) yield return "mal is dead";

        Frame.Global.RaidTimer = 1;
        for (var tick = 0; tick < 420; tick++) yield return "time is up";
    }

    private void Join(int slot) => _test.With(slot, new RuntimePlayer
    {
        UserId = $"{slot}", Username = $"{slot}", CharacterPrototype = AssetGuid.Of("player"),
        Teammates = slot == Mal ? [] : [$"{1 - slot}"],
        Weapon = slot == Mal ? default : new InventoryItem { Config = AssetGuid.Of("rifle"), StackSize = 1 },
        Backpack = slot == Mal ? [] : [new InventoryItem { Config = AssetGuid.Of("crown"), StackSize = 1 }],
        StatsUpgrade = new UpgradeStats { DashAvailable = true, ArmorSlotUnlock = true, QuickItemSlotUnlock = 2, PocketSlotUnlock = 3 },
    });

    private static IEnumerable<Command> Content(int modifier)
    {
        yield return new SpawnMapCommand
        {
            Map = Ground.Id, SpawnPoints = [new(-20, 0, 0), new(0, 0, -20), new(0, 0, 20), new(20, 0, 0)],
            ExitPoints = [new(-20, 0, 10), new(20, 0, 10)], PotGoldRange = new(5, 6), GameModeIndexes = [modifier],
        };
        yield return new SpawnLootCommand
        {
            LootSpawnInfo =
            [
                new() { Position = new(-18, 0, 2), Items = [new() { Config = AssetGuid.Of("sniper"), StackSize = 1 }] },
                new() { Position = new(4, 0, 4), IsSolo = true, Items = [new() { Config = AssetGuid.Of("ring"), StackSize = 1 }] },
            ],
        };
        yield return new SpawnInteractableCommand
        {
            InteractableData =
            [
                new() { Data = AssetGuid.Of("station"), Positions = [new(-16, 0, 0)] },
                new() { Data = AssetGuid.Of("map_turret"), Positions = [new(8, 0, 8)] },
            ],
        };
        yield return new SpawnPotGroupsCommand { Positions = [new(5, 0, -5)], Amounts = [3] };
        yield return new ReadyRaidCommand { RaidDuration = Seconds };
    }

    /// <summary>Ann looks into a box, Bob lies on the ground, their helicopter is there, and a boss carries something.</summary>
    private void SetScene()
    {
        var (ann, bob) = (Character(0), Character(1));
        foreach (var box in Frame.Each<Container, Interactable>())
        {
            Frame.Ref<Interactable>(box).User = ann;
            break;
        }

        foreach (var exit in Frame.Each<Extraction>()) Frame.Ref<Extraction>(exit).SetState(Frame, exit, ExtractionState.Ready);
        var boss = Frame.SpawnAt(AssetGuid.Of("boss_brute"), new(15, 0, -15), 0);
        var crown = new InventoryItem { Config = AssetGuid.Of("crown"), StackSize = 1, InstanceId = Frame.NextItemId() };
        Frame.Ref<Inventory>(boss).AddWhole(Frame, ref crown);
        InventorySystem.Drop(Frame, ann, new() { Config = AssetGuid.Of("vest"), StackSize = 1, InstanceId = Frame.NextItemId() });
        Frame.Signals.OnDamage(new DamageInfo { Target = bob, Value = 1000, IsDirectDamage = true });
    }

    private static MapAsset MakeGround()
    {
        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(default, new FixedVector2(100, 100), 0));
        return new MapAsset
        {
            Name = "cheated", NavMeshes = [baker.Bake("cheated/Navmesh")],
            StaticColliders = [new() { Layer = Layers.Floor, Position = new(0, -1, 0), Extents = new(100, 1, 100) }],
            EntityPrototypes =
            [
                new EntityPrototype { Name = "cheated/map", Components = [new GameMapPrototype { MapConfig = AssetGuid.Of("explore") }] },
            ],
        };
    }
}
