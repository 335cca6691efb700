using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// <summary>Runs the measured code as a system, as the game would.</summary>
internal sealed class MeasuredCodeSystem : TickSystem
{
    public Action<Frame>? Action { get; set; }

    public override void Update(Frame frame) => Action?.Invoke(frame);
}
