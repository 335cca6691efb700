using System.Text;
using System.Text.Json;
using Draskel.Engine.Widgets;
using Draskel.Online;
using QZAttribution.Attribution;

namespace Draskel.Client;

/// <summary>Friend requests, invitations to a squad, and links that make two players friends.</summary>
public sealed class Invitations(SocialPlayer me)
{
    private const double SecondsBetweenQuestions = .5, SecondsToComeBack = 10;

    /// <summary>Invitations that the player hasn't answered, in the order in which they came. He is asked about the first one.</summary>
    private readonly List<Invitation> _open = [];
    private Task _asking = Task.CompletedTask;

    /// <summary>The text of the last dialog that asked about an invitation.</summary>
    private string _question = "";

    /// <summary>The squad of the invitation that the player was asked about last.</summary>
    public string? LastPartyId { get; private set; }
    public string LastInviterId { get; private set; } = "";

    /// <summary>The id of the user whom the player has invited last.</summary>
    public string? LastInvitedId { get; private set; }

    /// <summary>The player isn't in a raid. One to which he can still return comes first, too, since his character waits there for a minute at most.</summary>
    public bool CanAsk => me.Game is { IsAtHome: true, MayReturnToRaid: false };

    /// <summary>The last sentence of an invitation's question: which mate the player would leave if he accepted. Empty: none.</summary>
    public string Cost
    {
        get
        {
            var mate = me.Squad.Members.Find(member => member.Id != me.Id && member.Id != LastInviterId);
            return mate != null ? $" You would leave {mate.DisplayName}." : "";
        }
    }

    public async Task Receive(Notification notification)
    {
        switch (notification.Code)
        {
            case NotificationCode.FriendRequest:
                await me.Friends.UpdateRequests();
                if (me.Friends.IsAskedBy(notification.SenderId))
                {
                    me.Notices.OnFriendRequestReceived.Raise(notification.SenderId);
                    break;
                }

                // The request is already gone. Either both players have asked at the same moment, and are friends now, or the sender has withdrawn it.
                await me.Friends.GetFriendList();
                if (me.Friends.IsFriend(notification.SenderId)) me.Notices.OnFriendRequestAccepted.Raise(notification.SenderId);
                break;
            case NotificationCode.FriendshipsChanged:
                await me.Friends.GetFriendList();
                await me.Friends.UpdateRequests();
                me.Notices.OnFriendshipsChanged.Raise();
                break;
            case NotificationCode.RequestAccepted:
                await me.Friends.GetFriendList();
                await me.Friends.UpdateRequests();
                me.Notices.OnRemoteFriendRequestAccepted.Raise(notification.SenderId);
                me.Friends.ForgetAsked(notification.SenderId);
                me.Friends.ForgetMet(notification.SenderId);
                break;
            case NotificationCode.PlayInvitation:
                Read(notification.Content, notification.SenderId);
                break;
        }
    }

    /// <summary>Adds an invitation, and asks the player about it once he is at home. It doesn't replace another player's invitation on the screen: the player
    /// may be about to press a button for that one.</summary>
    public void OnPlayInviteNotification(string partyId, string username, string playId, string inviter)
    {
        Log.Info("Received play invite");

        // The friend has pressed "Invite" once more just as the player joined him.
        if (partyId == me.Squad.Current?.Id) return;
        var known = _open.FindIndex(invitation => invitation.Inviter == inviter);
        if (known >= 0) _open.RemoveAt(known);
        _open.Insert(known >= 0 ? known : _open.Count, new(partyId, username, playId, inviter));
        if (!CanAsk)
        {
            UIManager.Notify(null, $"{username} has invited you to play!", "You can answer after your raid.", null, () => !CanAsk);
            me.Notices.OnPlayInviteReceived.Raise(partyId, username, playId);
            MainThread.Forget(ComeHome(), "Asking about an invitation after the raid");
        }
        else if (known == 0 || _open.Count == 1 || !IsDialogOpen) Ask();
    }

    /// <summary>Asks about the open invitations once the player is at home, and nothing else waits for him there.</summary>
    public Task ComeHome() => _asking.IsCompleted ? _asking = AskWhenClear() : _asking;

    /// <summary>Drops all invitations when the game ends or restarts. Otherwise, the restarted game would ask about them over the old connection.</summary>
    internal void Forget() => _open.Clear();

    /// <summary>Drops a friend's invitation, and no longer asks about it. The friend has gone, or is in the player's squad by now: both had invited each
    /// other, and the friend was the first to accept.</summary>
    internal void Forget(string inviter)
    {
        var isAsked = _open is [var first, ..] && first.Inviter == inviter;
        _open.RemoveAll(invitation => invitation.Inviter == inviter);
        if (!isAsked) return;
        DialogScreen.TakeBack(_question);
        me.Notices.OnPlayInviteAnswered.Raise();
        MainThread.Forget(AskNext(), "Asking about the next invitation");
    }

