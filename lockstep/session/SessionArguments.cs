namespace Draskel.Lockstep;

/// What a session is started with.
public sealed record SessionArguments
{
    /// Ticks a second. Whoever plays with others has to keep to it.
    public const int GameRate = 60;

    public required GameDefinition Game { get; init; }

    /// Copied at the start: the caller may go on changing it.
    public required SessionConfig Config { get; init; }

    /// The designers' assets. The session adds its own to a database in front of it.
    public required AssetDatabase Assets { get; init; }

    public required ISessionCallbacks Callbacks { get; init; }

    /// Player slots, taken or not.
    public int Slots { get; init; } = 1;

    /// The slots of this machine's players.
    public IReadOnlyList<int> LocalSlots { get; init; } = [0];

    public int UpdateRate { get; init; } = GameRate;

    public string RunnerName { get; init; } = "";

    /// Gets every true tick.
    public ITickRecorder? Recorder { get; init; }

    /// Whether this machine plays by a configuration that another one has brought. It may add what all machines know by themselves.
    public Func<SessionConfig, bool> Admits { get; init; } = static _ => true;

    /// Takes the place of another machine's configuration that can't be read. None: there is no session then.
    public SessionConfig? Spare { get; init; }

    internal SessionContext CreateContext() =>
        CreateContext(Config.ToByteArray(), Slots, UpdateRate)
        ?? throw new InvalidOperationException($"No session can go by this {Config.GetType().Name}. See its bounds.");

    /// None for a configuration that this machine doesn't play by. It may come from another one.
    internal SessionContext? CreateContext(ReadOnlySpan<byte> written, int slots, int updateRate, int? seed = null)
    {
        var config = Game.CreateConfig();
        if (!config.TryRead(written))
        {
            if (Spare == null) return null;
            config = Game.CreateConfig();
            config.TryRead(Spare.ToByteArray());
        }

        config.Seed = seed ?? config.Seed;
        return Admits(config) ? new SessionContext(Game, config, new AssetDatabase(Assets), slots, updateRate) : null;
    }
}

/// Writes down what a session did.
public interface ITickRecorder
{
    /// Again when the frame of another machine was taken over.
    void Started(Frame frame);

    void Stepped(Frame frame, TickData data);
}
