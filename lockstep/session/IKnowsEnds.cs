namespace Draskel.Lockstep;

/// A system that knows for whom the session is over, though he may look on. The relay, which steps nothing itself, hears it from the players'
/// machines: what they compare holds it, too.
public interface IKnowsEnds
{
    bool IsOver(Frame frame, PlayerHandle player);
}
