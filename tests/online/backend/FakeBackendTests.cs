/*
 * Lets two players befriend each other and share a squad on the FakeBackend, to pin which events
 * they hear, in which order, and which calls fail with which status. The backend hands its events
 * to a queue in place of a frame loop, so the test decides when they arrive. A second test asks
 * PartyRules whether a squad message lacks its sender rule.
 */
namespace Draskel.Online.Tests;

public class FakeBackendTests
{
    [Fact]
    public async Task Two_friends_form_a_squad()
    {
        var frame = new Queue<Action>();
        var backend = new FakeBackend(frame.Enqueue);
        var (anna, ben) = (backend.Enter("Anna"), backend.Enter("Ben"));
        var heard = new List<string>();
        anna.Notification += notice => heard.Add($"anna {notice.Code:D}");
        anna.PartyPresence += change => heard.Add($"anna +{change.Joins?.Count ?? 0} -{change.Leaves?.Count ?? 0}");
        anna.PartyLeader += leader => heard.Add($"anna led by {leader.Presence.Username}");
        ben.Notification += notice => heard.Add($"ben {notice.Code:D}");
        ben.Party += party => heard.Add($"ben sees {party.Presences.Count} led by {party.Leader.Username}");

        await anna.AddFriends([], ["BEN"]);
        await ben.AddFriends([anna.Session!.UserId], []);
        var party = await anna.CreateParty(true, 2);
        await ben.JoinParty(party.Id);
        Assert.Empty(heard);    // events wait for the next frame, answers don't
        while (frame.TryDequeue(out var news)) news();
        // Anna's request reaches Ben as -2, and his answer reaches her as -3.
        Assert.Equal(["ben -2", "anna -3", "anna +1 -0", "ben sees 2 led by ANNA"], heard);
        Assert.Equal("Ben", Assert.Single(await anna.ListFriends(0, 30)).User.DisplayName);

        // The squad was created for two, so a third player gets 409.
        var late = await Assert.ThrowsAsync<BackendException>(() => backend.Enter("Carl").JoinParty(party.Id));
        Assert.Equal(409, late.StatusCode);

        // What the real backend refuses must fail in tests, too.
        var guest = await Assert.ThrowsAsync<BackendException>(() => ben.SendPartyData(party.Id, PartyMessage.OpcodeSentCancelRaid, ""));
        // Ben isn't the leader, hence 403. Anna is, so her 400 comes from the message's number.
        var newMessage = await Assert.ThrowsAsync<BackendException>(() => anna.SendPartyData(party.Id, (PartyMessage)11, ""));
        Assert.Equal((403, 400), (guest.StatusCode, newMessage.StatusCode));
    }

    [Fact]
    public void Every_message_to_a_squad_says_who_may_send_it() => Assert.True(!PartyRules.Unmarked.Any(),
        $"Who may send {string.Join(", ", PartyRules.Unmarked)}? Write [From(…)] in front of it in online/backend/PartyMessage.cs.");
}
