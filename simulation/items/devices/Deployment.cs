namespace Draskel.Simulation;

/// The time from which something is there until it works.
internal static class Deployment
{
    /// True in the tick in which it is ready.
    public static bool Advance(Frame frame, bool hasStarted, bool isDeployed, ref Fixed elapsed, Fixed duration)
    {
        if (hasStarted) elapsed += frame.DeltaTime;
        return !isDeployed && elapsed >= duration;
    }
}
