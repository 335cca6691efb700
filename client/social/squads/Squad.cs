using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// Who plays with whom. Everybody who is connected has a squad, and mostly he is alone in it.
public sealed partial class Squad(SocialPlayer me)
{
    public Party? Current { get; private set; }
    public string? LeaderId { get; private set; }

    /// From his last squad, and he has read it.
    public bool IsSentAway { get; private set; }

    /// In the order in which they were recorded.
    public List<SquadMember> Members { get; } = [];

    public bool IsLeader => Current == null || LeaderId == me.Id;
    public string LeaderName => GetSquadMember(LeaderId ?? "")?.DisplayName ?? "Your leader";

    public SquadMember? GetSquadMember(string userID) => Members.Find(member => member.Id == userID);

    /// The other one leaves by himself when he hears it.
    public async Task<bool> KickSquadMember(string userId)
    {
        if (Current == null) return false;
        var member = GetSquadMember(userId);
        member?.IsSentAway = true;
        if (await me.TryForHim("kicking party member", () => Say(OPCODE_FORCE_LEAVE, new KickInfo(userId)))) return true;
        member?.IsSentAway = false;
        return false;
    }

    internal void Listen()
    {
        me.Socket.Party += party => me.InTurn(() => Receive(party), "A squad");
        me.Socket.PartyPresence += change => me.InTurn(() => Receive(change), "Squad members who come and go");
        me.Socket.PartyLeader += leader => me.InTurn(() => Receive(leader), "A new leader");
        me.Socket.PartyData += message => me.InTurn(() => Receive(message), $"Message {message.OpCode} of the squad");
    }

    /// The squad that the player has joined. It comes again when a lost line was taken up again.
    internal async Task Receive(Party party)
    {
        // He has gone there without leaving the last one first.
        if (isLeaving && party.Id != Current?.Id) Forget();

        // The search went with the line, and perhaps somebody else leads now: whoever went on would begin a raid without the others.
        var wasReady = me.Matchmaking.IsReady;
        if (Members.Count > 1 && !me.Matchmaking.IsInMatchOrFakeMatch && !IsAsBefore(party)) me.Matchmaking.Forget("Your line was lost");
        var missing = Members.FindAll(member => party.Presences.All(presence => presence.UserId != member.Id));

        // His own record stays: he may be getting ready right now.
        Members.RemoveAll(member => member.Id != me.Id);
        if (!me.Matchmaking.IsReady) GetSquadMember(me.Id)?.IsReady = false;
        var led = LeaderId;
        await Take(party);
        if (led != null && led != LeaderId) await Receive(new PartyLeader(party.Id, party.Leader));
        if (led == me.Id && !IsLeader) UIManager.Notify(null, $"{LeaderName} leads the squad now", "Your connection was lost.", null);
        me.Notices.OnSquadJoined.Raise(party);
        if (wasReady && !me.Matchmaking.IsReady) me.Notices.OnAskedAgain.Raise();

        // A server that began anew has lost their lines as well. Mostly they are only slower.
        foreach (var member in missing)
        {
            (member.Status, member.IsReady) = (PlayerStatusCode.Offline, false);
            me.Notices.OnSquadMemberLeft.Raise(member);
        }

        // Nobody shares his loadout with newcomers unasked, and without his own a player can't be ready.
        await UpdateLoadout();
        await RequestLoadout();
        await RequestReadyStatus();
        if (me.Matchmaking.IsReady) await TellReadiness();
        if (IsLeader) await me.Choice.Tell();
        else await Say(OPCODE_REQUEST_SELECTED_RAID);
        LogTolvanhex.Social.Log($"Received party: {party.Presences.Count} members");
    }

    /// He follows the same leader, and nothing was under way: she still sets out with him if he is ready.
    bool IsAsBefore(Party party) => !IsLeader && party.Id == Current?.Id && party.Leader.UserId == LeaderId && !me.Matchmaking.CanStay
        && party.Presences.Any(presence => presence.UserId == LeaderId);

