namespace Draskel.Lockstep;

/// A system that knows something outside of frames, from verified ticks alone. A peer that takes over another's frame takes this too:
/// also the assets that were added to the session's database.
public interface ISharedState
{
    void Serialize(SessionContext context, BitStream stream);
}
