namespace Draskel.Lockstep;

/// <summary>What all frames of a session share, and what isn't part of their state: systems, assets, players' data, and the queue for events.</summary>
public sealed class SessionContext
{
    private object?[] _handlers = new object?[256];

    public SessionContext(
        SimulationDefinition definition, SessionConfig config, AssetDatabase assets, int slots, int updateRate = 60, SystemBase[]? systems = null)
    {
        Definition = definition;
        Schema = definition.Schema;
        Config = config;
        Assets = assets;
        PlayerCount = slots;
        UpdateRate = updateRate;
        Systems = systems ?? definition.CreateSystems(config);
        for (var i = 0; i < Systems.Length; i++) Systems[i].Index = i;
        Players = new PlayerData?[slots];
        Events = new EventQueue(this);
    }

    public SimulationDefinition Definition { get; }
    public Schema Schema { get; }
    public SessionConfig Config { get; }
    public AssetDatabase Assets { get; }
    public SystemBase[] Systems { get; }
    public EventQueue Events { get; }
    public SimulationLog Log { get; } = new();

    public int PlayerCount { get; }
    public int UpdateRate { get; }

    /// <summary>How many seconds a tick lasts. It is rounded up, so that a rule that waits for a second doesn't wait one tick too long.</summary>
    public Fixed TickLength => Fixed.FromRaw((65536 + UpdateRate - 1) / UpdateRate);

    /// <summary>What the player of each slot has brought. An entry may be replaced by a new object, but the objects never change.</summary>
    public PlayerData?[] Players { get; }

    /// <summary>Reads a player's data as the relay sends it. It begins with his id, his name and the number of his squad, or with empty texts and 0 if nobody
    /// has checked them. Null: it can't be read.</summary>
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

    /// <summary>Reads a player's data. Null: the bytes aren't a player's data, which is logged.</summary>
    public PlayerData? DecodePlayer(ReadOnlySpan<byte> bytes)
    {
        var data = Definition.CreatePlayerData();
        if (data.TryRead(bytes)) return data;

        Log.Warning($"A player's data of {bytes.Length} bytes can't be read. It is left out.");
        return null;
    }

    internal T[] Handlers<T>() where T : class
    {
        var slot = TypeNumber<T>.Index;
        if (slot < _handlers.Length && _handlers[slot] is { } known) return System.Runtime.CompilerServices.Unsafe.As<T[]>(known);

        if (slot >= _handlers.Length) Array.Resize(ref _handlers, slot * 2);
        T[] found = [.. Systems.OfType<T>()];
        _handlers[slot] = found;
        return found;
    }
}

/// <summary>A number for each type, given in the order in which the types are first used. That order differs between machines, so these numbers mustn't be
/// stored in frames.</summary>
internal static class TypeNumber<T>
{
    public static readonly int Index = TypeNumbers.Take();
}

internal static class TypeNumbers
{
    private static int _count;

    public static int Take() => Interlocked.Increment(ref _count);
}
