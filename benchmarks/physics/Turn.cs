using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// Runs a measured piece where the game would: in a system's turn.
internal sealed class Turn : FreeSystem
{
    public Action<Frame>? Action { get; set; }

    public override void Update(Frame frame) => Action?.Invoke(frame);
}
