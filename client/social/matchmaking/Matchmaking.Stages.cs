namespace Draskel.Client;

// From home into a raid and back, step by step.
public sealed partial class Matchmaking
{
    Stage stage;

    /// Goes up with each one. Who waited for the server sees by it that he comes too late.
    int steps;

    /// He led when he set out.
    bool hasLed;

    /// What comes by itself unless another step is taken first.
    Tween? soloStartIfNothingFoundInvoke;

    enum Stage
    {
        /// Nothing is under way. In a raid that he hasn't reached from here, or whose line is lost, he is here too.
        Home,

        /// He leads, and everybody is ready. The server hasn't begun to search yet.
        SettingOut,

        /// The server looks for his squad's opponents.
        Searching,

        /// He has asked the server to stop.
        Stopping,

        /// The page before a raid for which nobody is searched. His squad has it in front of it, too.
        Intro,

        /// His leader searches. However long she is silent, he waits until he calls it off or her line is lost: at any moment both may be matched.
        Following,

        /// His leader has found nobody, and says at once where the squad begins alone.
        Called,

        /// On his way into the raid, or there.
        Away,
    }

    /// A raid begins, with others or as if there were some.
    public bool IsInMatchOrFakeMatch => stage is Stage.Intro or Stage.Away;

    public bool IsInMatchmaking => stage is Stage.Searching or Stage.Stopping or Stage.Following;

    /// He is on his way, and may still think better of it.
    public bool CanStay => stage is Stage.Searching or Stage.Stopping or Stage.Intro or Stage.Following or Stage.Called;

    /// For his next raid, or for the one that he is on his way to: whoever agreed to it as a guest pays nothing if his leader goes meanwhile.
    public bool PaysEntry => stage == Stage.Home ? me.Squad.IsLeader : hasLed;

    /// Takes a step, if there is such a one.
    bool Go(Stage next)
    {
        var isStep = (stage, next) switch
        {
            (_, Stage.Home) => true,                                                            // he is back, or nothing came of it
            (Stage.Home, _) when !me.Game.IsAtHome => false,                                    // he is in another raid

            // The leader
            (Stage.Home, Stage.SettingOut) => true,                                             // `StartMatchmaking`
            (Stage.SettingOut, Stage.Searching or Stage.Intro or Stage.Away) => true,           // with opponents, or by choice or in a raid for one without
            (Stage.Searching, Stage.Stopping) => true,                                          // `CancelMatchmaking`
            (Stage.Searching or Stage.Stopping or Stage.Intro, Stage.Away) => true,             // opponents were found, perhaps at the last moment, or nobody

            // A member: who isn't ready doesn't follow
            (Stage.Home or Stage.Following, Stage.Following or Stage.Called or Stage.Away) => IsReady,
            (Stage.Called, Stage.Away) => true,                                                 // he was ready until the search ended
            _ => false,
        };
        if (!isStep) return false;
        soloStartIfNothingFoundInvoke?.Kill();
        if (stage == Stage.Home) (since, hasLed) = (Clock.SinceStart, me.Squad.IsLeader);
        (stage, steps) = (next, steps + 1);
        if (next == Stage.Home) (ticket, CurrentMatch) = (null, null);
        return true;
    }

    void Await(float seconds, Action next) => soloStartIfNothingFoundInvoke = Tweens.Call(seconds, next);
}
