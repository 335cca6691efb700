namespace Draskel.Client;

/// <summary>Gives the client the running raid's times and its leader. False: no session is running.</summary>
public static class GlobalAccessor
{
    public static bool CanAccess => Q.IsRunning;

    /// <summary>How many seconds the raid still lasts.</summary>
    public static bool TryGetRaidTimer(out float seconds) => Try(static frame => frame.Global.RaidTimer, out seconds);

    public static bool TryGetTimeSpentInRaid(out float seconds) => Try(static frame => frame.Global.TimeSpentInRaid, out seconds);

    public static bool TryGetDeltaTime(out float seconds) => Try(static frame => frame.DeltaTime, out seconds);

    public static bool TryGetLeader(out PlayerHandle player)
    {
        player = CanAccess ? Q.FP.Global.Leader : default;
        return CanAccess;
    }

    private static bool Try(Func<Frame, Fixed> read, out float value)
    {
        value = CanAccess ? read(Q.FP).ToFloat() : 0;
        return CanAccess;
    }
}
