using Draskel.Engine.Themes;
using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// From the choice of a raid to its start: who is ready, and who else could come along.
///
/// The leader's game decides. The others do what it tells them.
public sealed partial class Matchmaking(SocialPlayer me)
{
    /// So long a player who has pressed "Play" doesn't ask himself what is the matter.
    const float SecondsOfSilence = 1;

    /// When he set out from home.
    double since;

    public bool IsReady { get; private set; }
    public Match? CurrentMatch { get; private set; }

    /// His hands are empty, though he has a weapon: he can't be ready.
    public bool IsUnarmed => me.Game is { Loadout.weapon_id: null or "", HasSpareWeapon: true };

    /// How long the last search took.
    public TimeSpan Duration { get; private set; }

    public void SetReadyStatus(bool ready) => MainThread.Forget(ChangeReadiness(ready), "Saying who is ready");

    async Task ChangeReadiness(bool ready)
    {
        if (ready && !await me.Squad.Need()) return;
        if (ready && IsUnarmed)
        {
            DialogScreen.Show(DialogScreen.DialogType.Warning, "Equip a weapon first", "There is one in your stash",
                static () => UIManager.Instance?.GetScreen(ScreenType.StashScreen)?.Show(), null, canLeave: true, okIcon: Icon.Gun);
            return;
        }
        if (me.Squad.Current == null) return;

        // The end of the search has taken his readiness from him. Whoever says it himself means it.
        if (!ready && !IsReady && stage == Stage.Called) CallOff();
        IsReady = ready;
        if (!ready) await SayUnready();
        else if (!await IsHeard(SayReady()))
        {
            // A line that has only stalled may still bring it to the squad.
            if (IsReady) SetReadyStatus(false);
            return;
        }

        // He may have thought better of it before the server answered.
        if (IsReady == ready) SetReady(me.Id, ready);
    }

    /// Whoever had a squad before his line was lost doesn't mean the one that he finds afterwards: somebody else may lead it.
    async Task SayReady()
    {
        await me.AwaitLine();
        if (!IsReady) throw new OperationCanceledException();
        await me.Squad.Say(OPCODE_SET_READY_STATUS, new SetReadyStatus(me.Id, ready: true));
    }

    /// Whoever has pressed "Play" is told if that takes long. False: he knows that it has failed, and may press again.
    async Task<bool> IsHeard(Task told)
    {
        Tweens.Call(SecondsOfSilence, () =>
        {
            if (!told.IsCompleted) UIManager.Toast("Waiting for the server…");
        });
        return await me.TryForHim("getting ready", () => told);
    }

    public async Task<bool> CancelRaid()
    {
        await me.Squad.Say(OPCODE_SENT_CANCEL_RAID);
        SetReadyStatus(false);
        me.Notices.OnRaidCancelled.Raise();
        me.Game.TempRegion = null;
        return true;
    }

    /// The player is at home again, without the readiness for the last raid and perhaps without its weapon.
    public async Task ComeHome()
    {
        Go(Stage.Home);
        if (IsReady) SetReadyStatus(false);
        me.Choice.ComeHome();
        await me.Squad.UpdateLoadout();
    }

    /// The relay has let the player go, or he doesn't get there.
    internal void EndMatch()
    {
        // Whoever has come home by himself may be reading already what his leader has chosen meanwhile.
        var wasUnderWay = stage != Stage.Home;
        Go(Stage.Home);
        if (IsReady) SetReadyStatus(false);
        if (wasUnderWay) me.Notices.OnMatchmakerRemoved.Raise();
        if (me.Game.IsAtHome) me.Choice.ComeHome();
    }

    /// Whoever is on his way to a raid stays at home, unless it has begun. Why: none where he knows it, or reads it elsewhere.
    internal void CallOff(string? why = null)
    {
        if (stage is Stage.Home or Stage.Away) return;
        me.Game.TempRegion = null;
        EndMatch();
        if (why != null) me.Notices.OnSearchCalledOff.Raise(why);
    }

    /// His leader has thought better of it. Whoever doesn't see that at once would wait for him.
    internal void AskAgain()
    {
        var wasReady = IsReady;
        CallOff();
        if (IsReady) SetReadyStatus(false);
        if (wasReady) me.Notices.OnAskedAgain.Raise();
    }

    /// The squad is another one, or none, also because the line is given up. Why: as for `CallOff`.
    internal void Forget(string? why = null)
    {
        IsReady = false;
        CallOff(why);
    }

    /// Whoever has led before has gone, and his search with him. The player was ready to follow, not to lead.
    internal void ForgetLeader()
    {
        CallOff();
        me.Choice.ForgetWish();
        if (IsReady) SetReadyStatus(false);
    }

    /// Nobody else is there any more. Whoever has waited for him at home decides anew whether he goes alone.
    internal void ForgetMate()
    {
        if (stage == Stage.Home && IsReady) SetReadyStatus(false);
    }

    /// A member's, or his own. The last one to be ready begins the raid, wherever the leader is at home.
    internal void SetReady(string userId, bool ready)
    {
        if (me.Squad.GetSquadMember(userId) is not { } member) return;
        member.IsReady = ready;
        me.Notices.OnSquadMemberReadyStatusChanged.Raise(userId, ready);
        if (ready) SetOutTogether();
    }

    /// As soon as the last one is ready, or known to be online again. A leader who has just thought better of it stays, though the record may still say ready.
    internal void SetOutTogether()
    {
        if (IsReady && me.Squad.IsLeader && me.Squad.Members.TrueForAll(CanSetOut)) MainThread.Forget(StartMatchmaking(), "Looking for a match");
    }

    /// Where he is himself the leader needn't ask the server, which may be away when he comes home.
    bool CanSetOut(SquadMember member) => member is { IsReady: true, IsSentAway: false } && (member.Id == me.Id || member.Status == PlayerStatusCode.Online);

    /// None: the squad is alone. Or nobody has said how long the search took.
    void Begin(Matched? matched, float? seconds = null)
    {
        Duration = TimeSpan.FromSeconds(seconds ?? Clock.SinceStart - since);
        me.Notices.OnMatchmakerFound.Raise(matched);
    }
}
