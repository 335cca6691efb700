using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// Who plays with whom. Everybody who is connected has a squad, and mostly he is alone in it.
public sealed class Squad(SocialPlayer me)
{
    public Party? Current { get; private set; }
    public string? LeaderId { get; private set; }

    /// In the order in which they were recorded.
    public List<SquadMember> Members { get; } = [];

    public bool IsLeader => Current == null || LeaderId == me.Id;

    public SquadMember? GetSquadMember(string userID) => Members.Find(member => member.Id == userID);

    public Task<bool> CreateSquad() => me.Try("creating party", async () =>
    {
        var party = await me.Socket.CreateParty(open: true, SQUAD_SIZE);
        (Current, LeaderId) = (party, party.Leader.UserId);
        LogTolvanhex.Social.Log($"Created party: {party.Id}");
        await Record(party);
        me.Notices.OnSquadCreated.Raise(party);
    });

    /// The player then has a new squad of his own, unless he goes to somebody else's.
    public async Task<bool> LeaveSquad(bool toJoinOtherSquad)
    {
        if (Current is not { } party || !await me.Try("leaving party", () => me.Socket.LeaveParty(party.Id))) return false;
        (Current, LeaderId) = (null, null);
        Members.Clear();
        LogTolvanhex.Social.Log("Left party");
        me.Notices.OnSquadLeft.Raise();
        me.Game.TempRegion = null;
        if (!toJoinOtherSquad) await CreateSquad();
        return true;
    }

    public Task AcceptPlayInvite() => Task.CompletedTask;

    /// Of a member. Others are none of the squad's business.
    internal void SetStatus(string userId, PlayerStatusCode status)
    {
        if (GetSquadMember(userId) is not { } member) return;
        member.Status = status;
        me.Notices.OnSquadMemberStatusChanged.Raise(userId, status);
    }

    async Task Record(Party party)
    {
        foreach (var user in await me.GetUsers([.. party.Presences.Distinct().Select(static presence => presence.UserId)]))
        {
            if (GetSquadMember(user.Id) != null) continue;
            var member = new SquadMember
            {
                Id = user.Id, ApiUser = user, DisplayName = user.DisplayName, Loadout = new() { userID = user.Id },
                Status = GetStatusCode(party.Presences.First(presence => presence.UserId == user.Id).Status),
            };
            Members.Add(member);
            var present = await me.Socket.Follow(user.Id);
            member.Status = present is [var first, ..] ? GetStatusCode(first.Status) : PlayerStatusCode.Online;
            if (user.Id != me.Id && !me.Friends.IsFriend(user.Id)) me.Friends.RecentPlayers.Add(user);
        }
    }
}