    internal async Task Receive(PresenceChange change)
    {
        if (!me.Socket.IsConnected)
        {
            LogTolvanhex.Social.LogError("Socket is not connected");
            return;
        }
        if (change.PartyId != Current?.Id) return;

        foreach (var presence in change.Joins ?? [])
        {
            if (await me.GetUsers(presence.UserId) is not [var user, ..] || await Record(user, presence) is not { } member) continue;
            LogTolvanhex.Social.Log($"Squad member joined: {member.Id} with status {member.Status}");
            await RequestLoadout();
            await Say(OPCODE_REQUEST_STATUS);
            Remember();
            if (IsLeader) await me.Matchmaking.WaitFor(member);
            me.Notices.OnSquadMemberJoined.Raise(member);
        }

        foreach (var presence in change.Leaves ?? [])
        {
            var member = GetSquadMember(presence.UserId);
            if (member != null) Members.Remove(member);

            // Who was sent away could go back there before the player, who would then be led by him.
            if (Members.Count == 1 && (presence.Status != null || member?.IsSentAway == true)) me.Game.LastSquad = "";

            if (member != null && presence.Status == null) member.Status = PlayerStatusCode.Offline;
            me.Notices.OnSquadMemberLeft.Raise(member);

            // He may be back at once and lead again, but his search went with his line.
            if (member != null) await me.Matchmaking.Miss(member, isLineLost: presence.Status == null);
            LogTolvanhex.Social.Log($"Squad member left: {presence.UserId}");
            if (Members.Count == 1) me.Matchmaking.ForgetMate();
            if (presence.UserId != me.Id) continue;

            // He was sent away while his game didn't listen.
            Forget();
            MainThread.Forget(CreateSquad(), "Founding a squad");
        }
    }

    internal Task Receive(PartyLeader leader)
    {
        if (leader.PartyId != Current?.Id) return Task.CompletedTask;
        LeaderId = leader.Presence.UserId;

        me.Matchmaking.ForgetLeader();
        me.Notices.OnNewLeader.Raise(leader.Presence);
        Log.Info($"Received party leader: {LeaderId}");
        return Task.CompletedTask;
    }

    /// Of a member. Others are none of the squad's business.
    internal void SetStatus(string userId, PlayerStatusCode status)
    {
        if (GetSquadMember(userId) is not { } member) return;
        var isBack = member.Status != status && status == PlayerStatusCode.Online;
        member.Status = status;
        me.Notices.OnSquadMemberStatusChanged.Raise(userId, status);
        if (isBack) me.Matchmaking.SetOutTogether();
    }

    /// A member's, who may have changed it.
    internal async Task ReadName(string userId)
    {
        if (GetSquadMember(userId) is not { } member || await me.GetUsers(userId) is not [var user, ..]) return;
        if (user.DisplayName == member.DisplayName) return;
        (member.ApiUser, member.DisplayName) = (user, user.DisplayName);
        me.Notices.OnSquadChanged.Raise();
    }

    async Task Take(Party party)
    {
        (Current, LeaderId, IsSentAway) = (party, party.Leader.UserId, false);
        foreach (var user in await me.GetUsers([.. party.Presences.Distinct().Select(static presence => presence.UserId)]))
            await Record(user, party.Presences.First(presence => presence.UserId == user.Id));
        Remember();
    }

    /// None: he is known already.
    async Task<SquadMember?> Record(User user, Presence presence)
    {
        if (GetSquadMember(user.Id) != null) return null;
        var member = new SquadMember
        {
            Id = user.Id, ApiUser = user, DisplayName = user.DisplayName, Loadout = new() { userID = user.Id }, Status = GetStatusCode(presence.Status),
        };
        if (user.Id == me.Id)
        {
            member.DisplayName = me.Account.DisplayName;
            member.Loadout.Take(me.Game.Loadout);
        }
        Members.Add(member);
        var present = await me.Socket.Follow(user.Id);
        member.Status = present is [var first, ..] ? GetStatusCode(first.Status) : PlayerStatusCode.Online;
        if (user.Id != me.Id) me.Friends.Meet(user);
        return member;
    }

    /// A crash shall not part friends. Who is alone has nobody to come back to.
    void Remember()
    {
        if (Members.Count > 1) me.Game.LastSquad = Current!.Id;
    }

    void Forget()
    {
        (Current, LeaderId, me.Game.LastSquad) = (null, null, "");
        Members.Clear();
        me.Matchmaking.Forget();
        me.Choice.ForgetSquad();
        me.Notices.OnSquadLeft.Raise();
        me.Game.TempRegion = null;
    }
}
