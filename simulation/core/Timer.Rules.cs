namespace Draskel.Simulation;

public partial struct Timer
{
    public readonly bool HasExpired(Frame frame) => Tick < frame.Clock;

    /// Zero ticks count as one; fewer change nothing.
    public void SetFromTicks(Frame frame, int ticks)
    {
        if (ticks >= 0) Tick = frame.Clock + Math.Max(ticks, 1);
    }

    /// `scaled`: a pause of the raid stretches the time.
    public void SetFromTime(Frame frame, Fixed seconds, bool scaled)
    {
        var tick = scaled ? frame.DeltaTime : frame.Global.DefaultDeltaTime;
        SetFromTicks(frame, tick == 0 ? 0 : (seconds / tick).RoundToInt());
    }
}
