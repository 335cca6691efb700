namespace Draskel.Lockstep;

/// <summary>A system that knows for which players the session is over, though they may stay as spectators.</summary>
public interface IPlayerEndRule
{
    bool IsOver(Frame frame, PlayerHandle player);

    /// <summary>What a player would keep if he left the session now. The framework only passes it on. <c>isLast</c>: no other player is left in the session.
    /// Null: he would keep everything.</summary>
    PackedData? FateOf(Frame frame, PlayerHandle player, bool isLast) => null;
}
