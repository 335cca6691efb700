namespace Draskel.Lockstep;

/// <summary>A system that knows for which players the session is over, though they may stay as spectators.</summary>
public interface IPlayerEndRule
{
    bool IsOver(Frame frame, PlayerHandle player);

    /// <summary>What the session leaves a player if it ends for him in this frame, as data of the game's own. <c>isLast</c>: it ends for all. Null: he has nothing there.</summary>
    StartData? FateOf(Frame frame, PlayerHandle player, bool isLast) => null;
}