    /// <summary>Drops the invitation of a friend who has gone offline, since he has left his squad. Waits a moment first: perhaps only his connection broke, and
    /// he comes back to it.</summary>
    internal async Task ForgetIfGone(string inviter)
    {
        if (!_open.Exists(invitation => invitation.Inviter == inviter)) return;
        for (var end = Clock.SinceStart + SecondsToComeBack; Clock.SinceStart < end;) await MainThread.NextFrame();
        if (IsGone(inviter)) Forget(inviter);
    }

    private bool IsGone(string inviter) => me.Friends.Friends.Any(friend => friend.User.Id == inviter && !friend.User.Online);

    private async Task AskWhenClear()
    {
        while (_open.Count > 0 && (!CanAsk || UIManager.Instance is { IsClear: false })) await MainThread.NextFrame();

        // Drops the invitations of friends who have gone offline, since these friends have left their squads.
        var gone = _open.RemoveAll(invitation => IsGone(invitation.Inviter));
        if (gone > 0) me.Notices.OnPlayInviteAnswered.Raise();
        Ask();
    }

    public void Answer(bool accept)
    {
        if (_open.Count > 0) _open.RemoveAt(0);
        me.Notices.OnPlayInviteAnswered.Raise();
        MainThread.Forget(accept ? Accept() : AskNext(), accept ? "Accepting an invitation" : "Asking about the next invitation");
    }

