namespace Draskel.Client;

/// The raid's clock and the like, as the picture needs them.
public static class GlobalAccessor
{
    public static bool CanAccess => Q.IsRunning;

    /// Seconds left.
    public static bool TryGetRaidTimer(out float seconds) => Try(static frame => frame.Global.RaidTimer, out seconds);

    public static bool TryGetTimeSpentInRaid(out float seconds) => Try(static frame => frame.Global.TimeSpentInRaid, out seconds);

    public static bool TryGetDeltaTime(out float seconds) => Try(static frame => frame.DeltaTime, out seconds);

    public static bool TryGetLeader(out PlayerHandle player)
    {
        player = CanAccess ? Q.FP.Global.Leader : default;
        return CanAccess;
    }

    static bool Try(Func<Frame, Fixed> read, out float value)
    {
        value = CanAccess ? read(Q.FP).ToFloat() : 0;
        return CanAccess;
    }
}
