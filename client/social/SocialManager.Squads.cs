using Draskel.Online;

namespace Draskel.Client;

// The squad of the player at this machine, and its way into a raid.
public sealed partial class SocialManager
{
    public const int SQUAD_SIZE = 2;

    /// So many seconds a search waits for other players. Then the squad starts alone.
    public static int MaxTimeToFindMatch { get; set; } = 5;

    public Party? CurrentSquad => player.Squad.Current;
    public string? CurrentLeaderUserID => player.Squad.LeaderId;
    public IReadOnlyList<SquadMember> SquadMembers => player.Squad.Members;
    public bool IsLeader => player.Squad.IsLeader;
    public string LeaderName => player.Squad.LeaderName;
    public bool IsSentAway => player.Squad.IsSentAway;
    public bool IsReady => player.Matchmaking.IsReady;
    public bool IsUnarmed => player.Matchmaking.IsUnarmed;

    /// A raid begins, with others or as if there were some.
    public bool IsInMatchOrFakeMatch => player.Matchmaking.IsInMatchOrFakeMatch;
    public bool IsInMatchmaking => player.Matchmaking.IsInMatchmaking;
    public bool CanStay => player.Matchmaking.CanStay;
    public bool PaysEntry => player.Matchmaking.PaysEntry;
    public TimeSpan matchmakingDuration => player.Matchmaking.Duration;

    public SquadMember? GetSquadMember(string userID) => player.Squad.GetSquadMember(userID);
    public Task<bool> CreateSquad() => player.Squad.Need();
    public Task<bool> JoinSquad(string partyId) => player.Squad.JoinSquad(partyId);
    public Task<bool> LeaveSquad() => player.Squad.LeaveSquad();
    public Task<bool> KickSquadMember(string userId) => player.Squad.KickSquadMember(userId);
    public string CostOfInvitation => player.Invitations.Cost;
    public void AcceptPlayInvite() => player.Invitations.Answer(accept: true);
    public void DeclinePlayInvite() => player.Invitations.Answer(accept: false);
    public void UpdateLoadout() => MainThread.Forget(player.Squad.UpdateLoadout(), "Showing the squad what the player wears");

    public bool HasLeaderChosen => player.Choice.HasLeaderChosen;
    public void SelectRaid(string raidID) => player.Choice.SelectRaid(raidID);
    public void SetReadyStatus(bool ready) => MainThread.Forget(player.Matchmaking.SetReadyStatus(ready), "Saying who is ready");
    public void CallSquad() => MainThread.Forget(player.Matchmaking.CallSquad(), "Telling the squad that its leader waits");
    public Task<bool> CancelRaid() => player.Matchmaking.CancelRaid();
    public void StartMatchmaking() => MainThread.Forget(player.Matchmaking.StartMatchmaking(), "Looking for a match");
    public Task<bool> CancelMatchmaking(bool auto) => player.Matchmaking.CancelMatchmaking(auto);
    public void StartCoop() => MainThread.Forget(player.Matchmaking.StartCoop(), "Starting a raid of the squad's own");
}
