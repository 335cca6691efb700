namespace Draskel.Lockstep;

/// <summary>What a session is started with.</summary>
public sealed record SessionArguments
{
    /// <summary>How many ticks a second has. Networked sessions always have this rate.</summary>
    public const int GameRate = 60;

    public required SimulationDefinition Definition { get; init; }

    /// <summary>The session's configuration. It is copied, so the caller may change it afterwards. Null for a networked session, which creates it by
    /// <c>MakeConfig</c>.</summary>
    public SessionConfig? Config { get; init; }

    /// <summary>The designers' assets. The session doesn't change this database: it has another one for the assets that it adds.</summary>
    public required AssetDatabase Assets { get; init; }

    public required ISessionCallbacks Callbacks { get; init; }

    /// <summary>How many slots for players the session has. Some of them may be empty.</summary>
    public int Slots { get; init; } = 1;

    /// <summary>The slots of this machine's players.</summary>
    public IReadOnlyList<int> LocalSlots { get; init; } = [0];

    public int UpdateRate { get; init; } = GameRate;

    public string RunnerName { get; init; } = "";

    /// <summary>Gets every verified tick that this machine runs.</summary>
    public ITickRecorder? Recorder { get; init; }

    /// <summary>The mode that this player would like to play. It only counts if he is the first in the room, and the server hasn't named a mode.</summary>
    public string Mode { get; init; } = "";

    /// <summary>Creates a networked session's configuration from the relay's plan and seed.</summary>
    public SessionConfigFactory MakeConfig { get; init; } = static (_, _) => null;

    internal SessionContext CreateContext()
    {
        var config = Definition.CreateConfig();
        return config.TryRead(Config!.ToByteArray())
            ? CreateContext(config)
            : throw new InvalidOperationException($"No session can go by this {Config.GetType().Name}. See its bounds.");
    }

    internal SessionContext CreateContext(SessionConfig config) => new(Definition, config, new AssetDatabase(Assets), Slots, UpdateRate);
}

/// <summary>Records what a session did.</summary>
public interface ITickRecorder
{
    /// <summary>Called with the frame from which this machine's raid begins, and again whenever the session goes on from a frame of the relay.</summary>
    void Started(Frame frame);

    void Stepped(Frame frame, TickData data);
}
