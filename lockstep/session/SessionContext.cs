namespace Draskel.Lockstep;

/// <summary>What a session's frames share and what no tick changes: systems, assets, the players' data, and the queue for events.</summary>
public sealed class SessionContext
{
    private object?[] _handlers = new object?[256];

    public SessionContext(
        GameDefinition game, SessionConfig config, AssetDatabase assets, int slots, int updateRate = 60, SystemBase[]? systems = null)
    {
        Game = game;
        Schema = game.Schema;
        Config = config;
        Assets = assets;
        PlayerCount = slots;
        UpdateRate = updateRate;
        Systems = systems ?? game.CreateSystems(config);
        for (var i = 0; i < Systems.Length; i++) Systems[i].Index = i;
        Players = new PlayerData?[slots];
        Events = new EventQueue(this);
    }

    public GameDefinition Game { get; }
    public Schema Schema { get; }
    public SessionConfig Config { get; }
    public AssetDatabase Assets { get; }
    public SystemBase[] Systems { get; }
    public EventQueue Events { get; }
    public SimulationLog Log { get; } = new();

    public int PlayerCount { get; }
    public int UpdateRate { get; }

    /// <summary>Rounded up, so that a second ends on its last tick and not one later.</summary>
    public Fixed TickLength => Fixed.FromRaw((65536 + UpdateRate - 1) / UpdateRate);

    /// <summary>What each slot's player brought. Replaced as a whole, never changed.</summary>
    public PlayerData?[] Players { get; }

    /// <summary>Reads a player's data as the relay sends it: his id, his name and his squad's number come first, or nothing and 0 if nobody has
    /// checked them. Null: it can't be read.</summary>
    internal PlayerData? DecodeSentPlayer(ReadOnlySpan<byte> bytes)
    {
        var message = new MessageReader(bytes);
        var id = message.Text();
        var name = message.Text();
        var squad = message.Byte();
        if (message.IsCorrupt) return null;
        var data = DecodePlayer(message.Rest());
        data?.Identify(id, name, squad);
        return data;
    }

    /// <summary>Null, with a line in the log, for bytes that aren't a player's data.</summary>
    public PlayerData? DecodePlayer(ReadOnlySpan<byte> bytes)
    {
        var data = Game.CreatePlayerData();
        if (data.TryRead(bytes)) return data;

        Log.Warning($"A player's data of {bytes.Length} bytes can't be read. It is left out.");
        return null;
    }

    internal T[] Handlers<T>() where T : class
    {
        var slot = TypeSlot<T>.Index;
        if (slot < _handlers.Length && _handlers[slot] is { } known) return System.Runtime.CompilerServices.Unsafe.As<T[]>(known);

        if (slot >= _handlers.Length) Array.Resize(ref _handlers, slot * 2);
        T[] found = [.. Systems.OfType<T>()];
        _handlers[slot] = found;
        return found;
    }
}

/// <summary>Numbers types in the order in which they are first asked for. That differs between machines, so only tables outside the frame use it.</summary>
internal static class TypeSlot<T>
{
    public static readonly int Index = TypeSlots.Take();
}

internal static class TypeSlots
{
    private static int _count;

    public static int Take() => Interlocked.Increment(ref _count);
}
