namespace Draskel.Simulation;

public partial struct HealingOverTime
{
    /// Seconds from one portion to the next. Without a rate none ever comes.
    public readonly Fixed Interval => TickRate > 0 ? 1 / TickRate : Fixed.MaxValue;

    public void Play(Frame frame, EntityHandle entity)
    {
        IsPlaying = true;
        frame.Events.HealingOverTimeStarted(this, entity);
    }
}
