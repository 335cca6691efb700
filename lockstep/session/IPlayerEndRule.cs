namespace Draskel.Lockstep;

/// A system that knows for which players the session is over, though they may stay as spectators.
public interface IPlayerEndRule
{
    bool IsOver(Frame frame, PlayerHandle player);

    /// What the session leaves a player if it ends for him in this frame, as data of the game's own. `isLast`: it ends for all. Null: he has nothing there.
    StartData? FateOf(Frame frame, PlayerHandle player, bool isLast) => null;
}
