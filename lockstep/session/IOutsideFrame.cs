namespace Draskel.Lockstep;

/// A system that keeps something outside the frames. It may change that in verified ticks only, and whoever joins late needs it too.
public interface IOutsideFrame
{
    /// Writes what was there after a tick of the last few seconds.
    void Save(SessionContext context, int tick, BitStream stream);

    /// Takes over what another machine has saved, in place of its own.
    void Load(SessionContext context, BitStream stream);
}
