namespace Draskel.Client;

// From home into a raid and back, step by step.
public sealed partial class Matchmaking
{
    private Stage _stage;

    /// <summary>Counts the changes of <c>_stage</c>. Code that waits for the server compares this number before and after: if it has changed, the answer comes
    /// too late.</summary>
    private int _steps;

    /// <summary>The player led his squad when he left home.</summary>
    private bool _hasLed;

    /// <summary>The timer that begins the next stage, unless <c>_stage</c> changes before.</summary>
    private Tween? _soloStartIfNothingFoundInvoke;

    private enum Stage
    {
        /// <summary>The player isn't on his way into a raid. This is also the stage in a raid that he has entered without matchmaking, or to which his
        /// connection is lost.</summary>
        Home,

        /// <summary>The player leads, and all members are ready. The server hasn't begun to search yet.</summary>
        SettingOut,

        /// <summary>The player leads, and the server searches for opponents.</summary>
        Searching,

        /// <summary>The player leads, and has asked the server to end the search.</summary>
        Stopping,

        /// <summary>The player leads, and the whole squad sees the intro of a raid without opponents.</summary>
        Intro,

        /// <summary>The leader of the player's squad searches for opponents. The player waits until he or the leader cancels, or the leader's connection is
        /// lost, however long that takes: a match may be found at any moment.</summary>
        Following,

        /// <summary>The player's leader has found no opponents. Her next message names the room in which the squad begins alone.</summary>
        Called,

        /// <summary>The player is on his way into the raid, or in it.</summary>
        Away,
    }

    /// <summary>Whether a raid begins or runs. This includes the intro, which makes a raid without opponents look like a match.</summary>
    public bool IsInMatchOrFakeMatch => _stage is Stage.Intro or Stage.Away;

    public bool IsInMatchmaking => _stage is Stage.Searching or Stage.Stopping or Stage.Following;

    /// <summary>The player is on his way into a raid, and can still stay at home.</summary>
    public bool CanStay => _stage is Stage.Searching or Stage.Stopping or Stage.Intro or Stage.Following or Stage.Called;

    /// <summary>Whether the player pays for his next raid, or the one that he is on his way to. If he has followed a leader there, he doesn't, even if she leaves.</summary>
    public bool PaysEntry => _stage == Stage.Home ? me.Squad.IsLeader : _hasLed;

    /// <summary>Goes to the next stage. False: it can't follow the current one.</summary>
    private bool Go(Stage next)
    {
        var isStep = (_stage, next) switch
        {
            (_, Stage.Home) => true,                                                            // the player is back, or nothing came of it
            (Stage.Home, _) when !me.Game.IsAtHome => false,                                    // the player is in another raid

            // Steps of a player who leads his squad:
            (Stage.Home, Stage.SettingOut) => true,                                             // `StartMatchmaking`
            (Stage.SettingOut, Stage.Searching or Stage.Intro or Stage.Away) => true,           // with opponents, without, or in a raid for one
            (Stage.Searching, Stage.Stopping) => true,                                          // `CancelMatchmaking`
            (Stage.Searching or Stage.Stopping or Stage.Intro, Stage.Away) => true,             // opponents were found, or none

            // Steps of a member, who only follows his leader if he is ready:
            (Stage.Home or Stage.Following, Stage.Following or Stage.Called or Stage.Away) => IsReady,
            (Stage.Called, Stage.Away) => true,                                                 // the member was ready until the search ended
            _ => false,
        };
        if (!isStep) return false;
        _soloStartIfNothingFoundInvoke?.Kill();
        if (_stage == Stage.Home)
        {
            _since = Clock.SinceStart;
            _hasLed = me.Squad.IsLeader;
        }
        _stage = next;
        _steps++;
        if (next == Stage.Home)
        {
            _ticket = null;
            CurrentMatch = null;
        }
        return true;
    }

    private void Await(float seconds, Action next) => _soloStartIfNothingFoundInvoke = Tweens.Call(seconds, next);
}
