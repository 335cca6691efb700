using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// What a player's screens hear of him and of others.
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

    /// He is logged in, and his friends, squad and rating are known.
    public Notice OnConnectedEvent { get; } = new();

    /// He has another name.
    public Notice<Account> OnAccountUpdated { get; } = new();

    public Notice<FriendEntry> OnFriendOnline { get; } = new();
    public Notice<FriendEntry> OnFriendOffline { get; } = new();

    /// Somebody asks for friendship.
    public Notice<string> OnFriendRequestReceived { get; } = new();

    /// Somebody else has accepted.
    public Notice<string> OnRemoteFriendRequestAccepted { get; } = new();

    /// The player has accepted.
    public Notice<string> OnFriendRequestAccepted { get; } = new();

    /// With each of the three above, and when somebody else has ended one or doesn't ask any more.
    public Notice OnFriendshipsChanged { get; } = new();

    /// The squad's id, the name of who invites, and the raid's id.
    public Notice<string, string, string> OnPlayInviteReceived { get; } = new();

    /// In the dialog: nobody has to ask the player once more.
    public Notice OnPlayInviteAnswered { get; } = new();

    /// Of a friend or a member of the squad, or his own.
    public Notice<string, PlayerStatusCode> OnUserStatusChanged { get; } = new();

    /// The old rating and the new one.
    public Notice<int, int> OnELOChanged { get; } = new();

    /// A new one, with nobody else in it.
    public Notice<Party> OnSquadCreated { get; } = new();

    /// That of somebody else.
    public Notice<Party> OnSquadJoined { get; } = new();
    public Notice OnSquadLeft { get; } = new();

    public Notice<SquadMember> OnSquadMemberJoined { get; } = new();

    /// None: nobody knew him.
    public Notice<SquadMember?> OnSquadMemberLeft { get; } = new();

    /// With each of the five above: another squad, or other members. Also when one of them has another name.
    public Notice OnSquadChanged { get; } = new();

    /// A user's id, and whether he is ready now.
    public Notice<string, bool> OnSquadMemberReadyStatusChanged { get; } = new();

    public Notice<string, PlayerStatusCode> OnSquadMemberStatusChanged { get; } = new();

    /// A user's id, and what he shows of himself now.
    public Notice<string, SquadMemberLoadout> OnSquadMemberUpdatedEquipment { get; } = new();

    public Notice<Presence> OnNewLeader { get; } = new();

    public Notice OnRaidSelected { get; } = new();
    public Notice OnRaidCancelled { get; } = new();

    /// He was ready to follow his leader, and isn't any more, though he didn't say so himself.
    public Notice OnAskedAgain { get; } = new();

    /// Opponents are looked for.
    public Notice OnMatchmakerStarted { get; } = new();

    /// The raid begins. None: the squad is alone.
    public Notice<Matched?> OnMatchmakerFound { get; } = new();

    /// Nobody is looked for any more, and no raid begins.
    public Notice OnMatchmakerRemoved { get; } = new();

    /// With the one above, when the player should read why he stays at home.
    public Notice<string> OnSearchCalledOff { get; } = new();
}
