using Draskel.Online;

namespace Draskel.Client;

// What the player at this machine hears. `SocialNotices` says when.
public sealed partial class SocialManager
{
    static readonly SocialNotices Notices = new();

    public static Notice OnConnectedEvent => Notices.OnConnectedEvent;
    public static Notice<Account> OnAccountUpdated => Notices.OnAccountUpdated;
    public static Notice<FriendEntry> OnFriendOnline => Notices.OnFriendOnline;
    public static Notice<FriendEntry> OnFriendOffline => Notices.OnFriendOffline;
    public static Notice<string> OnFriendRequestReceived => Notices.OnFriendRequestReceived;
    public static Notice<string> OnRemoteFriendRequestAccepted => Notices.OnRemoteFriendRequestAccepted;
    public static Notice<string> OnFriendRequestAccepted => Notices.OnFriendRequestAccepted;
    public static Notice OnFriendshipsChanged => Notices.OnFriendshipsChanged;
    public static Notice<string, string, string> OnPlayInviteReceived => Notices.OnPlayInviteReceived;
    public static Notice OnPlayInviteAnswered => Notices.OnPlayInviteAnswered;
    public static Notice<string, PlayerStatusCode> OnUserStatusChanged => Notices.OnUserStatusChanged;
    public static Notice<int, int> OnELOChanged => Notices.OnELOChanged;

    public static Notice<Party> OnSquadCreated => Notices.OnSquadCreated;
    public static Notice<Party> OnSquadJoined => Notices.OnSquadJoined;
    public static Notice OnSquadLeft => Notices.OnSquadLeft;
    public static Notice<SquadMember> OnSquadMemberJoined => Notices.OnSquadMemberJoined;
    public static Notice<SquadMember?> OnSquadMemberLeft => Notices.OnSquadMemberLeft;
    public static Notice OnSquadChanged => Notices.OnSquadChanged;
    public static Notice<string, bool> OnSquadMemberReadyStatusChanged => Notices.OnSquadMemberReadyStatusChanged;
    public static Notice<string, PlayerStatusCode> OnSquadMemberStatusChanged => Notices.OnSquadMemberStatusChanged;
    public static Notice<string, SquadMemberLoadout> OnSquadMemberUpdatedEquipment => Notices.OnSquadMemberUpdatedEquipment;
    public static Notice<Presence> OnNewLeader => Notices.OnNewLeader;
    public static Notice OnRaidSelected => Notices.OnRaidSelected;
    public static Notice OnRaidCancelled => Notices.OnRaidCancelled;
    public static Notice OnAskedAgain => Notices.OnAskedAgain;
    public static Notice OnMatchmakerStarted => Notices.OnMatchmakerStarted;
    public static Notice<Matched?> OnMatchmakerFound => Notices.OnMatchmakerFound;
    public static Notice OnMatchmakerRemoved => Notices.OnMatchmakerRemoved;
    public static Notice<string> OnSearchCalledOff => Notices.OnSearchCalledOff;
}
