using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Arena;

/// <summary>An empty floor for trials with the game's own data. The caller places armed players there and sets their input.</summary>
public sealed class EmptyArena : IDisposable
{
    public const int TicksPerSecond = 60;

    internal static readonly MapAsset Ground = new()
    {
        Name = "empty_floor",
        StaticColliders =
        [
            new() { Layer = Layers.Floor, Type = ColliderShape.Box, Position = new(0, -1, 0), Extents = new(100, 1, 100) },
        ],
    };

    private readonly TestFrame _test;
    private int _players;

    /// <summary><c>witnesses</c> are systems that run after the game's own and only watch.</summary>
    public EmptyArena(AssetDatabase content, int seed, int teamSize = 1, int slots = 2, params SystemBase[] witnesses)
    {
        var assets = new AssetDatabase(content);
        assets.Add(Ground);
        var config = new RuntimeConfig
        {
            Seed = seed, Map = Ground.Id, GameplaySettings = AssetGuid.Of("gameplay"), TeamSize = teamSize,
            PlayerCount = slots, SoloMode = true,
            GameModeCode = GameMode.Raid,
        };
        SystemBase[] systems = [.. SystemSetup.CreateSystems(config), .. witnesses];
        _test = new TestFrame(new DraskelGame(), config, assets, systems, slots: slots, log: static (level, line) =>
        {
            if (level == LogLevel.Error) throw new InvalidOperationException(line);
        });

        // The raid has begun: before its start, input is ignored and nobody is hurt.
        Frame.Global.GameStartFrame = 1;
    }

    public Frame Frame => _test.Frame;

    public IEnumerable<T> Raised<T>() where T : EventBase => _test.Raised<T>();

    public EntityHandle Join(WeaponConfig? weapon, FixedVector3 place, string armor = "", UpgradeStats skills = default)
    {
        var slot = _players++;
        var player = new RuntimePlayer
        {
            UserId = $"{slot}", Username = $"{slot}", CharacterPrototype = AssetGuid.Of("player"), StatsUpgrade = skills,
        };
        if (weapon != null) player.Weapon = InventoryItem.FromConfig(weapon.Id, ItemType.Weapon, 1, 1);
        if (armor != "") player.Armor = InventoryItem.FromConfig(AssetGuid.Of(armor), ItemType.Armor, 2, 1);
        _test.With(slot, player).Step();
        Hold(slot, default(Input));

        foreach (var entity in Frame.Each<PlayerLink>())
        {
            if (Frame.Ref<PlayerLink>(entity).Player.Slot != slot) continue;
            Frame.Place(entity, place, FixedQuaternion.Identity);
            return entity;
        }

        throw new InvalidOperationException("The player prototype gives no character.");
    }

    /// <summary>Sets a player's input from the next tick on.</summary>
    public void Hold(int slot, FixedVector2 move, FixedVector2 aim, bool fire) =>
        Hold(slot, new Input { MoveDirection = move, AimDirection = aim, FireButton = new(fire) });

    public void Hold(int slot, Input input) => _test.With(slot, input.Pack());

    /// <summary>Breaks a player's connection. He may come back, and until then the relay gives his character empty input.</summary>
    public void LoseConnection(int slot) => _test.With(slot, default(PlayerInput));

    public void Leave(int slot) => _test.With(slot, PlayerInput.Nobody);

    public void Send(int slot, Command command) => _test.With(slot, command);

    public void Step(int ticks = 1) => _test.Step(ticks);

    public void Dispose() => _test.Dispose();
}