    private static bool IsDialogOpen => UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: true };

    /// <summary>Drops the other invitations if the player gets into the squad. Otherwise, he is asked about them.</summary>
    private async Task Accept()
    {
        var squad = LastPartyId;
        var inviter = LastInviterId;
        var others = _open.ToArray();
        _open.Clear();
        await me.Squad.AcceptPlayInvite();
        if (me.Squad.Current?.Id == squad || me.Squad.GetSquadMember(inviter) != null)
        {
            // Another invitation of this friend may have come while the player was on his way.
            Forget(inviter);
            return;
        }
        _open.AddRange(others);
        await AskNext();
    }

    /// <summary>Asks about the next invitation after a pause, so that a second click on the same button doesn't answer it unread.</summary>
    private async Task AskNext()
    {
        for (var end = Clock.SinceStart + SecondsBetweenQuestions; Clock.SinceStart < end || IsDialogOpen;) await MainThread.NextFrame();
        Ask();
    }

    private void Ask()
    {
        if (!CanAsk || _open is not [var first, ..]) return;
        LastPartyId = first.PartyId;
        LastInviterId = first.Inviter;
        var cost = Cost;
        var question = $"{first.Name} has invited you to play!{cost}";
        _question = question;
        if (!DialogScreen.Says(question))
        {
            DialogScreen.Show(
                DialogScreen.DialogType.Info, "Squad Invite!", question, () => Press(accept: true), () => Press(accept: false),
                "JOIN!", "DECLINE", okMustBeChosen: cost.Length > 0);
        }
        me.Notices.OnPlayInviteReceived.Raise(first.PartyId, first.Name, first.Raid);

        // Asks again if the squad has changed, and the player would leave a mate whom the question didn't name.
        void Press(bool accept)
        {
            if (accept && Cost != cost) MainThread.Forget(AskNext(), "Asking about an invitation again");
            else Answer(accept);
        }
    }

    /// <summary>Invites a friend to the chosen raid.</summary>
    public Task<bool> Invite(string friendId) => me.Game.Raids.CurrentPlayData == null ? Task.FromResult(false) : InviteToPlay(friendId);

    public Task<bool> InviteToPlay(string friendId) => Call(Procedure.RpcInvitePlayerToPlay, "play", friendId, squad => new
    {
        playerId = friendId, partyId = squad.Id, playID = me.Game.Raids.CurrentPlayData?.RaidId ?? "", version = Device.Version,
    });

    public Task<bool> InviteToSquad(string friendId) => Call(Procedure.RpcInvitePlayerToParty, "party", friendId, squad => new
    {
        playerId = friendId, partyId = squad.Id, version = Device.Version,
    });

    /// <summary>Makes the player a friend of another player whose link he has opened. <c>inviter</c>: the id of the link's sender, a dot, and his invitation
    /// code. Without a code, the sender only gets a friend request.</summary>
    public void ForceFriendship(string inviter) => MainThread.Forget(Befriend(inviter), "Making friends by a link");

    /// <summary>As <c>ForceFriendship</c>, but a failure is thrown to the caller.</summary>
    internal Task Follow(string inviter)
    {
        var userId = IdIn(inviter);
        Log.Info($"Force friendship: {userId}");
        var call = me.Client.Call(Procedure.RpcForceFriendship,
            JsonSerializer.Serialize(new { inviterID = me.Id, invitedID = userId, code = inviter[userId.Length..].TrimStart('.') }));
        Tracking.TrackEvent("Add_Friend", new() { ["from"] = "shared_invite", ["friend_id"] = userId });
        return call;
    }

    /// <summary>Null: the link is no friend's invitation.</summary>
    internal static string? InviterIn(DeepLink link) =>
        link is { Status: DeepLinkStatus.Found, Value: "FRIEND_INVITE", Parameter: { Length: > 0 } inviter } ? inviter : null;

    /// <summary>Copies the player's link. A friend who opens it becomes a friend in the game as well.</summary>
    public void ShareInviteLink()
    {
        const string query = "af_xp=referral&pid=User_invite&c=DRASKEL_SOCIAL&deep_link_value=FRIEND_INVITE&af_sub1=";
        const string result = "Copied";
        const string app = "clipboard";
        var link = $"{GameSettings.Instance.InviteLink}?{query}{me.Id}.{me.Account.InviteCode}";
        Device.Clipboard = $"🕹️ Join {me.Account.DisplayName} in Draskel! {link}";
        UIManager.Toast("Copied. Paste it where your friend reads it.", ToastKind.Done);
        Log.Info($"Share result: {result}, selected app: {app}");
        Tracking.TrackEvent("Player_Share_Invite", new() { ["result"] = result, ["selected_app"] = app });
    }

    /// <summary>Follows a link that was opened while the player is logged in. <c>BefriendInviter</c> follows a link that has opened the game.</summary>
    internal void OnDeepLinkReceived(DeepLink link)
    {
        if (link.IsDeferred || InviterIn(link) is not { } inviter) return;

        // `DeepLinkAttribution` has also kept the link for the next start. It is forgotten here: by then, the player may have removed this friend, and the link
        // would bring him back.
        SocialManager.FriendToAddOnBoot = null;
        ForceFriendship(inviter);
    }

    /// <summary>Befriends the player whose link has opened the game.</summary>
    internal void BefriendInviter()
    {
        if (SocialManager.FriendToAddOnBoot is not { Length: > 0 } inviter) return;
        SocialManager.FriendToAddOnBoot = null;
        ForceFriendship(inviter);
        Tracking.TrackEvent("Launched_From_Share");
        if (SocialManager.FriendToAddIsFromInstall) Tracking.SetUserProperty("Referral_Player_ID", IdIn(inviter));
    }

    /// <summary>If the server doesn't answer, the link is kept for the next start.</summary>
    private async Task Befriend(string inviter)
    {
        try
        {
            await Follow(inviter);
            await me.Friends.UpdateAsked();

            // An old link, or one of a player with many friends, only sends a request.
            if (me.Friends.HasAsked(IdIn(inviter))) UIManager.Notify(null, "Friend request sent", "You are friends once it is accepted.", null);
        }
        catch (BackendUnreachableException error)
        {
            SocialManager.FriendToAddOnBoot = inviter;
            UIManager.Toast(error.Message);
        }
        catch (BackendException error) when (error.StatusCode == 404)
        {
            // A toast would be gone before the player is at home: most links open the game.
            UIManager.Notify(null, "Your friend isn't on this server", "Start the game with the same --server as your friend.", null);
        }
    }

    private static string IdIn(string inviter) => inviter.Split('.')[0];

    private async Task<bool> Call(Procedure procedure, string what, string friendId, Func<Party, object> write)
    {
        if (!await me.Squad.Need() || me.Squad.Current is not { } squad) return false;
        if (me.Squad.Members.Count > 1)
        {
            me.Tell("Squad is full!");
            return false;
        }
        return await me.TryForPlayer("inviting to party", async () =>
        {
            await me.Client.Call(procedure, JsonSerializer.Serialize(write(squad)));
            LastInvitedId = friendId;
            LogTolvanhex.Social.Log($"Invited {friendId} to {what}: {squad}");
        });
    }

    private void Read(string content, string inviter)
    {
        if (ReadTexts(content) is not { } texts) return;
        if (texts.TryGetValue("version", out var version) && version != Device.Version)
        {
            var who = Extender.IsApplicationVersionMoreRecentThan(version) ? "Your friend is" : "You are";
            me.Tell($"{who} using an outdated version of the game!", "Outdated Invite!", DialogScreen.DialogType.Info);
            return;
        }
        if (!texts.TryGetValue("partyId", out var party)) return;
        if (!texts.TryGetValue("username", out var name)) return;
        if (!texts.TryGetValue("playID", out var raid)) return;
        OnPlayInviteNotification(party, name, raid, inviter);
    }

    private static Dictionary<string, string>? ReadTexts(string json)
    {
        try
        {
            return PartyBody.Read<Dictionary<string, string>>(Encoding.UTF8.GetBytes(json));
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private sealed record Invitation(string PartyId, string Name, string Raid, string Inviter);
}
