using System.IO.Compression;
using System.Text;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Cheating;

/// <summary>Commands of a squad leader with a changed client: the worst that each kind of command can ask for, often just within the limits of what is
/// accepted.</summary>
internal sealed class LeaderMalice(CheatedRaid raid, int seed)
{
    private static readonly string[] Scenes = ["main", "look/stash", "nowhere"];
    private static readonly int[] Commands = [.. GameSchema.Commands.Numbers.Order()];

    private readonly Random _random = new(seed);
    private readonly HostileCommands _malice = new(raid.Frame, seed);

    public Command Next() => _random.Next(16) switch
    {
        0 => Scene(One(Scenes)),
        1 => new SpawnMapCommand { Map = One<AssetGuid>([AssetGuid.Of("lobby"), AssetGuid.Of("arena"), CheatedRaid.Map]), GameModeIndexes = [1] },
        2 => new ReadyRaidCommand { RaidDuration = One([1, int.MaxValue, CheatedRaid.Seconds]) },
        3 => new SetFriendlyCommand { IsFriendly = _random.Next(2) == 0 },
        4 => new SetSprintBonusCommand { SprintBonus = One<Fixed>([-1, 100, Fixed.Ratio(15, 100)]) },
        5 => Boss(),
        6 => new SpawnEnemiesAtRuntimeCommand { EnemySpawnData = [Around(AnyEnemy(), 100, distance: 2)] },
        7 or 8 => new SpawnDroppingEnemiesCommand { EnemySpawnData = [Around(AnyEnemy(), One([1, 3, 5, 100]), One([0, 2, 15]))] },
        9 or 10 => new SpawnPatternCommand
        {
            Pattern = One<AssetGuid>([AssetGuid.Of("pattern_ring"), AssetGuid.Of("boss_brute")]), Position = Somewhere(),
            Prototypes = [.. Enumerable.Repeat(new AssetRefEntityPrototype(AnyEnemy()), One([4, 4000]))],
        },
        11 => new SpawnInteractableCommand
        {
            InteractableData = [Around(One([AssetGuid.Of("player"), AssetGuid.Of("barrel")]), One([3, 4000]), distance: 2)],
        },
        12 => new SpawnDropCommand { DropLootSpawnInfo = new() { Position = Somewhere(), Items = Crowns(One([1, 4000])) } },
        13 => new SpawnLootCommand
        {
            LootSpawnInfo = [.. Enumerable.Range(0, One([1, 2000])).Select(_ => new LootSpawnInfo { Items = Crowns(1) })],
        },
        14 => new SetStaticColliderStateCommand { ColliderIndex = _random.Next(3) },
        _ => _malice.Command(One(Commands)),
    };

    private SpawnBossCommand Boss()
    {
        var bosses = raid.Frame.RuntimeConfig.Arrivals.Modifiers.FindAll(static modifier => !modifier.Boss.IsNone);
        return new()
        {
            BossPrototype = bosses[0].Boss, LootItems = bosses[0].BossItems, GoldAmount = bosses[0].BossGold,
            Position = One([default, Somewhere()]),
        };
    }

    private AssetGuid AnyEnemy() => _random.Next(3) == 0 ? AssetGuid.Of("boss_brute") : AssetGuid.Of("enemy_zombie");

    /// <summary>The position of a random player, the leader included, or the middle of the map.</summary>
    private FixedVector3 Somewhere()
    {
        var who = raid.Character(_random.Next(4));
        return raid.Frame.TryGet(who, out Transform3D there) ? there.Position : default;
    }

    private SpawnData<AssetGuid> Around(AssetGuid prototype, int count, int distance)
    {
        var centre = Somewhere();
        return new() { Data = prototype, Positions = [.. Enumerable.Range(0, count).Select(_ => centre + new FixedVector3(distance, 0, 0))] };
    }

    private static List<InventoryItem> Crowns(int count) =>
        [.. Enumerable.Repeat(new InventoryItem { Config = AssetGuid.Of("crown"), StackSize = 1 }, count)];

    private static InjectAssetCommand Scene(string name)
    {
        using var packed = new MemoryStream();
        using (var packing = new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            packing.Write(Encoding.UTF8.GetBytes("""{ "size": [40, 40], "biome": "desert", "spawns": [[-10, 10]], "exits": [[0, 10]] }"""));
        return new() { Path = name, Data = packed.ToArray(), PartNumber = 1, Parts = 1 };
    }

    private T One<T>(T[] all) => all[_random.Next(all.Length)];
}
