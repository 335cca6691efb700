namespace Draskel.Simulation;

public partial struct Timer
{
    public readonly bool HasExpired(Frame frame) => Tick < frame.Clock;

    /// <summary>Lets the timer expire after this many ticks. 0 counts as 1, and a negative number changes nothing.</summary>
    public void SetFromTicks(Frame frame, int ticks)
    {
        if (ticks >= 0) Tick = frame.Clock + Math.Max(ticks, 1);
    }

    /// <summary>Lets the timer expire after this many seconds. <c>scaled</c>: they are counted with the present <c>DeltaTime</c>, which is 0 during a pause,
    /// instead of the usual one.</summary>
    public void SetFromTime(Frame frame, Fixed seconds, bool scaled)
    {
        var tick = scaled ? frame.DeltaTime : frame.Global.DefaultDeltaTime;
        SetFromTicks(frame, tick == 0 ? 0 : (seconds / tick).RoundToInt());
    }
}
