namespace Draskel.Lockstep;

/// <summary>A system with state that isn't part of the frame, such as assets that were added during the session. Only verified ticks may change this state. A
/// machine that takes over another one's frame also takes over this state.</summary>
public interface IStateOutsideFrame
{
    void Write(BitStream stream);

    /// <summary>Reads another machine's state without changing anything. Calling the result takes the state over. Null: the data is invalid.</summary>
    Action? Read(SessionContext context, BitStream stream);
}
