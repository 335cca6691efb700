namespace Draskel.Lockstep;

/// <summary>A session, from its start to its end. For every picture, the program calls <c>Receive</c>, <c>Tick</c> and <c>DeliverEvents</c>, in this
/// order.</summary>
public abstract class Session
{
    private bool _started;

    protected Session(SessionArguments arguments)
    {
        Callbacks = arguments.Callbacks;
        LocalSlots = arguments.LocalSlots;
    }

    public IReadOnlyList<int> LocalSlots { get; protected set; }

    /// <summary>Null: the session is networked, and the relay hasn't answered yet, or the frames haven't reached the present yet.</summary>
    public Game? Game { get; protected set; }

    public bool IsOver { get; private set; }

    /// <summary>How much of the next tick has already passed, from 0 to 1.</summary>
    public abstract Fixed TickFraction { get; }

    /// <summary>True: the session runs ticks that the other players saw long ago, much faster than in real time.</summary>
    public virtual bool IsCatchingUp => false;

    protected ISessionCallbacks Callbacks { get; }

    /// <summary>Reads what has come over the connection.</summary>
    public virtual void Receive() { }

    /// <summary>Runs the ticks that are due. The first time, it calls <c>OnGameStarting</c> and <c>OnGameStarted</c> before.</summary>
    public void Tick(TimeSpan elapsed)
    {
        if (IsOver || Game == null) return;
        if (!_started)
        {
            _started = true;
            Callbacks.OnGameStarting(Game);
            DeliverEvents();
            if (IsOver) return;
            Callbacks.OnGameStarted(Game);
            if (IsOver) return;
        }

        Advance(elapsed);
    }

    public void DeliverEvents()
    {
        if (IsOver || Game == null) return;
        Game.Context.Events.Deliver(Game, Game.Verified.Number);
        if (!IsOver) Game.RunVerifiedSteps();
    }

    /// <summary>Calls <c>Receive</c>, <c>Tick</c> and <c>DeliverEvents</c>. For programs without a picture.</summary>
    public void Update(TimeSpan elapsed)
    {
        Receive();
        Tick(elapsed);
        DeliverEvents();
    }

    /// <summary>Ends the session. Allowed in any callback: pending events are dropped. The frames stay readable until <c>ReleaseFrames</c>.</summary>
    public void Shutdown()
    {
        if (IsOver) return;
        IsOver = true;
        Game?.Context.Events.Drop();
        Leave();
        if (Game != null) Callbacks.OnGameDestroyed(Game);
    }

    /// <summary>Frees the frames' memory after a session has ended. Called when the picture has been drawn. Code that still uses a frame finds it
    /// empty.</summary>
    public void ReleaseFrames()
    {
        if (IsOver) Game?.ReleaseFrames();
    }

    internal abstract void Send(int slot, byte[] command);

    internal abstract void SendPlayerData(int slot, byte[] data);

    internal virtual int SilentTicks(int slot) => 0;

    protected abstract void Advance(TimeSpan elapsed);

    protected virtual void Leave() { }
}
