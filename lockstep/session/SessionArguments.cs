namespace Draskel.Lockstep;

/// What a session is started with.
public sealed record SessionArguments
{
    /// Ticks a second. Sessions of several machines need this rate.
    public const int GameRate = 60;

    public required GameDefinition Game { get; init; }

    /// Copied at the start: the caller may go on changing it. Null for a networked session, where `MakeConfig` makes it.
    public SessionConfig? Config { get; init; }

    /// The designers' assets. The session adds its own to a database in front of it.
    public required AssetDatabase Assets { get; init; }

    public required ISessionCallbacks Callbacks { get; init; }

    /// Player slots, taken or not.
    public int Slots { get; init; } = 1;

    /// The slots of this machine's players.
    public IReadOnlyList<int> LocalSlots { get; init; } = [0];

    public int UpdateRate { get; init; } = GameRate;

    public string RunnerName { get; init; } = "";

    /// Gets every verified tick.
    public ITickRecorder? Recorder { get; init; }

    /// The mode that this machine would like to play with others. It counts if the server has named none, and this machine comes first.
    public string Mode { get; init; } = "";

    /// Makes a networked session's configuration from the relay's plan.
    public SessionConfigFactory MakeConfig { get; init; } = static (_, _) => null;

    internal SessionContext CreateContext()
    {
        var config = Game.CreateConfig();
        return config.TryRead(Config!.ToByteArray())
            ? CreateContext(config)
            : throw new InvalidOperationException($"No session can go by this {Config.GetType().Name}. See its bounds.");
    }

    internal SessionContext CreateContext(SessionConfig config) => new(Game, config, new AssetDatabase(Assets), Slots, UpdateRate);
}

/// Records what a session did.
public interface ITickRecorder
{
    /// Called at the session's start, and again when the frame of another machine was taken over.
    void Started(Frame frame);

    void Stepped(Frame frame, TickData data);
}
