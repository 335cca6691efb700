using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// What the members tell each other.
public sealed partial class Squad
{
    /// <summary>The shortest time between two answers to the same question. The server limits each player's messages, and he needs them for himself.</summary>
    private const float SecondsBetweenAnswers = 1;

    /// <summary>When the last answer to each question was sent, or will be sent if it still has to wait (see <c>Answer</c>).</summary>
    private readonly Dictionary<PartyMessage, double> _answered = [];

    public void ShowLoadout() => MainThread.Forget(UpdateLoadout(), "Showing the squad what the player wears");

    /// <summary>Shows the others what the player wears. Without a connection, that is done after reconnecting.</summary>
    public async Task<bool> UpdateLoadout()
    {
        var worn = me.Game.Loadout;
        worn.UserId = me.Id;
        GetSquadMember(me.Id)?.Loadout.Take(worn);
        try
        {
            if (me.Socket.CanSpeak) await Say(OpcodeLoadoutChanged, worn);
        }
        catch (BackendUnreachableException) { }    // the connection has broken just now
        RaiseEquipment(worn);
        return true;
    }

    public Task<bool> RequestLoadout() => Ask(OpcodeRequestLoadout);
    public Task<bool> RequestReadyStatus() => Ask(OpcodeRequestReadyStatus);
    public Task<bool> RequestStatus() => Ask(OpcodeRequestStatus);

    /// <summary>Sends a message to the other members. Throws <c>OperationCanceledException</c> without a squad, also if the player leaves it before the message arrives.</summary>
    internal async Task Say(PartyMessage opCode, string text = "")
    {
        if (Current is not { } squad) throw new OperationCanceledException();
        try
        {
            await me.Socket.SendPartyData(squad.Id, opCode, text);
        }
        catch (BackendException) when (_isLeaving || squad.Id != Current?.Id)
        {
            throw new OperationCanceledException();
        }
    }

    internal Task Say<T>(PartyMessage opCode, T body) where T : class => Say(opCode, PartyBody.Write(body));

    internal async Task Receive(PartyData message)
    {
        Log.Info($"Received party data: {message.OpCode:D}");
        if (message.PartyId != Current?.Id) return;
        if (!Enum.IsDefined(message.OpCode)) return;

        // A former leader may still call his search off, but the player leads now and follows nobody.
        if (IsLeader && message.OpCode is OpcodeSentMatchmakingSearch or OpcodeSentMatchmakingCancel or OpcodeForceMatchmakingStart) return;
#pragma warning disable CS8524 // Unknown numbers are dropped above. Without a default case, the compiler reports a message that isn't handled.
        await (message.OpCode switch
#pragma warning restore CS8524
        {
            OpcodeSentMatchmakingSearch => Hear<PartyMatchmakingInfo>(search =>
            {
                if (IsRaid(search.PlayId)) me.Matchmaking.Follow(search);
            }),
            OpcodeSentMatchmakingCancel => Hear<PlayCancel>(me.Matchmaking.Follow),
            OpcodeForceMatchmakingStart => Hear<PartyMatchmakingForceStart>(start =>
            {
                // Squads play in the room that is named after their leader. In other rooms, another player may decide what is played.
                if (IsRaid(start.PlayId) && start.MatchId == LeaderId) me.Matchmaking.Follow(start);
            }),
            OpcodeSetReadyStatus => me.Matchmaking.Follow(PartyBody.Read<SetReadyStatus>(message.Data)),
            OpcodeSetSelectedRaid => Hear<SelectedRaid>(selected =>
            {
                if (IsRaid(selected.RaidId)) me.Choice.Follow(selected);
            }),
            OpcodeSentCancelRaid => Do(me.Matchmaking.FollowCancel),
            OpcodeRequestReadyStatus => TellReadiness(),
            OpcodeRequestStatus => Answer(message.OpCode, () => Say(OpcodeSetStatus, new SetStatus(me.Id, $"{(int)me.Status}"))),
            OpcodeSetStatus => Hear<SetStatus>(status => SetStatus(status.UserId!, GetStatusCode(status.Status))),
            OpcodeForceLeave => Hear<KickInfo>(kick =>
            {
                if (Current != null && kick.UserId == me.Id) BeKicked();
            }),
            OpcodeLoadoutChanged => Hear<SquadMemberLoadout>(worn =>
            {
                GetSquadMember(worn.UserId!)?.Loadout.Take(worn);
                RaiseEquipment(worn);
            }),
            OpcodeRequestLoadout => Answer(message.OpCode, UpdateLoadout),
            OpcodeRequestSelectedRaid => Answer(message.OpCode, me.Choice.Tell),
        });

        Task Hear<T>(Action<T> take) => Do(() => take(PartyBody.Read<T>(message.Data)));

        static Task Do(Action take)
        {
            take();
            return Task.CompletedTask;
        }
    }

    /// <summary>Answers the members' question. If the last answer was sent less than a second ago, the next one is sent after that second, and only once,
    /// however often they ask. Without a connection, nothing is sent: the members ask again when it is back.</summary>
    internal Task Answer(PartyMessage question, Func<Task> answer)
    {
        var wait = _answered.GetValueOrDefault(question, double.NegativeInfinity) + SecondsBetweenAnswers - Clock.SinceStart;
        if (wait > SecondsBetweenAnswers || !me.Socket.CanSpeak) return Task.CompletedTask;
        _answered[question] = Clock.SinceStart + Math.Max(wait, 0);
        if (wait <= 0) return TryAnswer();
        Tweens.Call((float)wait, () => MainThread.Forget(TryAnswer(), $"Answering {question}"));
        return Task.CompletedTask;

        async Task TryAnswer()
        {
            try
            {
                await answer();
            }
            catch (Exception error) when (error is BackendException or BackendUnreachableException)
            {
                // The answer isn't needed any more: the squad has split up, or the connection is lost.
            }
        }
    }

    /// <summary>Whether a leader may name this raid, since a message can hold anything. An unknown raid, or a lesson's, would take the choice of raids from the player.</summary>
    private bool IsRaid(string? id) => me.Game.Raids.SharedPlayData.Any(raid => raid.RaidId == id);

    internal Task TellReadiness() =>
        Answer(OpcodeRequestReadyStatus, () => Say(OpcodeSetReadyStatus, new SetReadyStatus(me.Id, me.Matchmaking.IsReady)));

    /// <summary>Tells the others that the player doesn't come along into their raid, because his game plays by other rules than the server.</summary>
    internal Task TellOtherRules() => Answer(
        OpcodeSetReadyStatus, () => Say(OpcodeSetReadyStatus, new SetReadyStatus(me.Id, Ready: false, StaysHome: true, HasOtherRules: true)));

    private async Task<bool> Ask(PartyMessage opCode)
    {
        await Say(opCode);
        return true;
    }

    private void BeKicked()
    {
        LogTolvanhex.Social.Log("Received party data: Force leave");
        IsSentAway = true;
        MainThread.Forget(LeaveSquad(), "Leaving the squad");
        me.Tell("You have been kicked from the squad!", "Kicked!", DialogScreen.DialogType.Info);
    }

    private void RaiseEquipment(SquadMemberLoadout worn) => me.Notices.OnSquadMemberUpdatedEquipment.Raise(worn.UserId ?? "", worn);
}
