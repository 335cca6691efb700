/*
 * Works the social and squad screens with clicks, typed text and keys, then compares the visible
 * rows and texts with the state of the players behind them. When a test begins, the base class has
 * already entered Ann and Bob, who act through connections of their own to the same test backend
 * as the player's SocialManager. What one side does takes effect as frames run, so Frame or Do
 * stands between most actions and their checks. Backend.Silence and Backend.Failures play a slow
 * or refusing server, and stay in force until a test changes them.
 */
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>The player uses the friends' screens with mouse and keyboard. Ann and Bob are the other players.</summary>
public sealed class SocialScreenTests : SocialTest
{
    private static SocialManager Me => SocialManager.Instance!;

    /// <summary>
    /// Gives the names of the rows' nodes, which here are the players' display names. They keep the
    /// order in which FindAll finds them, because some tests check that order.
    /// </summary>
    private static string[] Rows<T>() where T : Component => [.. Scenes.FindAll<T>().Select(row => row.Node.Name)];

    /// <summary>
    /// Makes a friendship by asking and accepting. The request must have arrived before it can be
    /// accepted, so a frame runs between the two; the second frame lets the acceptance take effect
    /// before the caller goes on.
    /// </summary>
    private void Befriend(SocialPlayer other)
    {
        other.Friends.TryAddFriend(Me.Account.User.Username);
        Frame();
        Me.Friends.AcceptFriendRequest(other.Id);
        Frame();
    }

    [Fact]
    public void A_request_is_accepted_another_rejected_and_a_friend_removed()
    {
        Ann.Friends.TryAddFriend(Me.Account.User.Username);
        Bob.Friends.TryAddFriend(Me.Account.User.Username);
        Frame();
        Open<SocialScreen>();
        Assert.Equal(["Ann_", "Bob_"], Rows<FriendRequestListItem>());

        // Each row has buttons of its own, so the name of the row is needed, too: by caption
        // alone, two open requests would give two matches, and Single would throw.
        Click("Accept", "Ann_");
        Click("No", "Bob_");
        Assert.Empty(Rows<FriendRequestListItem>());
        Assert.DoesNotContain(Scenes.FindAll<NotificationDotController>(), badge => badge.NotificationCount > 0 && IsIn(badge.Node, "Social"));
        Assert.Equal(["Ann_"], Rows<FriendListItem>());

        // This click only asks. Ann must still be in the list after F, and goes when "Yes" is
        // clicked.
        Click(Scenes.FindAll<Button>().Single(button => button.Node.Name == "Remove").Node);

        // F is the key for "Ready" on that page, and doesn't confirm.
        Press(Key.F, framesAfter: 20);
        Assert.Equal(["Ann_"], Rows<FriendListItem>());
        Click(Scenes.FindAll<Button>().Single(button => button.Node.Name == "Remove").Node);
        Click("Yes");
        Assert.Empty(Rows<FriendListItem>());
        Assert.Empty(Me.Friends.Friends);
    }

    [Fact]
    public void Enter_behind_a_friends_name_asks_him()
    {
        Open<SocialScreen>();
        // The username was entered as "ANN_" and the display name as "Ann_", so "ann_" also shows
        // that capitals don't matter in the search.
        Type(Scenes.FindAll<TextInput>().Single(static input => input.Hint == "Your friend's name or link"), "ann_");
        Assert.Equal(Me.Account.Id, Assert.Single(Ann.Friends.PendingFriendRequests).User.Id);

        // The next F means "Ready", and isn't typed into the field.
        Frame(20);
        Input.Typed.Add('f');
        Frame();
        Input.Typed.Clear();
        Assert.Equal("", Scenes.FindAll<TextInput>().Single(static input => input.Hint == "Your friend's name or link").Value);

        // A second press comes when the request is sent already: nobody without a name is looked for.
        Click("Send request");
        Frame(20);
        Assert.DoesNotContain("Error adding friend", Words());
    }

    [Fact]
    public void While_the_server_is_slow_nobody_reads_that_he_has_no_friends()
    {
        const string nobody = "Nobody yet. Ask a friend for his name, or send him your link.";
        Befriend(Ann);
        var answer = new TaskCompletionSource();
        // The backend holds its answers back until this task ends. Until then the list is unknown
        // rather than empty, and the screen must not call it empty.
        Backend.Silence = answer.Task;
        Open<SocialScreen>();
        Assert.DoesNotContain(nobody, Words());
        answer.SetResult();
        Frame(2);
        // This silence never ends. The notice asks for the list again, and while no answer comes,
        // the row of Ann that is already there must stay.
        Backend.Silence = new TaskCompletionSource().Task;
        SocialManager.Notices.OnFriendshipsChanged.Raise();
        Frame(2);
        Assert.Equal(["Ann_"], Rows<FriendListItem>());
    }

