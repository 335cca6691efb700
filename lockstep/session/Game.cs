namespace Draskel.Lockstep;

/// <summary>A running session as the client sees it: frames to read, and ways to tell the raid something.</summary>
public sealed class Game
{
    private readonly Session _session;
    private readonly List<(int Tick, Action<Frame> Step)> _waiting = [];

    /// <summary>The frame that <c>Foresee</c> returns. Null: nobody has asked for it yet.</summary>
    private Frame? _foreseen;

    internal Game(Session session, SessionContext context, Frame verified, Frame predicted)
    {
        _session = session;
        Context = context;
        Verified = verified;
        Predicted = predicted;
    }

    public SessionContext Context { get; }

    /// <summary>The state on which all peers agree. It is the same object for the whole session.</summary>
    public Frame Verified { get; }

    /// <summary>The newest state, partly predicted. The same object for the whole session; a local session has one frame under both names.</summary>
    public Frame Predicted { get; }

    /// <summary>Where entities were one tick earlier. Views move them smoothly from there.</summary>
    public TransformHistory Transforms { get; } = new();

    /// <summary>The slots of the players at this machine.</summary>
    public IReadOnlyList<int> LocalSlots => _session.LocalSlots;

    public bool IsLocal(PlayerHandle player) => !player.IsNone && _session.LocalSlots.Contains(player.Slot);

    /// <summary>For how many ticks the player's character has been standing still because nothing comes from his machine.</summary>
    public int SilentTicks(PlayerHandle player) => player.IsNone ? 0 : _session.SilentTicks(player.Slot);

    /// <summary>How much of the next tick has already passed, from 0 to 1.</summary>
    public Fixed TickFraction => _session.TickFraction;

    /// <summary>True: the session runs ticks that the other players saw long ago. Views show the results of their events, but no sounds and effects.</summary>
    public bool IsCatchingUp => _session.IsCatchingUp;

    /// <summary>Sends a command of the first local player. False: there is no local player, or the game doesn't know the command, which is logged.</summary>
    public bool Send(Command command) => LocalSlots.Count > 0 && Send(LocalSlots[0], command);

    /// <summary>The command is encoded at once: the caller may use the object again.</summary>
    public bool Send(int slot, Command command)
    {
        if (!Context.Definition.Commands.Knows(command))
        {
            Context.Log.Warning($"{command.GetType().Name} isn't a command of this game. It is left out.");
            return false;
        }

        _session.Send(slot, Context.Definition.Commands.Encode(command));
        return true;
    }

    /// <summary>Sends every peer what a local player brings along. In a local session, data that is sent in <c>OnGameStarted</c> belongs to the first
    /// tick.</summary>
    public void SetPlayerData(int slot, PlayerData data) => _session.SendPlayerData(slot, data.ToByteArray());

    /// <summary>Sets the area that the player sees. Entities outside of it needn't be predicted. So far, everything is predicted all the same.</summary>
    public void SetPredictionArea(FixedVector3 centre, Fixed radius) { }

    /// <summary>Returns a copy of the newest state after <c>change</c>, for example after commands that the session hasn't run yet. The session doesn't change, and
    /// events of the change aren't delivered. The next call uses the same frame again.</summary>
    public Frame Foresee(Action<Frame> change)
    {
        _foreseen ??= new Frame(Context, verified: false);
        _foreseen.CopyFrom(Predicted);
        var events = Context.Events.Pending.Count;
        change(_foreseen);
        Context.Events.Drop(events);
        return _foreseen;
    }

    /// <summary>Runs code when a tick is verified. It gets the frame of that tick or a later one. For things that can't be taken back, such as rewards and
    /// losses.</summary>
    public void WhenVerified(int tick, Action<Frame> step)
    {
        if (Verified.Number >= tick) step(Verified);
        else _waiting.Add((tick, step));
    }

    internal void ReleaseFrames()
    {
        Verified.Dispose();
        Predicted.Dispose();
        _foreseen?.Dispose();
    }

    internal void RunVerifiedSteps()
    {
        for (var i = 0; i < _waiting.Count; i++)
        {
            var (tick, step) = _waiting[i];
            if (tick > Verified.Number) continue;
            _waiting.RemoveAt(i--);
            step(Verified);
            if (_session.IsOver) return;
        }
    }
}
