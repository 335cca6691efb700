namespace Draskel.Simulation;

public partial struct Timer
{
    public readonly bool HasExpired(Frame frame) => Tick < frame.Clock;

    /// 0 ticks count as 1. A negative number changes nothing.
    public void SetFromTicks(Frame frame, int ticks)
    {
        if (ticks >= 0) Tick = frame.Clock + Math.Max(ticks, 1);
    }

    /// `scaled`: counts with the present `DeltaTime`, which is 0 during a pause, instead of the usual one.
    public void SetFromTime(Frame frame, Fixed seconds, bool scaled)
    {
        var tick = scaled ? frame.DeltaTime : frame.Global.DefaultDeltaTime;
        SetFromTicks(frame, tick == 0 ? 0 : (seconds / tick).RoundToInt());
    }
}
