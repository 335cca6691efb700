using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client.Tests;

public sealed class InvitationTests : SocialTest
{
    private readonly string _version = Device.Version;
    private readonly List<string> _heard = [];

    public InvitationTests() => Ann.Notices.OnPlayInviteReceived.Subscribe(this, (party, name, raid) => _heard.Add($"{party} {name} {raid}"));

    public override void Dispose()
    {
        Device.Version = _version;
        base.Dispose();
    }

    [Theory]
    [InlineData("2.1.0", "2.1.0", null)]
    [InlineData("2.1.0", null, null)]   // a game of that age doesn't send its version
    [InlineData("2.1.0", "2.0.9", "Your friend is using an outdated version of the game!")]
    [InlineData("2.1.0", "2.2", "You are using an outdated version of the game!")]
    public void An_invitation_counts_only_between_equal_versions(string mine, string? theirs, string? problem)
    {
        Device.Version = mine;
        var content = new Dictionary<string, string> { ["partyId"] = "squad", ["username"] = "Bob_", ["playID"] = "apo" };
        if (theirs != null) content["version"] = theirs;
        Await(Ann.Invitations.Receive(new(NotificationCode.PlayInvitation, Bob.Id, JsonSerializer.Serialize(content))));
        Assert.Equal(problem == null ? ["squad Bob_ apo"] : [], _heard);
        Assert.Contains(problem ?? "Bob_ has invited you to play!", Dialog);
        Assert.Equal(problem == null ? ("squad", Bob.Id) : (null, ""), (Ann.Invitations.LastPartyId, Ann.Invitations.LastInviterId));
    }

    [Theory]
    [InlineData("")]
    [InlineData("[]")]
    [InlineData("""{ "partyId": 7 }""")]
    [InlineData("""{ "partyId": "squad" }""")]
    public void What_is_no_invitation_is_left_alone(string content)
    {
        Await(Ann.Invitations.Receive(new(NotificationCode.PlayInvitation, Bob.Id, content)));
        Assert.Equal((0, null), (_heard.Count, Dialog));
    }

    [Fact]
    public void In_a_raid_nothing_covers_the_screen_and_the_question_waits_at_home()
    {
        ((Game)Ann.Game).IsAtHome = false;
        Bob.Game.Raids.SetCurrentPlayData("apo");
        Assert.True(Await(Bob.Invitations.Invite(Ann.Id)));
        Frame();
        Assert.Equal([$"{Bob.Squad.Current!.Id} Bob_ apo"], _heard);
        Assert.Null(Dialog);

        ((Game)Ann.Game).IsAtHome = true;
        Do(Ann.Invitations.ComeHome);
        Assert.Contains("Bob_ has invited you to play!", Dialog);

        // The next raid begins before the player has answered.
        Ui.HideAll();
        Do(Ann.Invitations.ComeHome);
        Frame(32);
        Click("DECLINE");
        Do(Ann.Invitations.ComeHome);
        Assert.Null(Dialog);
    }

    /// <summary>Two friends invite the player. The second question waits for the answer to the first: otherwise, he could join a friend whose name he hasn't
    /// read.</summary>
    [Theory]
    [InlineData("JOIN!", "Ann_ Bob_")]
    [InlineData("DECLINE", "Ann_")]
    public void A_second_friend_waits_until_the_first_is_answered(string answer, string squad)
    {
        var late = Enter("Cleo");
        Do(() => Bob.Invitations.InviteToSquad(Ann.Id));
        Do(() => late.Invitations.InviteToSquad(Ann.Id));
        Assert.Contains("Bob_ has invited you to play!", Dialog);

        // The dialog has only just opened, so the first click doesn't count: the player may have meant a button that was in the same place before. He could
        // leave his squad by such a click.
        Click(answer);
        Frame(64);
        Assert.Contains("Bob_ has invited you to play!", Dialog);
        Assert.Single(Ann.Squad.Members);
        Click(answer);
        Frame(64);
        Assert.Equal(squad, string.Join(' ', Ann.Squad.Members.Select(static member => member.DisplayName).Order()));

        // A player who has just joined a squad isn't called away from it.
        if (answer == "JOIN!") Assert.Null(Dialog);
        else Assert.Contains("Cleo has invited you to play!", Dialog);
    }

    /// <summary>An invitation would take the player away from a teammate, so he has to choose "JOIN!" before a key presses it. Otherwise, the keys that lead
    /// through the pages after a raid could take him out of his squad.</summary>
    [Fact]
    public void Who_would_leave_a_mate_reads_it_and_has_to_choose_that_before_a_key_does_it()
    {
        Meet();

        // The player uses the keys, so the focus ring is there already.
        Open<SocialScreen>();
        Strike(Key.Down);
        var late = Enter("Cleo");
        Do(() => late.Invitations.InviteToSquad(Ann.Id));
        Frame(64);
        foreach (var key in (Key[])[Key.F, Key.Enter, Key.F]) Strike(key);
        Assert.Contains("Cleo has invited you to play! You would leave Bob_.", Dialog);
        for (var i = 0; i < 2; i++) Strike(Key.Right);
        Strike(Key.Enter);
        Frame(64);
        Assert.Equal((null, "Ann_ Cleo"), (Dialog, string.Join(' ', Ann.Squad.Members.Select(static member => member.DisplayName).Order())));
    }

