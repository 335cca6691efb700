using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// The notices for a player's screens: what has changed about him, his friends and his squad.
public sealed class SocialNotices
{
    public SocialNotices()
    {
        OnSquadCreated.Subscribe(this, _ => OnSquadChanged.Raise());
        OnSquadJoined.Subscribe(this, _ => OnSquadChanged.Raise());
        OnSquadLeft.Subscribe(this, OnSquadChanged.Raise);
        OnSquadMemberJoined.Subscribe(this, _ => OnSquadChanged.Raise());
        OnSquadMemberLeft.Subscribe(this, _ => OnSquadChanged.Raise());
        OnFriendRequestReceived.Subscribe(this, _ => OnFriendshipsChanged.Raise());
        OnFriendRequestAccepted.Subscribe(this, _ => OnFriendshipsChanged.Raise());
        OnRemoteFriendRequestAccepted.Subscribe(this, _ => OnFriendshipsChanged.Raise());
    }

    /// The player is logged in, and his friends, squad and rating are known.
    public Notice OnConnectedEvent { get; } = new();

    /// The player has another name.
    public Notice<Account> OnAccountUpdated { get; } = new();

    public Notice<FriendEntry> OnFriendOnline { get; } = new();
    public Notice<FriendEntry> OnFriendOffline { get; } = new();

    /// Another player asks for friendship.
    public Notice<string> OnFriendRequestReceived { get; } = new();

    /// Another player has accepted this player's request.
    public Notice<string> OnRemoteFriendRequestAccepted { get; } = new();

    /// The player has accepted a request, or asked a player who had asked him.
    public Notice<string> OnFriendRequestAccepted { get; } = new();

    /// Raised after each new request and each new friendship, and when another player has ended a friendship or withdrawn a request.
    public Notice OnFriendshipsChanged { get; } = new();

    /// The squad's id, the inviting player's name, and the raid's id.
    public Notice<string, string, string> OnPlayInviteReceived { get; } = new();

    /// An invitation is answered, or its sender has gone offline: no screen needs to ask the player any more.
    public Notice OnPlayInviteAnswered { get; } = new();

    /// Raised for friends, squad members and the player himself.
    public Notice<string, PlayerStatusCode> OnUserStatusChanged { get; } = new();

    /// The old rating and the new one.
    public Notice<int, int> OnELOChanged { get; } = new();

    /// The player has a new squad, and is alone in it.
    public Notice<Party> OnSquadCreated { get; } = new();

    /// The player has joined another player's squad, or is back in his squad after a lost connection.
    public Notice<Party> OnSquadJoined { get; } = new();
    public Notice OnSquadLeft { get; } = new();

    public Notice<SquadMember> OnSquadMemberJoined { get; } = new();

    /// Null: the member wasn't known yet.
    public Notice<SquadMember?> OnSquadMemberLeft { get; } = new();

    /// The player has another squad or none, or it has other members, or one of them has another name.
    public Notice OnSquadChanged { get; } = new();

    /// A user's id, and whether he is ready now.
    public Notice<string, bool> OnSquadMemberReadyStatusChanged { get; } = new();

    public Notice<string, PlayerStatusCode> OnSquadMemberStatusChanged { get; } = new();

    /// A member's id, and what he wears and looks like now.
    public Notice<string, SquadMemberLoadout> OnSquadMemberUpdatedEquipment { get; } = new();

    public Notice<Presence> OnNewLeader { get; } = new();

    public Notice OnRaidSelected { get; } = new();
    public Notice OnRaidCancelled { get; } = new();

    /// The player was ready to follow his leader. The game has taken that back, and asks him again.
    public Notice OnAskedAgain { get; } = new();

    /// The search for opponents has begun.
    public Notice OnMatchmakerStarted { get; } = new();

    /// The raid begins. Null: the squad is alone.
    public Notice<Matched?> OnMatchmakerFound { get; } = new();

    /// The search has ended, and no raid begins.
    public Notice OnMatchmakerRemoved { get; } = new();

    /// No raid begins, for this reason. Raised after `OnMatchmakerRemoved` if the player should read it.
    public Notice<string> OnSearchCalledOff { get; } = new();
}
