using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// Who plays with whom. Everybody who is connected has a squad, and mostly he is alone in it.
public sealed partial class Squad(SocialPlayer me)
{
    const double SecondsToMeet = 3;

    Task lastMove = Task.CompletedTask;

    /// From the moment when the server is told.
    bool isLeaving;

    public Party? Current { get; private set; }
    public string? LeaderId { get; private set; }

    /// From his last squad, and he has read it.
    public bool IsSentAway { get; private set; }

    /// In the order in which they were recorded.
    public List<SquadMember> Members { get; } = [];

    public bool IsLeader => Current == null || LeaderId == me.Id;
    public string LeaderName => GetSquadMember(LeaderId ?? "")?.DisplayName ?? "Your leader";

    public SquadMember? GetSquadMember(string userID) => Members.Find(member => member.Id == userID);

    /// Whoever has none.
    public Task<bool> CreateSquad() => InTurn(() => Current == null ? Found() : Task.FromResult(true));

    /// For what he can't do without one. The server may have been away when he should have got his own, and only whoever asks again gets it.
    internal async Task<bool> Need() => Current != null || await me.TryForHim("creating party", CreateSquad) && Current != null;

    Task<bool> Found() => me.Try("creating party", async () =>
    {
        var party = await me.Socket.CreateParty(open: true, SQUAD_SIZE);
        LogTolvanhex.Social.Log($"Created party: {party.Id}");
        await Take(party);

        // Its record of the player is a new one, and nobody can be ready without his weapon in it.
        await UpdateLoadout();
        me.Notices.OnSquadCreated.Raise(party);
    });

    /// False: the player has no squad now. Otherwise it fills as soon as the server tells who is in it.
    public Task<bool> JoinSquad(string partyId) => InTurn(() => me.Try("joining party", () => GoTo(partyId)));

    /// The player then has a new squad of his own, unless he goes to somebody else's.
    public async Task<bool> LeaveSquad(bool toJoinOtherSquad)
    {
        var hasLeft = false;
        if (Current is { } party) await me.TryForHim("leaving party", async () => hasLeft = await InTurn(() => Leave(party, toJoinOtherSquad)));
        return hasLeft;
    }

    /// He may have left it for another one meanwhile.
    async Task<bool> Leave(Party party, bool toJoinOtherSquad)
    {
        if (party.Id != Current?.Id) return true;
        return await me.Try("leaving party", async () =>
        {
            if (IsLeader)
            {
                await me.Matchmaking.CancelRaid();
                await me.Matchmaking.CancelMatchmaking(auto: false);
            }
            isLeaving = true;
            try
            {
                await me.Socket.LeaveParty(party.Id);

                // If the line was just taken up again, the news that he is in this squad may still wait.
                await me.AwaitNews();
            }
            finally
            {
                isLeaving = false;
            }
            LogTolvanhex.Social.Log("Left party");
            Forget();
            if (!toJoinOtherSquad) await Found();
        });
    }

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

    public Task AcceptPlayInvite()
    {
        // Of whoever asks while this one waits for its turn, nobody has spoken yet.
        var (squad, inviter) = (me.Invitations.LastPartyId, me.Invitations.LastInviterId);
        return InTurn(() => Accept(squad, inviter));
    }

    async Task<bool> Accept(string? squad, string inviter)
    {
        // Friends who have invited each other need only one of the two invitations.
        if (squad == null || squad == Current?.Id || GetSquadMember(inviter) != null) return false;
        var left = Current?.Id ?? squad;
        try
        {
            await GoTo(squad);
        }
        catch (BackendError error)
        {
            SocialPlayer.Report("joining party", error);
            if (Current == null) await GoBack(left, squad);

            // Who has been invited too may be on his way here, and then there is nothing to complain about.
            for (var end = Clock.SinceStart + SecondsToMeet; me.Invitations.LastInvitedId == inviter && GetSquadMember(inviter) == null && Clock.SinceStart < end;)
                await MainThread.NextFrame();
            if (GetSquadMember(inviter) == null) me.Tell(error.Message);
        }
        catch (BackendUnreachable error)
        {
            UIManager.Toast(error.Message);
        }
        return true;
    }

    /// Each move takes several answers of the server. After two at once the player would be in a squad of which it knows nothing.
    async Task<bool> InTurn(Func<Task<bool>> move)
    {
        var (before, isOver) = (lastMove, new TaskCompletionSource());
        lastMove = isOver.Task;
        try
        {
            await before;
            return await move();
        }
        finally
        {
            isOver.SetResult();
        }
    }

