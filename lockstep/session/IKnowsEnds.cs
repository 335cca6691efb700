namespace Draskel.Lockstep;

/// A system that knows whether players still wait for the session to begin, and for whom it is over, though he may look on. The relay, which steps
/// nothing itself, hears it from the players' machines: what they compare holds it, too.
public interface IKnowsEnds
{
    /// The bit that says so, beside one for each player.
    const int Waiting = 1 << TickRecord.MaxSlots;

    /// The number of the command with which a player confirms the beginning. When all have, nobody is waited for any longer.
    const int Confirmation = 38;

    bool IsWaiting(Frame frame);
    bool IsOver(Frame frame, PlayerHandle player);
}
