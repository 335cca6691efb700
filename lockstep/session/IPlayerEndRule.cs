namespace Draskel.Lockstep;

/// <summary>A system that knows for which players the session is over, though they may stay as spectators.</summary>
public interface IPlayerEndRule
{
    bool IsOver(Frame frame, PlayerHandle player);

    /// <summary>What a player would keep if the session ended for him now, as the game's own data. <c>isLast</c>: it ends for all players. Null: he would lose
    /// nothing.</summary>
    StartData? FateOf(Frame frame, PlayerHandle player, bool isLast) => null;
}
