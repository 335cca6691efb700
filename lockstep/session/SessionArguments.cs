namespace Draskel.Lockstep;

/// What a session is started with.
public sealed record SessionArguments
{
    /// Ticks a second. Whoever plays with others has to keep to it.
    public const int GameRate = 60;

    public required GameDefinition Game { get; init; }

    /// Copied at the start: the caller may go on changing it. None where others play: it is drawn then.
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

    /// Gets every true tick.
    public ITickRecorder? Recorder { get; init; }

    /// What this machine would like to play with others. It counts for whoever comes first to where nobody else has said it.
    public string Mode { get; init; } = "";

    /// What the relay's plan means here.
    public SessionDrawing Draw { get; init; } = static (_, _) => null;

    internal SessionContext CreateContext()
    {
        var config = Game.CreateConfig();
        return config.TryRead(Config!.ToByteArray())
            ? CreateContext(config)
            : throw new InvalidOperationException($"No session can go by this {Config.GetType().Name}. See its bounds.");
    }

    internal SessionContext CreateContext(SessionConfig config) => new(Game, config, new AssetDatabase(Assets), Slots, UpdateRate);
}

/// Writes down what a session did.
public interface ITickRecorder
{
    /// Again when the frame of another machine was taken over.
    void Started(Frame frame);

    void Stepped(Frame frame, TickData data);
}
