namespace Draskel.Lockstep;

/// <summary>A running session as the client sees it: frames to read, and ways to tell the raid something.</summary>
public sealed class Game
{
    private readonly Session _session;
    private readonly List<(int Tick, Action<Frame> Step)> _waiting = [];

    internal Game(Session session, SessionContext context, Frame verified, Frame predicted)
    {
        _session = session;
        Context = context;
        Verified = verified;
        Predicted = predicted;
    }

    public SessionContext Context { get; }

    /// <summary>What all peers agree on. The same object for the whole session.</summary>
    public Frame Verified { get; }

    /// <summary>The newest state, partly predicted. The same object for the whole session; a local session has one frame under both names.</summary>
    public Frame Predicted { get; }

    /// <summary>Where things stood one tick earlier, for smooth pictures.</summary>
    public TransformHistory Transforms { get; } = new();

    /// <summary>The slots of the players at this machine.</summary>
    public IReadOnlyList<int> LocalSlots => _session.LocalSlots;

    public bool IsLocal(PlayerHandle player) => !player.IsNone && _session.LocalSlots.Contains(player.Slot);

    /// <summary>For how many ticks the player's character has only stood there, since his machine is silent.</summary>
    public int SilentTicks(PlayerHandle player) => player.IsNone ? 0 : _session.SilentTicks(player.Slot);

    /// <summary>The part of a tick that has passed since the newest one, from 0 to 1.</summary>
    public Fixed TickFraction => _session.TickFraction;

    /// <summary>The present events happened long ago for the other players: show their results, but no sounds and effects.</summary>
    public bool IsCatchingUp => _session.IsCatchingUp;

    /// <summary>Sends a command of the first local player. False, with a line in the log, for one that the game doesn't know.</summary>
    public bool Send(Command command) => LocalSlots.Count > 0 && Send(LocalSlots[0], command);

    /// <summary>The command is encoded at once: the caller may use the object again.</summary>
    public bool Send(int slot, Command command)
    {
        if (!Context.Game.Commands.Knows(command))
        {
            Context.Log.Warning($"{command.GetType().Name} isn't a command of this game. It is left out.");
            return false;
        }

        _session.Send(slot, Context.Game.Commands.Encode(command));
        return true;
    }

    /// <summary>Sends every peer what a local player brings along. Sent in <c>OnGameStarted</c>, it belongs to the first tick.</summary>
    public void SetPlayerData(int slot, PlayerData data) => _session.SendPlayerData(slot, data.ToByteArray());

    /// <summary>Says which area the player sees: what lies outside need not be predicted. Nothing is left out so far.</summary>
    public void SetPredictionArea(FixedVector3 centre, Fixed radius) { }

    /// <summary>Runs a step once the tick is verified, with its frame or a later one. For what can't be taken back: rewards, losses, ends.</summary>
    public void WhenVerified(int tick, Action<Frame> step)
    {
        if (Verified.Number >= tick) step(Verified);
        else _waiting.Add((tick, step));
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
