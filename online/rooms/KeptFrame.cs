using Draskel.Lockstep;

namespace Draskel.Online;

/// A frame from which the raid can still be stepped to its newest tick. The raid's start isn't packed: everybody has it.
internal sealed record KeptFrame(Baseline Baseline, byte[] Packed)
{
    public int Tick => Baseline.Tick;

    public static KeptFrame Start(int slots) => new(Baseline.Empty(slots), []);
}