    /// <summary>When the player reads Cleo's invitation, he is alone. Before he accepts it, Bob joins his squad. The player is asked again, since he would
    /// leave Bob now.</summary>
    [Fact]
    public void Who_finds_a_mate_while_he_is_asked_is_asked_again()
    {
        var late = Enter("Cleo");
        Do(() => late.Invitations.InviteToSquad(Ann.Id));
        Do(() => Bob.Squad.JoinSquad(Ann.Squad.Current!.Id));
        Frame(64);
        Strike(Key.F);
        Frame(64);
        Assert.Contains("Cleo has invited you to play! You would leave Bob_.", Dialog);
        Assert.NotNull(Ann.Squad.GetSquadMember(Bob.Id));
    }

    /// <summary>Two friends invite each other, and one of them accepts. The other must not go on reading that he is invited by his own mate.</summary>
    [Fact]
    public void Who_is_joined_by_the_friend_who_has_invited_him_is_asked_about_the_next()
    {
        Do(() => Bob.Invitations.InviteToSquad(Ann.Id));
        var late = Enter("Cleo");
        Do(() => late.Invitations.InviteToSquad(Ann.Id));
        Assert.Contains("Bob_ has invited you to play!", Dialog);
        Do(() => Bob.Squad.JoinSquad(Ann.Squad.Current!.Id));
        Frame(64);
        Assert.Contains("Cleo has invited you to play! You would leave Bob_.", Dialog);
    }

    /// <summary>The friend presses "Invite" once more just as the player joins him. The player isn't asked whether he wants to come to a squad in which he is
    /// already, or will be in a moment.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_invited_again_while_he_joins_isn_t_asked_again(bool isOnHisWay)
    {
        Do(() => Bob.Invitations.InviteToSquad(Ann.Id));
        Ui.HideAll();
        Accept(Ann, isOnHisWay ? 1 : 8);
        Assert.Equal(isOnHisWay ? 1 : 2, Ann.Squad.Members.Count);
        Ann.Invitations.OnPlayInviteNotification(Bob.Squad.Current!.Id, "Bob_", "apo", Bob.Id);
        Frame(64);
        Assert.Equal((null, 2), (Dialog, Ann.Squad.Members.Count));
    }

    /// <summary>A friend has invited the player during a raid, and is offline when it ends. The player isn't asked: he could only get the answer "This squad no
    /// longer exists".</summary>
    [Fact]
    public void Who_was_invited_in_a_raid_by_a_friend_who_has_gone_isn_t_asked_any_more()
    {
        Do(() => Ann.Friends.TryAddFriend("Bob_"));
        Do(() => Bob.Friends.TryAddFriend("Ann_"));
        ((Game)Ann.Game).IsAtHome = false;
        Bob.Game.Raids.SetCurrentPlayData("apo");
        Assert.True(Await(Bob.Invitations.Invite(Ann.Id)));
        Await(Bob.Socket.Close());
        Frame();
        ((Game)Ann.Game).IsAtHome = true;
        Do(Ann.Invitations.ComeHome);
        Assert.Null(Dialog);
    }

    /// <summary>The player is away from his computer when a friend invites him. The friend's connection breaks for a moment, and later the friend leaves.</summary>
    [Fact]
    public void Who_comes_back_to_his_computer_is_only_asked_about_friends_who_still_wait()
    {
        Do(() => Ann.Friends.TryAddFriend("Bob_"));
        Do(() => Bob.Friends.TryAddFriend("Ann_"));
        Do(() => Bob.Invitations.InviteToSquad(Ann.Id));
        var line = (FakeClient)Bob.Client;
        line.Dispose();
        Pass(5);
        Do(() => line.Open(line.Session!, true, TimeSpan.Zero, "en"));
        Pass(20);
        Assert.Contains("Bob_ has invited you to play!", Dialog);

        line.Dispose();
        Pass(20);
        Assert.Null(Dialog);
    }

    [Fact]
    public void What_is_told_at_home_is_read_before_the_question_comes()
    {
        ((Game)Ann.Game).IsAtHome = false;
        Bob.Game.Raids.SetCurrentPlayData("apo");
        Assert.True(Await(Bob.Invitations.Invite(Ann.Id)));
        Frame();
        ((Game)Ann.Game).IsAtHome = true;
        DialogScreen.Show(DialogScreen.DialogType.Error, "You came too late", "", static () => { }, null);
        Do(Ann.Invitations.ComeHome);
        Assert.Contains("You came too late", Dialog);
        Frame(30);
        Click("OK!");
        Frame(8);
        Assert.Contains("Bob_ has invited you to play!", Dialog);
    }

    /// <summary>Each new dialog costs time: a thousand of them in one frame would stop the game.</summary>
    [Fact]
    public void A_friend_who_asks_again_and_again_asks_one_question()
    {
        var shown = 0;
        Log.Written.Subscribe(this, Count);
        for (var i = 0; i < 3; i++) Ann.Invitations.OnPlayInviteNotification($"squad {i}", "Bob_", "apo", Bob.Id);
        Log.Written.Unsubscribe(Count);
        Assert.Equal((1, "squad 2"), (shown, Ann.Invitations.LastPartyId));
        Assert.Equal("squad 2 Bob_ apo", _heard[^1]);

        void Count(LogLine line) => shown += line.Text.StartsWith("Showing dialog", StringComparison.Ordinal) ? 1 : 0;
    }

    [Fact]
    public void Without_a_raid_nobody_is_invited_to_one()
    {
        Assert.False(Await(Bob.Invitations.Invite(Ann.Id)));
        Assert.Empty(((FakeClient)Bob.Client).Calls);
    }
}