    /// His mates keep him until there is a place for him elsewhere. Alone he leaves first: two who go to each other at the same moment have to notice it.
    async Task GoTo(string partyId)
    {
        if (Current is { } left && Members.Count < 2) await Leave(left, toJoinOtherSquad: true);
        isLeaving = Current != null;
        try
        {
            await Join(partyId);
        }
        finally
        {
            isLeaving = false;
        }
        await me.TrySetStatus(PlayerStatusCode.Online);
        LogTolvanhex.Social.Log($"Joined party: {partyId}");
    }

    /// From an invitation that was worth nothing to whoever is still in the squad that he has left for it.
    /// Two who have gone to each other at the same moment find nobody in either; they meet in the one that comes first.
    async Task GoBack(string left, string invited)
    {
        var meeting = string.CompareOrdinal(left, invited) < 0 ? left : invited;
        foreach (var (squad, again) in ((string, bool)[])[(left, false), (meeting, true)])
        {
            try
            {
                await Join(squad, again);
                return;
            }
            catch (BackendError) { }    // nobody is there, or others have taken the places
        }
        await Found();
    }

    /// Until the server has told who is there.
    async Task Join(string partyId, bool again = false)
    {
        await me.Socket.JoinParty(partyId, again);
        for (var end = Clock.SinceStart + SecondsToMeet; Current?.Id != partyId && Clock.SinceStart < end;) await MainThread.NextFrame();
    }

    internal void Listen()
    {
        me.Socket.Party += party => me.InTurn(() => Receive(party), "A squad");
        me.Socket.PartyPresence += change => me.InTurn(() => Receive(change), "Squad members who come and go");
        me.Socket.PartyLeader += leader => me.InTurn(() => Receive(leader), "A new leader");
        me.Socket.PartyData += message => me.InTurn(() => Receive(message), $"Message {message.OpCode} of the squad");
    }

    /// After a start of the game: back to the friend with whom the player was before, if there is still a place.
    internal async Task Enter()
    {
        if (me.Game.LastSquad is { Length: > 0 } last)
        {
            try
            {
                await me.Socket.JoinParty(last, again: true);
                while (Current == null) await MainThread.NextFrame();
                return;
            }
            catch (BackendError error)
            {
                LogTolvanhex.Social.Log($"The last squad is gone: {error.Message}");
                me.Game.LastSquad = "";
            }
        }
        await CreateSquad();
    }

    /// The squad that the player has joined. It comes again when a lost line was taken up again.
    internal async Task Receive(Party party)
    {
        // He has gone there without leaving the last one first.
        if (isLeaving && party.Id != Current?.Id) Forget();

        // The search went with the line, and perhaps somebody else leads now: whoever went on would begin a raid without the others.
        if (Members.Count > 1 && !me.Matchmaking.IsInMatchOrFakeMatch) me.Matchmaking.Forget();
        var missing = Members.FindAll(member => party.Presences.All(presence => presence.UserId != member.Id));

        // His own record stays: he may be getting ready right now.
        Members.RemoveAll(member => member.Id != me.Id);
        if (!me.Matchmaking.IsReady) GetSquadMember(me.Id)?.IsReady = false;
        var led = LeaderId;
        await Take(party);
        if (led != null && led != LeaderId) await Receive(new PartyLeader(party.Id, party.Leader));
        if (led == me.Id && !IsLeader) UIManager.Notify(null, $"{LeaderName} leads the squad now", "Your connection was lost.", null);
        me.Notices.OnSquadJoined.Raise(party);

        // A server that began anew has lost their lines as well. Mostly they are only slower.
        foreach (var member in missing)
        {
            member.Status = PlayerStatusCode.Offline;
            me.Notices.OnSquadMemberLeft.Raise(member);
        }

        // Nobody shares his loadout with newcomers unasked, and without his own a player can't be ready.
        await UpdateLoadout();
        await RequestLoadout();
        await RequestReadyStatus();
        await Say(OPCODE_REQUEST_SELECTED_RAID);
        LogTolvanhex.Social.Log($"Received party: {party.Presences.Count} members");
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
            await Say(OPCODE_REQUEST_STATUS);
            Remember();
            if (IsLeader) await me.Matchmaking.WaitForNewcomer();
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
        if (user.Id == me.Id) member.Loadout.Take(me.Game.Loadout);
        Members.Add(member);
        var present = await me.Socket.Follow(user.Id);
        member.Status = present is [var first, ..] ? GetStatusCode(first.Status) : PlayerStatusCode.Online;
        if (user.Id != me.Id && !me.Friends.IsFriend(user.Id)) me.Friends.RecentPlayers.Add(user);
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
