namespace Draskel.Lockstep;

/// <summary>The one session that the program runs, if any.</summary>
public sealed class SessionRunner
{
    private static readonly List<Session> Ended = [];

    private SessionRunner(Session session, string name) => (Session, Name) = (session, name);

    /// <summary>Null between sessions.</summary>
    public static SessionRunner? Default { get; private set; }

    public string Name { get; }
    public Session Session { get; }
    public Game? Game => Session.Game;

    /// <summary>The session has frames to read.</summary>
    public bool IsRunning => !Session.IsOver && Session.Game != null;

    /// <summary>Ends the present session, if there is one, and starts a local one. No tick runs and no event is delivered before this returns.</summary>
    public static void StartLocal(SessionArguments arguments)
    {
        ShutdownAll();
        Default = new SessionRunner(new LocalSession(arguments), arguments.RunnerName);
    }

    /// <summary>Ends the present session, if there is one, and starts a networked one. It has no frames until the relay has answered.</summary>
    public static void StartNetworked(SessionArguments arguments, ISessionConnection connection)
    {
        ShutdownAll();
        Default = new SessionRunner(new NetworkedSession(arguments, connection), arguments.RunnerName);
    }

    /// <summary>Ends the present session. Can be called in any callback. The session's frames stay readable until the present picture has been drawn.</summary>
    public static void ShutdownAll()
    {
        if (Default is not { } runner) return;
        Default = null;
        Ended.Add(runner.Session);
        runner.Session.Shutdown();
    }

    /// <summary>Called when a picture has been drawn. Frees the frames of sessions that have ended, since no code reads them any more.</summary>
    public static void EndDrawnFrame()
    {
        foreach (var session in Ended) session.ReleaseFrames();
        Ended.Clear();
    }

    public void Receive() => Session.Receive();
    public void Tick(TimeSpan elapsed) => Session.Tick(elapsed);
    public void DeliverEvents() => Session.DeliverEvents();
}
