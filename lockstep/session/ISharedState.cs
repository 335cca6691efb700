namespace Draskel.Lockstep;

/// <summary>A system with state that isn't part of the frame. Only verified ticks may change it. A machine that takes over another one's frame also takes over
/// this state, and the assets that were added to the session's database.</summary>
public interface ISharedState
{
    void Write(BitStream stream);

    /// <summary>Reads another machine's state without changing anything. Calling the result takes the state over. Null: the data is invalid.</summary>
    Action? Read(SessionContext context, BitStream stream);
}
