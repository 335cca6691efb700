using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// <summary>The notices for a player's screens: what has changed about him, his friends and his squad.</summary>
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

    /// <summary>The player is logged in, and his friends, squad and rating are known.</summary>
    public Notice OnConnectedEvent { get; } = new();

    /// <summary>The player has another name.</summary>
    public Notice<Account> OnAccountUpdated { get; } = new();

    public Notice<FriendEntry> OnFriendOnline { get; } = new();
    public Notice<FriendEntry> OnFriendOffline { get; } = new();

    /// <summary>Another player asks for friendship.</summary>
    public Notice<string> OnFriendRequestReceived { get; } = new();

    /// <summary>Another player has accepted this player's request.</summary>
    public Notice<string> OnRemoteFriendRequestAccepted { get; } = new();

    /// <summary>The player has accepted a request, or asked a player who had asked him.</summary>
    public Notice<string> OnFriendRequestAccepted { get; } = new();

    /// <summary>Raised after each new request and each new friendship, when another player has ended a friendship or withdrawn a request, and when a lost
    /// connection is back.</summary>
    public Notice OnFriendshipsChanged { get; } = new();

    /// <summary>The squad's id, the inviting player's name, and the raid's id.</summary>
    public Notice<string, string, string> OnPlayInviteReceived { get; } = new();

    /// <summary>An invitation is answered, or its sender has gone offline: no screen needs to ask the player any more.</summary>
    public Notice OnPlayInviteAnswered { get; } = new();

    /// <summary>Raised for friends, squad members and the player himself.</summary>
    public Notice<string, PlayerStatusCode> OnUserStatusChanged { get; } = new();

    /// <summary>The old rating and the new one.</summary>
    public Notice<int, int> OnELOChanged { get; } = new();

    /// <summary>The player has a new squad, and is alone in it.</summary>
    public Notice<Party> OnSquadCreated { get; } = new();

    /// <summary>The player has joined another player's squad, or is back in his squad after a lost connection or a restart of the game.</summary>
    public Notice<Party> OnSquadJoined { get; } = new();
    public Notice OnSquadLeft { get; } = new();

    public Notice<SquadMember> OnSquadMemberJoined { get; } = new();

    /// <summary>Null: the member wasn't known yet.</summary>
    public Notice<SquadMember?> OnSquadMemberLeft { get; } = new();

    /// <summary>The player has another squad or none, or it has other members, or one of them has another name.</summary>
    public Notice OnSquadChanged { get; } = new();

    /// <summary>A user's id, and whether he is ready now.</summary>
    public Notice<string, bool> OnSquadMemberReadyStatusChanged { get; } = new();

    public Notice<string, PlayerStatusCode> OnSquadMemberStatusChanged { get; } = new();

    /// <summary>A member's id, and what he wears and looks like now.</summary>
    public Notice<string, SquadMemberLoadout> OnSquadMemberUpdatedEquipment { get; } = new();

    public Notice<Presence> OnNewLeader { get; } = new();

    public Notice OnRaidSelected { get; } = new();
    public Notice OnRaidCancelled { get; } = new();

    /// <summary>The player was ready for a raid. The game has taken that back, and asks him again.</summary>
    public Notice OnAskedAgain { get; } = new();

    /// <summary>The search for opponents has begun. Members also get this when their leader sets out without opponents.</summary>
    public Notice OnMatchmakerStarted { get; } = new();

    /// <summary>The raid begins. Null: the squad is alone.</summary>
    public Notice<Matched?> OnMatchmakerFound { get; } = new();

    /// <summary>The search has ended without a raid, or the player's connection to his raid has ended.</summary>
    public Notice OnMatchmakerRemoved { get; } = new();

    /// <summary>No raid begins, for this reason. Raised after <c>OnMatchmakerRemoved</c> if the player should read it.</summary>
    public Notice<string> OnSearchCalledOff { get; } = new();
}
