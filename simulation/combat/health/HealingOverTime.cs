namespace Draskel.Simulation;

public partial struct HealingOverTime
{
    /// <summary>Seconds between two portions of healing. Without a rate there is never one.</summary>
    public readonly Fixed Interval => TickRate > 0 ? 1 / TickRate : Fixed.MaxValue;

    public void Play(Frame frame, EntityHandle entity)
    {
        IsPlaying = true;
        frame.Events.HealingOverTimeStarted(this, entity);
    }
}
