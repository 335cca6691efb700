namespace Draskel.Lockstep;

/// The one session that the program runs, if any.
public sealed class SessionRunner
{
    private static readonly List<Session> Ended = [];

    private readonly Session _session;

    private SessionRunner(Session session, string name)
    {
        _session = session;
        Name = name;
    }

    /// None between sessions.
    public static SessionRunner? Default { get; private set; }

    public string Name { get; }
    public Session Session => _session;
    public Game? Game => _session.Game;

    /// The session has frames to read.
    public bool IsRunning => !_session.IsOver && _session.Game != null;

    /// Ends whatever runs and starts a session. The start itself runs no tick and tells nothing.
    public static SessionRunner Start(Session session, string name = "")
    {
        ShutdownAll();
        return Default = new SessionRunner(session, name);
    }

    public static SessionRunner StartLocal(SessionArguments arguments)
    {
        ShutdownAll();
        return Default = new SessionRunner(new LocalSession(arguments), arguments.RunnerName);
    }

    /// Starts a session whose frames come when the relay has answered.
    public static SessionRunner StartNetworked(SessionArguments arguments, ISessionLine line)
    {
        ShutdownAll();
        return Default = new SessionRunner(new NetworkedSession(arguments, line), arguments.RunnerName);
    }

    /// Legal in any callback. Old frames stay readable until the drawn frame ends.
    public static void ShutdownAll()
    {
        if (Default is not { } runner) return;
        Default = null;
        Ended.Add(runner._session);
        runner._session.Shutdown();
    }

    /// The drawn frame is over: nobody reads the frames of ended sessions any more.
    public static void EndDrawnFrame()
    {
        foreach (var session in Ended) session.ReleaseFrames();
        Ended.Clear();
    }

    public void Receive() => _session.Receive();
    public void Tick(TimeSpan elapsed) => _session.Tick(elapsed);
    public void DeliverEvents() => _session.DeliverEvents();
    public void Update(TimeSpan elapsed) => _session.Update(elapsed);
}
