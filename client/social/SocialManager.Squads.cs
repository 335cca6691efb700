using Draskel.Online;

namespace Draskel.Client;

// The squad of the player at this machine, and its way into a raid.
public sealed partial class SocialManager
{
    public const int SQUAD_SIZE = 2;

    /// Seconds until a squad begins without opponents from outside.
    public static int MaxTimeToFindMatch { get; set; } = 5;

    public Party? CurrentSquad => player.Squad.Current;
    public string? CurrentLeaderUserID => player.Squad.LeaderId;
    public IReadOnlyList<SquadMember> SquadMembers => player.Squad.Members;
    public bool IsLeader => player.Squad.IsLeader;
    public bool IsReady => player.Matchmaking.IsReady;

    /// Somebody else plays too, or would.
    public bool IsInMatchOrFakeMatch => false;

    public SquadMember? GetSquadMember(string userID) => player.Squad.GetSquadMember(userID);
    public Task<bool> LeaveSquad(bool toJoinOtherSquad) => player.Squad.LeaveSquad(toJoinOtherSquad);
    public void SelectRaid(string raidID) => player.Matchmaking.SelectRaid(raidID);
    public void SetReadyStatus(bool ready) => player.Matchmaking.SetReadyStatus(ready);
}
