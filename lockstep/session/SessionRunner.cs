namespace Draskel.Lockstep;

/// The one session that the program runs, if any.
public sealed class SessionRunner
{
    private static readonly List<Session> Ended = [];

    private SessionRunner(Session session, string name) => (Session, Name) = (session, name);

    /// Null between sessions.
    public static SessionRunner? Default { get; private set; }

    public string Name { get; }
    public Session Session { get; }
    public Game? Game => Session.Game;

    /// The session has frames to read.
    public bool IsRunning => !Session.IsOver && Session.Game != null;

    /// Ends the present session, if there is one, and starts another. The start itself runs no tick and delivers no events.
    public static void StartLocal(SessionArguments arguments)
    {
        ShutdownAll();
        Default = new SessionRunner(new LocalSession(arguments), arguments.RunnerName);
    }

    /// The same, with a session whose frames come when the relay has answered.
    public static void StartNetworked(SessionArguments arguments, ISessionConnection connection)
    {
        ShutdownAll();
        Default = new SessionRunner(new NetworkedSession(arguments, connection), arguments.RunnerName);
    }

    /// Allowed in any callback. Old frames stay readable until the drawn frame ends.
    public static void ShutdownAll()
    {
        if (Default is not { } runner) return;
        Default = null;
        Ended.Add(runner.Session);
        runner.Session.Shutdown();
    }

    /// The drawn frame is over: nobody reads the frames of ended sessions any more.
    public static void EndDrawnFrame()
    {
        foreach (var session in Ended) session.ReleaseFrames();
        Ended.Clear();
    }

    public void Receive() => Session.Receive();
    public void Tick(TimeSpan elapsed) => Session.Tick(elapsed);
    public void DeliverEvents() => Session.DeliverEvents();
}
