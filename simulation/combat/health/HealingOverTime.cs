namespace Draskel.Simulation;

public partial struct HealingOverTime
{
    /// <summary>Seconds between two portions of healing. Without a rate there is never one.</summary>
    public readonly Fixed Interval => TickRate > 0 ? 1 / TickRate : Fixed.MaxValue;

    /// <summary>How many portions come within this time after one of them. The quarter makes up for times that aren't exact, such as a third of a second.</summary>
    public static int PortionsWithin(Fixed seconds, Fixed tickRate) => ((seconds * tickRate) + Fixed.Ratio(1, 4)).ToInt();

    public void Play(Frame frame, EntityHandle entity)
    {
        IsPlaying = true;
        frame.Events.HealingOverTimeStarted(this, entity);
    }
}
