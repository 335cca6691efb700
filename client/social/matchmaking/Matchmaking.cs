using Draskel.Engine.Themes;
using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// <summary>Brings the squad from the choice of a raid to its start: knows which members are ready, and searches for opponents.
/// <para>The game of the squad's leader decides. The other members' games follow its messages.</para></summary>
public sealed partial class Matchmaking(SocialPlayer me)
{
    /// <summary>How long the server may take to answer "Play" or "Ready" before the player is shown that the game waits for it.</summary>
    private const float SecondsOfSilence = 1;

    /// <summary>When the player last left the stage <c>Home</c>. The search for opponents is measured from then.</summary>
    private double _since;

    public bool IsReady { get; private set; }
    public Match? CurrentMatch { get; private set; }

    /// <summary>The player wears no weapon, though he owns one: he can't be ready.</summary>
    public bool IsUnarmed => me.Game is { Loadout.WeaponId: null or "", HasSpareWeapon: true };

    /// <summary>How long the last search took.</summary>
    public TimeSpan Duration { get; private set; }

    public void SetReadyStatus(bool ready) => MainThread.Forget(ChangeReadiness(ready), "Saying who is ready");

    private async Task ChangeReadiness(bool ready)
    {
        if (ready && !await me.Squad.Need()) return;
        if (ready && IsUnarmed)
        {
            DialogScreen.Show(DialogScreen.DialogType.Warning, "Equip a weapon first", "There is one in your stash",
                static () => UIManager.Instance?.GetScreen(ScreenType.StashScreen)?.Show(), null, canLeave: true, okIcon: Icon.Gun);
            return;
        }
        if (me.Squad.Current == null) return;

        // The leader's search found no opponents, and the squad is about to begin alone (`Called`). That made the player unready, but he still comes along,
        // unless he says now that he isn't ready.
        if (!ready && !IsReady && _stage == Stage.Called) CallOff();
        IsReady = ready;
        if (!ready) await SayUnready();
        else if (!await IsHeard(SayReady()))
        {
            // The message that the player is ready may still arrive, if the connection has only stalled. So it is taken back.
            if (IsReady) SetReadyStatus(false);
            return;
        }

        // The player may have changed his mind before the server answered.
        if (IsReady == ready) SetReady(me.Id, ready);
    }

    /// <summary>Says that the player is ready. If the connection is lost, this waits until it is back. The message is dropped if he isn't ready any more by
    /// then, for example because another player leads his squad now.</summary>
    private async Task SayReady()
    {
        await me.AwaitConnection();
        if (!IsReady) throw new OperationCanceledException();
        await me.Squad.Say(OpcodeSetReadyStatus, new SetReadyStatus(me.Id, Ready: true));
    }

    /// <summary>Waits until the server has taken the message that the player is ready, and shows him if that takes long. False: it has failed. The player was
    /// shown why, and can press the button again.</summary>
    private async Task<bool> IsHeard(Task told)
    {
        Tweens.Call(SecondsOfSilence, () =>
        {
            if (!told.IsCompleted) UIManager.Toast("Waiting for the server…");
        });
        return await me.TryForPlayer("getting ready", () => told);
    }

    public async Task<bool> CancelRaid()
    {
        await me.Squad.Say(OpcodeSentCancelRaid);
        SetReadyStatus(false);
        me.Notices.OnRaidCancelled.Raise();
        me.Game.TempRegion = null;
        return true;
    }

    /// <summary>Called when the player is at home again. He isn't ready for the next raid yet, and may have lost the weapon that his squad sees.</summary>
    public async Task ComeHome()
    {
        Go(Stage.Home);
        if (IsReady) SetReadyStatus(false);
        me.Choice.ComeHome();
        await me.Squad.UpdateLoadout();
    }

    /// <summary>Called when the player's connection to a raid has ended, and when his way into a raid has failed or is called off.</summary>
    internal void EndMatch()
    {
        // The notice is only raised if the player was in a raid or on his way there. It hides the banner, which may already show him his leader's next choice.
        var wasUnderWay = _stage != Stage.Home;
        Go(Stage.Home);
        if (IsReady) SetReadyStatus(false);
        if (wasUnderWay) me.Notices.OnMatchmakerRemoved.Raise();
        if (me.Game.IsAtHome) me.Choice.ComeHome();
    }

    /// <summary>Ends the player's way into a raid, as long as he can still stay at home. <c>why</c>: the reason to show him. Null: he knows it, or reads it
    /// elsewhere.</summary>
    internal void CallOff(string? why = null)
    {
        if (_stage is Stage.Home or Stage.Away) return;
        me.Game.TempRegion = null;
        EndMatch();
        if (why != null) me.Notices.OnSearchCalledOff.Raise(why);
    }

    /// <summary>Called when the leader has cancelled, or has chosen another raid. The player becomes unready, and is asked again. Otherwise, he would go on
    /// waiting for the leader.</summary>
    internal void AskAgain()
    {
        var wasReady = IsReady;
        CallOff();
        if (IsReady) SetReadyStatus(false);
        if (wasReady) me.Notices.OnAskedAgain.Raise();
    }

    /// <summary>Makes the player unready, and calls off his way into a raid. Called when he has another squad or none, when he has lost his connection, and
    /// when the game ends or restarts. <c>why</c>: the reason to show him. Null: he knows it, or reads it elsewhere.</summary>
    internal void Forget(string? why = null)
    {
        IsReady = false;
        CallOff(why);
    }

    /// <summary>Called when the squad has another leader: the former leader's search has ended. The player was ready to follow that leader, not to lead or to
    /// follow another one, so he becomes unready.</summary>
    internal void ForgetLeader()
    {
        CallOff();
        me.Choice.ForgetWish();
        if (IsReady) SetReadyStatus(false);
    }

    /// <summary>Called when the player's last squad mate has left. If the player is ready at home, he has waited for this mate. So he becomes unready, and
    /// decides again whether he goes alone.</summary>
    internal void ForgetMate()
    {
        if (_stage == Stage.Home && IsReady) SetReadyStatus(false);
    }

    /// <summary>Sets whether a member, or the player himself, is ready. On the leader's machine, the raid begins once the last member is.</summary>
    internal void SetReady(string userId, bool ready)
    {
        if (me.Squad.GetSquadMember(userId) is not { } member) return;
        member.IsReady = ready;
        me.Notices.OnSquadMemberReadyStatusChanged.Raise(userId, ready);
        if (ready) SetOutTogether();
    }

    /// <summary>Begins the leader's raid if all members are ready and online. <c>IsReady</c> is checked, too: it changes at once, but the leader's entry among
    /// the squad's members changes only later.</summary>
    internal void SetOutTogether()
    {
        if (!IsReady || !me.Squad.IsLeader || !me.Squad.Members.TrueForAll(CanSetOut)) return;
        MainThread.Forget(StartMatchmaking(), "Looking for a match");
    }

    /// <summary>The player's own status isn't asked: it changes only once the server has answered, and that may take seconds after he has come home.</summary>
    private bool CanSetOut(SquadMember member) =>
        member is { IsReady: true, IsSentAway: false } && (member.Id == me.Id || member.Status == PlayerStatusCode.Online);

    /// <summary>Announces that the raid begins. <c>matched</c>: null if the squad is alone. <c>seconds</c>: how long the search took. Null: it is measured from
    /// <c>_since</c>.</summary>
    private void Begin(Matched? matched, float? seconds = null)
    {
        Duration = TimeSpan.FromSeconds(seconds ?? Clock.SinceStart - _since);
        me.Notices.OnMatchmakerFound.Raise(matched);
    }
}
