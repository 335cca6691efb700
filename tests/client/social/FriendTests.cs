using Draskel.Online;

namespace Draskel.Client.Tests;

public sealed class FriendTests : SocialTest
{
    private readonly List<string> _heard = [];

    private static string[] Names(IEnumerable<FriendEntry> entries) => [.. entries.Select(entry => entry.User.DisplayName)];

    private void Befriend()
    {
        Ann.Friends.TryAddFriend(" bob_ ");
        Frame();
        Bob.Friends.AcceptFriendRequest(Ann.Id);
        Frame();
    }

    [Fact]
    public void A_request_by_name_makes_friends_when_the_other_accepts()
    {
        Bob.Notices.OnFriendRequestReceived.Subscribe(this, id => _heard.Add($"{id} asks"));
        Ann.Notices.OnRemoteFriendRequestAccepted.Subscribe(this, id => _heard.Add($"{id} accepts"));
        Ann.Friends.TryAddFriend("bob_");
        Frame();
        Assert.Equal(["Ann_"], Names(Bob.Friends.PendingFriendRequests));
        Assert.Empty(Ann.Friends.Friends);

        Bob.Friends.AcceptFriendRequest(Ann.Id);
        Frame();
        Assert.Empty(Bob.Friends.PendingFriendRequests);
        Assert.Equal(["Bob_"], Names(Ann.Friends.OnlineFriends));
        Assert.Equal([$"{Ann.Id} asks", $"{Bob.Id} accepts"], _heard);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]   // Bob hasn't heard of Ann's request when he asks himself
    public void Two_who_ask_each_other_by_name_are_friends_at_once(bool isSameMoment)
    {
        Ann.Friends.TryAddFriend("bob_");
        if (!isSameMoment) Frame();
        Bob.Friends.TryAddFriend("ann_");
        Frame(4);
        Assert.Empty(Bob.Friends.PendingFriendRequests);
        Assert.Empty(Ann.Friends.PendingFriendRequests);
        Assert.Equal(["Ann_"], Names(Bob.Friends.OnlineFriends));
        Assert.Equal(["Bob_"], Names(Ann.Friends.OnlineFriends));
    }

    /// <summary>Everybody can read a player's id and write a link with it. So only a link that also has the player's code makes friends at once.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_players_link_makes_friends_and_one_without_his_code_only_asks(bool hasCode)
    {
        Ann.Invitations.ShareInviteLink();
        var link = Device.Clipboard!;
        Do(() => Bob.Friends.TryAddFriend(hasCode ? link : link[..link.LastIndexOf('.')]));
        Assert.Equal(hasCode ? ["Bob_"] : [], Names(Ann.Friends.Friends));
        Assert.Equal(hasCode ? [] : ["Bob_"], Names(Ann.Friends.PendingFriendRequests));
    }

    /// <summary>A player's old link no longer makes friends at once after he has ended a friendship: the former friend may have passed it on.</summary>
    [Fact]
    public void Whoever_has_ended_a_friendship_shares_another_link()
    {
        Befriend();
        Ann.Invitations.ShareInviteLink();
        var old = Device.Clipboard!;
        Do(() => Ann.Friends.RemoveFriend(Ann.Friends.Friends[0]));
        Do(() => Bob.Friends.TryAddFriend(old));
        Assert.Equal((0, 1), (Ann.Friends.Friends.Count, Ann.Friends.PendingFriendRequests.Count));
        Ann.Invitations.ShareInviteLink();
        Do(() => Bob.Friends.TryAddFriend(Device.Clipboard!));
        Assert.Equal(["Bob_"], Names(Ann.Friends.Friends));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(8)]
    public void A_request_that_was_taken_back_is_none(int framesBetween)
    {
        Bob.Notices.OnFriendRequestReceived.Subscribe(this, _heard.Add);
        Ann.Friends.TryAddFriend("bob_");
        Frame(framesBetween);
        Ann.Client.DeleteFriends(Bob.Id);
        Frame(8);
        Assert.Equal((framesBetween > 0 ? 1 : 0, false), (_heard.Count, Bob.Friends.IsAskedBy(Ann.Id)));
    }

    /// <summary>A friend goes offline while the player's connection is lost. The server keeps no such news for the player, so his game has to ask
    /// again.</summary>
    [Fact]
    public void Whose_line_was_lost_knows_who_has_gone_meanwhile()
    {
        Befriend();
        var connection = (FakeClient)Ann.Client;
        connection.Lose(forGood: false);
        Bob.Client.Dispose();
        connection.Reconnect();
        Frame(8);
        Assert.Equal((1, 0), (Ann.Friends.Friends.Count, Ann.Friends.OnlineFriends.Count));
    }

