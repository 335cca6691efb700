namespace Draskel.Client;

/// Questions about the raid that runs. Frames may only be read while one does.
public static class Q
{
    public static Game Game => SessionRunner.Default!.Game!;

    /// The newest state, partly guessed.
    public static Frame FP => Game.Predicted;

    /// What all peers agree on.
    public static Frame FV => Game.Verified;

    public static bool IsRunning => SessionRunner.Default is { IsRunning: true };

    /// The raid has begun and isn't over.
    public static bool IsPlaying => IsRunning && FP.Global.Playing;

    /// The local player's character.
    public static EntityHandle Me => GameManager.Instance?.LocalView.OrNone()?.Entity ?? EntityHandle.None;

    public static bool IsMe(EntityHandle entity) => !entity.IsNone && entity == Me;

    /// The session does what this client says.
    public static bool IsLeader() => IsRunning && Game.IsLocal(FP.Global.Leader) && FP.Has<Transform3D>(Me);

    /// Everybody who plays, people and bots.
    public static List<PlayerLink> Players
    {
        get
        {
            var found = new List<PlayerLink>();
            if (!IsRunning) return found;
            foreach (var entity in FV.Each<PlayerLink>()) found.Add(FV.Ref<PlayerLink>(entity));
            return found;
        }
    }
}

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