    /// <summary>The rows of players who have asked lie below each other. The second press on the first row must not answer the next player.</summary>
    [Fact]
    public void While_the_server_is_slow_a_request_cant_be_answered_twice()
    {
        Ann.Friends.TryAddFriend(Me.Account.User.Username);
        Frame();
        Open<SocialScreen>();
        // Both buttons are looked up before the click, so that the check concerns these two even
        // if the row changes afterwards.
        var (yes, no) = (Button("Accept"), Button("No"));
        Backend.Silence = new TaskCompletionSource().Task;
        Click("Accept", "Ann_");
        Assert.Equal((false, false), (yes.Interactable, no.Interactable));

        static Button Button(string caption) => Scenes.FindAll<Button>().Single(button => button.Caption == caption && IsIn(button.Node, "Ann_"));
    }

    [Fact]
    public void Friends_who_are_there_come_first()
    {
        Befriend(Bob);
        Befriend(Ann);
        Befriend(Enter("Cid_"));
        Ann.Socket.Close();
        Frame();
        Do(() => Bob.TrySetStatus(SocialManager.PlayerStatusCode.InRaid));
        Open<SocialScreen>();
        // Ann is last because she is offline. The order of the friendships would give Bob, Ann,
        // Cid, and the alphabet Ann, Bob, Cid, so neither passes by chance.
        Assert.Equal(["Bob_", "Cid_", "Ann_"], Rows<FriendListItem>());
        Assert.Equal(["In Raid", "Online", "Offline"], Scenes.FindAll<FriendListItem>()
            .Select(static row => row.Node.AllInChildren<Engine.Text>().Single(static text => text.Value is "In Raid" or "Online" or "Offline").Value));
    }

    [Fact]
    public void Whoever_was_met_twice_stands_there_once_until_he_is_a_friend()
    {
        for (var i = 0; i < 2; i++)
        {
            Do(() => Ann.Socket.JoinParty(Me.Squad.Current!.Id));
            Do(() => Ann.Socket.LeaveParty(Me.Squad.Current!.Id));
        }

        // Players are asked by their names, so the list must show the present one.
        Do(() => Ann.TrySetUsername("Anna B"));
        Open<SocialScreen>();
        Click("Met lately");
        Frame();
        Assert.Equal(["Anna B"], Rows<FriendRequestListItem>());

        Befriend(Ann);
        // Going to another page and back builds the list anew, so the check doesn't depend on an
        // open page noticing the new friendship.
        Click("Friends");
        Click("Met lately");
        Assert.Empty(Rows<FriendRequestListItem>());
    }

    [Fact]
    public void Whoever_was_met_stands_there_with_the_request_that_he_was_sent()
    {
        Do(() => Ann.Socket.JoinParty(Me.Squad.Current!.Id));
        Do(() => Ann.Socket.LeaveParty(Me.Squad.Current!.Id));
        Open<SocialScreen>();
        Click("Met lately");
        // The refusal applies to the backend's AddFriends call. The button must stay usable after
        // it, or the player couldn't try again.
        Backend.Failures["AddFriends"] = new BackendException(429, "Too many at once.");
        Click("Add friend", "Ann_");
        Assert.True(Scenes.FindAll<Button>().Single(static button => button.Caption == "Add friend").Interactable);

        Backend.Failures.Clear();
        Click("Add friend", "Ann_");
        Click("Friends");
        Click("Met lately");
        Assert.False(Scenes.FindAll<Button>().Single(static button => button.Caption == "Request sent").Interactable);
        Assert.Single(Ann.Friends.PendingFriendRequests);
    }

    [Fact]
    public void Who_looks_at_his_squad_sees_himself_in_another_one_as_soon_as_he_joins_it()
    {
        Befriend(Ann);
        Befriend(Bob);
        Open<SquadScreen>();
        // Seen counts the rows of the squad, the player's own included, and names the friends
        // listed beside it. Alone he sees 1 and both friends; in Ann's squad he sees 2, and only
        // Bob is left in the list.
        Assert.Equal((1, "Ann_ Bob_"), Seen());

        Do(() => Ann.Invitations.InviteToSquad(Me.Account.Id));
        Frame(32);
        Click("JOIN!");
        Assert.Equal((2, "Bob_"), Seen());

        Do(() => Ann.Squad.LeaveSquad());
        Assert.Equal((1, "Ann_ Bob_"), Seen());

        static (int, string) Seen() => (Rows<SquadMemberListItem>().Length, string.Join(' ', Rows<FriendListItem>()));
    }

    [Fact]
    public void Only_one_invitation_is_sent_in_three_seconds()
    {
        Befriend(Ann);
        Ann.Notices.OnPlayInviteReceived.Subscribe(this, (party, _, raid) => Invited.Add((party, raid)));
        ((Game)Ann.Game).IsAtHome = false;
        Open<SocialScreen>();
        Click("Invite");
        // The caption has changed, but the button can still be found and clicked. This second
        // click must send nothing, which the single entry in Invited proves.
        Click("Invite Sent!");
        Assert.Equal((Me.Squad.Current!.Id, "desert"), Assert.Single(Invited));
        Frame(3 * 64);
        Click("Invite");
        Assert.Equal(2, Invited.Count);
    }