    [Fact]
    public void A_new_friend_who_goes_before_he_is_followed_is_offline()
    {
        Ann.Friends.TryAddFriend("bob_");
        Frame();
        Bob.Friends.AcceptFriendRequest(Ann.Id);
        var (beforeList, beforeFollowing) = (new TaskCompletionSource(), new TaskCompletionSource());
        Backend.Silence = beforeList.Task;
        Frame();
        Backend.Silence = beforeFollowing.Task;
        beforeList.SetResult();
        Frame();
        Bob.Client.Dispose();
        Backend.Silence = Task.CompletedTask;
        beforeFollowing.SetResult();
        Frame(8);
        Assert.Equal((1, 0), (Ann.Friends.Friends.Count, Ann.Friends.OnlineFriends.Count));
    }

    [Fact]
    public void Whose_answer_to_a_friend_is_lost_with_the_line_can_give_it_again()
    {
        Ann.Friends.TryAddFriend("bob_");
        Frame();
        Backend.Failures["AddFriends"] = new BackendUnreachableException("The server doesn't answer.");
        var lost = Bob.Friends.AcceptFriendRequest(Ann.Id);
        Frame();
        Assert.True(lost.IsCompletedSuccessfully);

        Backend.Failures.Clear();
        Do(() => Bob.Friends.AcceptFriendRequest(Ann.Id));
        Assert.Equal(["Ann_"], Names(Bob.Friends.OnlineFriends));
    }

    /// <summary>The request to follow a friend's status has failed. It is repeated when the friends are read again: the friend must not count as followed
    /// already.</summary>
    [Fact]
    public void A_friend_whom_the_line_was_too_bad_to_follow_is_followed_when_friends_are_read_again()
    {
        Backend.Failures["Follow"] = new BackendUnreachableException("The connection to the server broke.");
        Befriend();
        Backend.Failures.Clear();
        Faults();
        Do(Ann.Friends.GetFriendList);
        Do(() => Bob.TrySetStatus(SocialManager.PlayerStatusCode.InRaid));
        Assert.Equal(SocialManager.PlayerStatusCode.InRaid, Ann.Friends.StatusOf(Bob.Id));
    }

    [Fact]
    public void Who_has_ended_a_friendship_is_no_friend_online_to_the_other()
    {
        Befriend();
        Assert.Equal(["Ann_"], Names(Bob.Friends.OnlineFriends));
        Bob.Notices.OnFriendshipsChanged.Subscribe(this, () => _heard.Add($"{Bob.Friends.Friends.Count} friends"));
        Do(() => Ann.Friends.RemoveFriend(Ann.Friends.Friends[0]));
        Assert.Empty(Ann.Friends.OnlineFriends);
        Assert.Equal(["0 friends"], _heard);
    }

    [Fact]
    public void A_new_name_reaches_friends_and_squad_at_once()
    {
        Befriend();
        Meet();
        Bob.Notices.OnSquadChanged.Subscribe(this, () => _heard.Add(Bob.Squad.GetSquadMember(Ann.Id)!.DisplayName));
        Do(() => Ann.TrySetUsername("Anna B"));
        Assert.Equal(["Anna B"], _heard);
        Assert.Equal(["Anna B"], Names(Bob.Friends.OnlineFriends));
    }

    [Fact]
    public void A_mate_is_known_to_be_in_a_raid_also_when_the_server_does_not_tell_his_name()
    {
        Meet();
        Backend.Failures["ReadUsers"] = new BackendUnreachableException("No answer.");
        Do(() => Ann.TrySetStatus(SocialManager.PlayerStatusCode.InRaid));
        Assert.Equal(SocialManager.PlayerStatusCode.InRaid, Bob.Squad.GetSquadMember(Ann.Id)!.Status);
    }

    [Fact]
    public void A_friend_is_seen_to_come_to_change_and_to_leave()
    {
        Befriend();
        Ann.Notices.OnFriendOnline.Subscribe(this, friend => _heard.Add($"{friend.User.DisplayName} comes"));
        Ann.Notices.OnUserStatusChanged.Subscribe(this, (_, status) => _heard.Add($"{status}"));
        Ann.Notices.OnFriendOffline.Subscribe(this, friend => _heard.Add($"{friend.User.DisplayName} leaves"));
        Bob.TrySetStatus(SocialManager.PlayerStatusCode.InRaid);
        Frame();
        Bob.Socket.Close();
        Frame();
        var again = Enter("Bob_");
        Frame();
        Assert.Equal(["InRaid", "Bob_ leaves", "Bob_ comes", "Offline", "Online"], _heard);
        Assert.Equal(Bob.Id, again.Id);
    }
}
