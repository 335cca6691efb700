namespace Draskel.Lockstep;

/// <summary>A system with state outside of frames, which only verified ticks change. A peer that takes over another one's frame takes over this
/// state as well, with the assets that were added to the session's database.</summary>
public interface ISharedState
{
    void Write(BitStream stream);

    /// <summary>Reads another machine's state, and changes nothing yet: the result does, when it is called. Null: the data is bad.</summary>
    Action? Read(SessionContext context, BitStream stream);
}
