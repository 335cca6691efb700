namespace Draskel.Lockstep;

/// A running session as the client sees it: frames to read, and ways to tell the raid something.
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

    /// What all peers agree on. The same object for the whole session.
    public Frame Verified { get; }

    /// The newest state, partly predicted. The same object for the whole session; a local session has one frame under both names.
    public Frame Predicted { get; }

    /// Where things stood one tick earlier, for smooth pictures.
    public TransformHistory Transforms { get; } = new();

    /// The slots of the players at this machine.
    public IReadOnlyList<int> LocalSlots => _session.LocalSlots;

    public bool IsLocal(PlayerHandle player) => !player.IsNone && _session.LocalSlots.Contains(player.Slot);

    /// For how many ticks the player's character has only stood there, since his machine is silent.
    public int SilentTicks(PlayerHandle player) => player.IsNone ? 0 : _session.SilentTicks(player.Slot);

    /// The part of a tick that has passed since the newest one, from 0 to 1.
    public Fixed TickFraction => _session.TickFraction;

    /// The present events happened long ago for the other players: show their results, but no sounds and effects.
    public bool IsCatchingUp => _session.IsCatchingUp;

    /// Sends a command of the first local player. False, with a line in the log, for one that the game doesn't know.
    public bool Send(Command command) => LocalSlots.Count > 0 && Send(LocalSlots[0], command);

    /// The command is encoded at once: the caller may use the object again.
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

    /// Sends every peer what a local player brings along. Sent in `OnGameStarted`, it belongs to the first tick.
    public void SetPlayerData(int slot, PlayerData data) => _session.SendPlayerData(slot, data.ToByteArray());

    /// Says which area the player sees: what lies outside need not be predicted. Nothing is left out so far.
    public void SetPredictionArea(FixedVector3 centre, Fixed radius) { }

    /// Runs a step once the tick is verified, with its frame or a later one. For what can't be taken back: rewards, losses, ends.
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
