namespace Draskel.Lockstep;

/// A system that knows whether players still wait for the session to begin, and for whom it is over, though he may look on.
public interface IKnowsEnds
{
    /// The bit that says so, beside one for each player.
    const int Waiting = 1 << TickRecord.MaxSlots;

    bool IsWaiting(Frame frame);
    bool IsOver(Frame frame, PlayerHandle player);

    /// What the session leaves a player if it ends for him in this frame, in the game's own words. None: he has nothing there.
    StartData? FateOf(Frame frame, PlayerHandle player) => null;
}
