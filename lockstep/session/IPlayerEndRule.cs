namespace Draskel.Lockstep;

/// A system that knows for whom the session is over, though he may look on.
public interface IPlayerEndRule
{
    bool IsOver(Frame frame, PlayerHandle player);

    /// What the session leaves a player if it ends for him in this frame, in the game's own words. `isLast`: it ends for all. None: he has nothing there.
    StartData? FateOf(Frame frame, PlayerHandle player, bool isLast) => null;
}
