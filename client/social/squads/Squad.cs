using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// <summary>The player's squad. A connected player usually has one, even if he is alone in it.</summary>
public sealed partial class Squad(SocialPlayer me)
{
    public Party? Current { get; private set; }
    public string? LeaderId { get; private set; }

    /// <summary>Whether the leader has sent the player away. He was shown a message about it. False again as soon as he has a new squad.</summary>
    public bool IsSentAway { get; private set; }

    /// <summary>The squad's members, in the order in which this game has recorded them.</summary>
    public List<SquadMember> Members { get; } = [];

    public bool IsLeader => Current == null || LeaderId == me.Id;
    public string LeaderName => GetSquadMember(LeaderId ?? "")?.DisplayName ?? "Your leader";

    public SquadMember? GetSquadMember(string userId) => Members.Find(member => member.Id == userId);

    /// <summary>Sends a member away: his own game leaves the squad when it gets the message.</summary>
    public async Task<bool> KickSquadMember(string userId)
    {
        if (Current == null) return false;
        var member = GetSquadMember(userId);
        member?.IsSentAway = true;
        if (await me.TryForPlayer("kicking party member", () => Say(OpcodeForceLeave, new KickInfo(userId)))) return true;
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

    /// <summary>Handles the squad that the player has joined. The server sends it again after a lost connection.</summary>
    internal async Task Receive(Party party)
    {
        // The player has joined another squad without leaving his last one first, so the last one is forgotten now.
        if (_isLeaving && party.Id != Current?.Id) Forget();

        // The search ended with the connection, and another player may lead now: if this player went on, he would begin a raid without the others.
        var wasReady = me.Matchmaking.IsReady;
        if (Members.Count > 1 && !me.Matchmaking.IsInMatchOrFakeMatch && !IsAsBefore(party)) me.Matchmaking.Forget("Your line was lost");
        var missing = Members.FindAll(member => party.Presences.All(presence => presence.UserId != member.Id));

        // The player's own record stays: he may be getting ready right now.
        Members.RemoveAll(member => member.Id != me.Id);
        if (!me.Matchmaking.IsReady) GetSquadMember(me.Id)?.IsReady = false;
        var led = LeaderId;
        await Take(party);
        if (led != null && led != LeaderId) await Receive(new PartyLeader(party.Id, party.Leader));
        if (led == me.Id && !IsLeader) UIManager.Notify(null, $"{LeaderName} leads the squad now", "Your connection was lost.", null);
        me.Notices.OnSquadJoined.Raise(party);
        if (wasReady && !me.Matchmaking.IsReady) me.Notices.OnAskedAgain.Raise();

        // These members haven't come back since the connection was lost. If the server has restarted, they have lost their connections, too, and mostly they
        // are only slower to come back.
        foreach (var member in missing)
        {
            member.Status = PlayerStatusCode.Offline;
            member.IsReady = false;
            me.Notices.OnSquadMemberLeft.Raise(member);
        }

        // Members send their loadouts to a newcomer only if he asks. He sends them his own, too.
        await UpdateLoadout();
        await RequestLoadout();
        await RequestReadyStatus();
        if (me.Matchmaking.IsReady) await TellReadiness();
        if (IsLeader) await me.Choice.Tell();
        else await Say(OpcodeRequestSelectedRaid);
        LogTolvanhex.Social.Log($"Received party: {party.Presences.Count} members");
    }

    /// <summary>The player follows the same leader as before, and no raid was under way: if he is ready, she still takes him along.</summary>
    private bool IsAsBefore(Party party)
    {
        if (IsLeader || party.Id != Current?.Id || party.Leader.UserId != LeaderId) return false;
        return !me.Matchmaking.CanStay && party.Presences.Any(presence => presence.UserId == LeaderId);
    }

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
            await Say(OpcodeRequestStatus);
            Remember();
            if (IsLeader) await me.Matchmaking.WaitFor(member);
            me.Notices.OnSquadMemberJoined.Raise(member);
            me.Invitations.Forget(member.Id);
        }

        foreach (var presence in change.Leaves ?? [])
        {
            var member = GetSquadMember(presence.UserId);
            if (member != null) Members.Remove(member);

            // After a crash, the player goes back to the squad that was saved last. If his last mate has left or was sent away, that squad is forgotten: the
            // former mate could get back to it before the player, and would then lead it. A mate who has only lost his connection may come back, so then the
            // squad stays saved.
            if (Members.Count == 1 && (presence.Status != null || member?.IsSentAway == true)) me.Game.LastSquad = "";

            if (member != null && presence.Status == null) member.Status = PlayerStatusCode.Offline;
            me.Notices.OnSquadMemberLeft.Raise(member);

            // The member may be back at once and lead again, but his search has ended with his connection.
            if (member != null) await me.Matchmaking.Miss(member, isLineLost: presence.Status == null);
            LogTolvanhex.Social.Log($"Squad member left: {presence.UserId}");
            if (Members.Count == 1) me.Matchmaking.ForgetMate();
            if (presence.UserId != me.Id) continue;

            // The player himself was sent away, and his game didn't get the message.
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

    /// <summary>Sets a member's status. Other users are ignored.</summary>
    internal void SetStatus(string userId, PlayerStatusCode status)
    {
        if (GetSquadMember(userId) is not { } member) return;
        var isBack = member.Status != status && status == PlayerStatusCode.Online;
        member.Status = status;
        me.Notices.OnSquadMemberStatusChanged.Raise(userId, status);
        if (isBack) me.Matchmaking.SetOutTogether();
    }

    /// <summary>Reads a member's name again, since he may have changed it.</summary>
    internal async Task ReadName(string userId)
    {
        if (GetSquadMember(userId) is not { } member || await me.GetUsers(userId) is not [var user, ..]) return;
        if (user.DisplayName == member.DisplayName) return;
        member.ApiUser = user;
        member.DisplayName = user.DisplayName;
        me.Notices.OnSquadChanged.Raise();
    }

    private async Task Take(Party party)
    {
        Current = party;
        LeaderId = party.Leader.UserId;
        IsSentAway = false;
        foreach (var user in await me.GetUsers([.. party.Presences.Distinct().Select(static presence => presence.UserId)]))
            await Record(user, party.Presences.First(presence => presence.UserId == user.Id));
        Remember();
    }

    /// <summary>Null: the user is recorded already.</summary>
    private async Task<SquadMember?> Record(User user, Presence presence)
    {
        if (GetSquadMember(user.Id) != null) return null;
        var member = new SquadMember
        {
            Id = user.Id, ApiUser = user, DisplayName = user.DisplayName,
            Loadout = new() { UserId = user.Id }, Status = GetStatusCode(presence.Status),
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

    /// <summary>Saves the squad, so that the player gets back to it after a crash. If he is alone, there is nobody to get back to.</summary>
    private void Remember()
    {
        if (Members.Count > 1) me.Game.LastSquad = Current!.Id;
    }

    private void Forget()
    {
        Current = null;
        LeaderId = null;
        me.Game.LastSquad = "";
        Members.Clear();
        me.Matchmaking.Forget();
        me.Choice.ForgetSquad();
        me.Notices.OnSquadLeft.Raise();
        me.Game.TempRegion = null;
    }
}
