using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// What the members tell each other.
public sealed partial class Squad
{
    /// <summary>The shortest time between two answers to the same question. The server limits each player's messages, and he needs them for himself.</summary>
    const float SecondsBetweenAnswers = 1;

    /// <summary>When the last answer to each question was sent, or will be sent if it still has to wait (see <c>Answer</c>).</summary>
    readonly Dictionary<PartyMessage, double> answered = [];

    public void ShowLoadout() => MainThread.Forget(UpdateLoadout(), "Showing the squad what the player wears");

    /// <summary>Shows the others what the player wears.</summary>
    public async Task<bool> UpdateLoadout()
    {
        var worn = me.Game.Loadout;
        worn.userID = me.Id;
        GetSquadMember(me.Id)?.Loadout.Take(worn);
        if (me.Socket.CanSpeak) await Say(OPCODE_LOADOUT_CHANGED, worn);    // otherwise, it is shown after reconnecting
        RaiseEquipment(worn);
        return true;
    }

    public Task<bool> RequestLoadout() => Ask(OPCODE_REQUEST_LOADOUT);
    public Task<bool> RequestReadyStatus() => Ask(OPCODE_REQUEST_READY_STATUS);
    public Task<bool> RequestStatus() => Ask(OPCODE_REQUEST_STATUS);

    /// <summary>Sends a message to the other members. Throws <c>OperationCanceledException</c> without a squad, also if the player leaves it before the message arrives.</summary>
    internal async Task Say(PartyMessage opCode, string text = "")
    {
        if (Current is not { } squad) throw new OperationCanceledException();
        try
        {
            await me.Socket.SendPartyData(squad.Id, opCode, text);
        }
        catch (BackendException) when (isLeaving || squad.Id != Current?.Id)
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
        if (IsLeader && message.OpCode is OPCODE_SENT_MATCHMAKING_SEARCH or OPCODE_SENT_MATCHMAKING_CANCEL or OPCODE_FORCE_MATCHMAKING_START) return;
#pragma warning disable CS8524 // Unknown numbers are dropped above. Without a default case, the compiler reports a message that isn't handled.
        await (message.OpCode switch
#pragma warning restore CS8524
        {
            OPCODE_SENT_MATCHMAKING_SEARCH => Hear<PartyMatchmakingInfo>(search =>
            {
                if (IsRaid(search.playID)) me.Matchmaking.Follow(search);
            }),
            OPCODE_SENT_MATCHMAKING_CANCEL => Hear<PlayCancel>(me.Matchmaking.Follow),
            OPCODE_FORCE_MATCHMAKING_START => Hear<PartyMatchmakingForceStart>(start =>
            {
                // Squads play in the room that is named after their leader. In other rooms, another player may decide what is played.
                if (IsRaid(start.playID) && start.MatchID == LeaderId) me.Matchmaking.Follow(start);
            }),
            OPCODE_SET_READY_STATUS => me.Matchmaking.Follow(PartyBody.Read<SetReadyStatus>(message.Data)),
            OPCODE_SET_SELECTED_RAID => Hear<SelectedRaid>(selected =>
            {
                if (IsRaid(selected.raidID)) me.Choice.Follow(selected);
            }),
            OPCODE_SENT_CANCEL_RAID => Do(me.Matchmaking.FollowCancel),
            OPCODE_REQUEST_READY_STATUS => TellReadiness(),
            OPCODE_REQUEST_STATUS => Answer(message.OpCode, () => Say(OPCODE_SET_STATUS, new SetStatus(me.Id, $"{(int)me.Status}"))),
            OPCODE_SET_STATUS => Hear<SetStatus>(status => SetStatus(status.userID!, GetStatusCode(status.status))),
            OPCODE_FORCE_LEAVE => Hear<KickInfo>(kick =>
            {
                if (Current != null && kick.userID == me.Id) BeKicked();
            }),
            OPCODE_LOADOUT_CHANGED => Hear<SquadMemberLoadout>(worn =>
            {
                GetSquadMember(worn.userID!)?.Loadout.Take(worn);
                RaiseEquipment(worn);
            }),
            OPCODE_REQUEST_LOADOUT => Answer(message.OpCode, UpdateLoadout),
            OPCODE_REQUEST_SELECTED_RAID => Answer(message.OpCode, me.Choice.Tell),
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
        var wait = answered.GetValueOrDefault(question, double.NegativeInfinity) + SecondsBetweenAnswers - Clock.SinceStart;
        if (wait > SecondsBetweenAnswers || !me.Socket.CanSpeak) return Task.CompletedTask;
        answered[question] = Clock.SinceStart + Math.Max(wait, 0);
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
    bool IsRaid(string? id) => me.Game.Raids.sharedPlayDatas.Any(raid => raid.id == id);

    internal Task TellReadiness() =>
        Answer(OPCODE_REQUEST_READY_STATUS, () => Say(OPCODE_SET_READY_STATUS, new SetReadyStatus(me.Id, me.Matchmaking.IsReady)));

    async Task<bool> Ask(PartyMessage opCode)
    {
        await Say(opCode);
        return true;
    }

    void BeKicked()
    {
        LogTolvanhex.Social.Log("Received party data: Force leave");
        IsSentAway = true;
        MainThread.Forget(LeaveSquad(), "Leaving the squad");
        me.Tell("You have been kicked from the squad!", "Kicked!", DialogScreen.DialogType.Info);
    }

    void RaiseEquipment(SquadMemberLoadout worn) => me.Notices.OnSquadMemberUpdatedEquipment.Raise(worn.userID ?? "", worn);
}
