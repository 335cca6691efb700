using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// What the members tell each other.
public sealed partial class Squad
{
    /// The server takes only so many messages, and the player needs them himself.
    const float SecondsBetweenAnswers = 1;

    /// When each question was answered last, or will be.
    readonly Dictionary<PartyMessage, double> answered = [];

    /// Shows the others what the player wears.
    public async Task<bool> UpdateLoadout()
    {
        var worn = me.Game.Loadout;
        worn.userID = me.Id;
        GetSquadMember(me.Id)?.Loadout.Take(worn);
        await Say(OPCODE_LOADOUT_CHANGED, worn);
        RaiseEquipment(worn);
        return true;
    }

    public Task<bool> RequestLoadout() => Ask(OPCODE_REQUEST_LOADOUT);
    public Task<bool> RequestReadyStatus() => Ask(OPCODE_REQUEST_READY_STATUS);
    public Task<bool> RequestStatus() => Ask(OPCODE_REQUEST_STATUS);

    /// To the other members. Without a squad whoever wanted to say something stops there.
    internal Task Say(PartyMessage opCode, string text = "") =>
        Current is { } squad ? me.Socket.SendPartyData(squad.Id, opCode, text) : Task.FromCanceled(new(canceled: true));

    internal Task Say<T>(PartyMessage opCode, T body) where T : class => Say(opCode, PartyBody.Write(body));

    internal async Task Receive(PartyData message)
    {
        Log.Info($"Received party data: {message.OpCode:D}");
        if (message.PartyId != Current?.Id) return;
        switch (message.OpCode)
        {
            case OPCODE_SENT_MATCHMAKING_SEARCH:
                var search = Read<PartyMatchmakingInfo>();
                if (IsRaid(search.playID)) me.Matchmaking.Follow(search);
                break;
            case OPCODE_SENT_MATCHMAKING_CANCEL:
                me.Matchmaking.Follow(Read<PlayCancel>());
                break;
            case OPCODE_FORCE_MATCHMAKING_START:
                var start = Read<PartyMatchmakingForceStart>();
                // Squads begin in their leader's own room. In others there may be no rules.
                if (IsRaid(start.playID) && start.MatchID == LeaderId) me.Matchmaking.Follow(start);
                break;
            case OPCODE_SET_READY_STATUS:
                var ready = Read<SetReadyStatus>();
                if (GetSquadMember(ready.userID!) != null) me.Matchmaking.SetReady(ready.userID!, ready.ready);
                break;
            case OPCODE_SET_SELECTED_RAID:
                var selected = Read<SelectedRaid>();
                if (IsRaid(selected.raidID)) me.Choice.Follow(selected);
                break;
            case OPCODE_SENT_CANCEL_RAID:
                me.Matchmaking.FollowCancel();
                break;
            case OPCODE_REQUEST_READY_STATUS:
                await Answer(message.OpCode, () => Say(OPCODE_SET_READY_STATUS, new SetReadyStatus(me.Id, me.Matchmaking.IsReady)));
                break;
            case OPCODE_REQUEST_STATUS:
                await Answer(message.OpCode, () => Say(OPCODE_SET_STATUS, new SetStatus(me.Id, $"{(int)me.Status}")));
                break;
            case OPCODE_SET_STATUS:
                var status = Read<SetStatus>();
                SetStatus(status.userID!, GetStatusCode(status.status));
                break;
            case OPCODE_FORCE_LEAVE:
                if (Current != null && Read<KickInfo>().userID == me.Id) BeKicked();
                break;
            case OPCODE_LOADOUT_CHANGED:
                var worn = Read<SquadMemberLoadout>();
                GetSquadMember(worn.userID!)?.Loadout.Take(worn);
                RaiseEquipment(worn);
                break;
            case OPCODE_REQUEST_LOADOUT:
                await Answer(message.OpCode, UpdateLoadout);
                break;
            case OPCODE_REQUEST_SELECTED_RAID:
                await Answer(message.OpCode, () => IsLeader && me.Game.Raids.currentPlayData is { } raid ? me.Choice.SendSelectedRaid(raid.id) : Task.CompletedTask);
                break;
        }

        T Read<T>() => PartyBody.Read<T>(message.Data);
    }

    /// Whoever asks again at once hears the newest a little later, however often he asks.
    Task Answer(PartyMessage question, Func<Task> answer)
    {
        var wait = answered.GetValueOrDefault(question, double.NegativeInfinity) + SecondsBetweenAnswers - Clock.SinceStart;
        if (wait > SecondsBetweenAnswers) return Task.CompletedTask;
        answered[question] = Clock.SinceStart + Math.Max(wait, 0);
        if (wait <= 0) return answer();
        Tweens.Call((float)wait, () => MainThread.Forget(AnswerLate(), $"Answering {question}"));
        return Task.CompletedTask;

        async Task AnswerLate()
        {
            try
            {
                await answer();
            }
            catch (BackendError) { }    // the squad has parted meanwhile
        }
    }

    /// The leader may say anything. Without a raid, or with a lesson's, the player could choose none either.
    bool IsRaid(string? id) => me.Game.Raids.sharedPlayDatas.Any(raid => raid.id == id);

    async Task<bool> Ask(PartyMessage opCode)
    {
        await Say(opCode);
        return true;
    }

    void BeKicked()
    {
        LogTolvanhex.Social.Log("Received party data: Force leave");
        MainThread.Forget(LeaveSquad(false), "Leaving the squad");
        me.Tell("You have been kicked from the squad!", "Kicked!", DialogScreen.DialogType.Info);
    }

    void RaiseEquipment(SquadMemberLoadout worn) => me.Notices.OnSquadMemberUpdatedEquipment.Raise(worn.userID ?? "", worn);
}