    [Fact]
    public void An_invitation_that_nobody_got_isnt_called_sent()
    {
        Befriend(Ann);
        Backend.Failures["Call"] = new BackendException(404, "This player is offline.");
        Open<SocialScreen>();
        Click("Invite");
        Assert.Contains("This player is offline.", Dialog);
        // After the failure the caption is "Invite" again instead of "Invite Sent!", and the
        // button can be pressed at once without a wait.
        Assert.True(Scenes.FindAll<Button>().Single(button => button.Caption == "Invite").Interactable);
    }

    [Fact]
    public void A_name_is_changed_and_a_bad_one_taken_back()
    {
        Open<SocialScreen>();
        var field = Scenes.FindAll<TextInput>().Single(input => input.Value == Me.Account.DisplayName);
        Type(field, "Nova 7");
        Assert.Equal(("Nova 7", "NOVA 7"), (Me.Account.User.DisplayName, Me.Account.User.Username));
        Type(field, "No-va");
        // The hyphen is refused: the account keeps its name, and the field goes back from "No-va"
        // to it.
        Assert.Equal(("Nova 7", "Nova 7"), (Me.Account.User.DisplayName, field.Value));

        // The player reads why, and types another name. The F in it is no press of "Play".
        Frame(30);
        Strike(Key.F);
        // The letters and the pressed key arrive in the same frame, as from a real keyboard, so
        // the field must claim F before the page does.
        Input.Typed.AddRange("Jeff");
        Input.Keys.Add(Key.F);
        Frame();
        Input.Typed.Clear();
        Input.Keys.Clear();
        Strike(Key.Enter);
        Assert.Equal("Jeff", Me.Account.User.DisplayName);
    }

    [Fact]
    public void Whoever_opens_a_shared_link_becomes_a_friend()
    {
        Open<SocialScreen>();
        Click("Copy link");
        // The copied text is a sentence with the link as its last word.
        var link = Device.Clipboard.Split(' ')[^1];
        Publisher.Services.Link = link;
        Scenes.Add(Publisher.Services.BuildAttribution(new DeepLinkAttribution()));
        // The link is there only while the attribution is built and added. From here on, Cid's
        // friendship rests on what was remembered from it.
        Publisher.Services.Link = "";
        Frame(3);
        var guest = Enter("Cid_");
        Assert.Equal(["Cid_"], Me.Friends.Friends.Select(friend => friend.User.DisplayName));
        // This field is static and would outlive the guest's entry, so the friend must be taken
        // out of it once he is added.
        Assert.Null(SocialManager.FriendToAddOnBoot);
        Assert.Equal(Me.Account.Id, Assert.Single(guest.Friends.Friends).User.Id);
    }

    /// <summary>The link of a player with many friends only sends a request. He reads that before he shares it, and whoever opens it reads it, too.</summary>
    [Fact]
    public void A_link_promises_no_more_than_it_does()
    {
        Open<SocialScreen>();
        Assert.Contains("Or share a link. Who opens it becomes your friend.", Words());
        for (var i = 0; i < FriendLimits.MostByLink; i++) Me.Client.AddFriends([Backend.Enter($"Guest {i}").Session!.UserId], []);
        // The guests were added through the client, past the friend list. It has to be fetched
        // before the screen can know that the limit is reached.
        Do(Me.Friends.GetFriendList);
        Assert.Contains("Or share a link. Who opens it sends you a request.", Words());

        // The backend of the tests treats a link without a code in the same way.
        Me.Invitations.ForceFriendship(Ann.Id);
        Frame(8);
        Assert.Contains("Friend request sent", Words());
        Assert.Single(Ann.Friends.PendingFriendRequests);
    }

    [Fact]
    public void A_friends_link_does_as_well_as_his_name()
    {
        Open<SocialScreen>();
        Click("Copy link");
        // The whole copied sentence is given instead of a name. The link in it makes the
        // friendship at once, with nothing left to accept.
        Ann.Friends.TryAddFriend(Device.Clipboard);
        Frame();
        Assert.Equal(["Ann_"], Me.Friends.Friends.Select(friend => friend.User.DisplayName));
    }

    private List<(string Party, string Raid)> Invited { get; } = [];

    /// <summary>Clicks the button in the row or panel of this name.</summary>
    private void Click(string caption, string place) => Click(Scenes.FindAll<Button>().Single(button => button.Caption == caption && IsIn(button.Node, place)).Node);

    /// <summary>
    /// Climbs from the node itself to the root, so a button matches at any depth below the named
    /// place. Without a match, the missing parent of the root ends the search.
    /// </summary>
    private static bool IsIn(Node? node, string place) => node != null && (node.Name == place || IsIn(node.Parent, place));
}
