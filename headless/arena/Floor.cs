using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Headless.Arena;

/// An empty floor on which armed players do as they are told, with the game's own data.
internal sealed class Floor : IDisposable
{
    public const int TicksPerSecond = 60;

    private static readonly MapAsset Ground = new()
    {
        Name = "empty_floor",
        StaticColliders =
        [
            new() { Layer = Layers.Floor, Type = Lockstep.ShapeType.Box, Position = new(0, -1, 0), Extents = new(100, 1, 100) },
        ],
    };

    private readonly TestFrame _test;
    private int _players;

    public Floor(AssetDatabase content, int seed, int teamSize = 1, int slots = 2)
    {
        var assets = new AssetDatabase(content);
        assets.Add(Ground);
        var config = new RuntimeConfig
        {
            Seed = seed, Map = Ground.Id, TeamSize = teamSize, PlayerCount = slots, SoloMode = true, GameModeCode = GameMode.Raid,
        };
        _test = new TestFrame(new DraskelGame(), config, assets, slots: slots, log: static (level, line) =>
        {
            if (level == LogLevel.Error) throw new InvalidOperationException(line);
        });
    }

    public Frame Frame => _test.Frame;

    public IEnumerable<T> Raised<T>() where T : EventBase => _test.Raised<T>();

    public EntityHandle Join(WeaponConfig? weapon, FixedVector3 place, string armor = "")
    {
        var slot = _players++;
        var player = new RuntimePlayer { UserID = $"{slot}", Username = $"{slot}", CharacterPrototype = AssetGuid.Of("player") };
        if (weapon != null) player.weapon = InventoryItem.FromConfig(weapon.Id, ItemType.Weapon, 1, 1);
        if (armor != "") player.armor = InventoryItem.FromConfig(AssetGuid.Of(armor), ItemType.Armor, 2, 1);
        _test.With(slot, player).Step();

        foreach (var entity in Frame.Each<PlayerLink>())
        {
            if (Frame.Ref<PlayerLink>(entity).Player.Slot != slot) continue;
            Frame.Place(entity, place, FixedQuaternion.Identity);
            return entity;
        }

        throw new InvalidOperationException("The player prototype gives no character.");
    }

    /// What a player's hands do from the next tick on.
    public void Hold(int slot, FixedVector2 move, FixedVector2 aim, bool fire) =>
        _test.With(slot, new Input { MoveDirection = move, AimDirection = aim, FireButton = new(fire) }.Pack());

    public void Send(int slot, Command command) => _test.With(slot, command);

    public void Step(int ticks = 1) => _test.Step(ticks);

    public void Dispose() => _test.Dispose();
}
