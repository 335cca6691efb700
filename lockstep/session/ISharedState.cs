namespace Draskel.Lockstep;

/// A system that knows something outside of frames, from verified ticks alone. A peer that takes over another's frame takes this too:
/// also the assets that were added to the session's database.
public interface ISharedState
{
    void Write(BitStream stream);

    /// Reads what another machine has written, and changes nothing yet. What comes back takes it over; none for bad data.
    Action? Read(SessionContext context, BitStream stream);
}
