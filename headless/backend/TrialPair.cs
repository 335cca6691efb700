using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>Two players who become friends and end the friendship, and join and leave each other's squad.</summary>
internal sealed class TrialPair(TrialPlayer leader, TrialPlayer guest)
{
    /// <summary>The leader invites the guest at most this often, since the server limits how often a player may invite the same friend. After the last
    /// invitation the two stay in one squad.</summary>
    private const int MostMeetings = 5;

    private bool _areFriends, _isInDoubt;
    private int _meetings;

    /// <summary>Whether both are in one squad: confirmed by the server, with no change under way.</summary>
    public bool AreTogether { get; private set; }

    public bool SeeEachOther => leader.Sees(guest) && guest.Sees(leader);
    public int Confirmed { get; private set; }

    /// <summary>Makes the two players friends, or ends their friendship. It does nothing while they share a squad: if the server is killed and forgets the
    /// squad, only friends can found it again.</summary>
    public async Task ChangeFriendship()
    {
        if (AreTogether) return;
        _isInDoubt = true;
        if (_areFriends) await leader.Client.DeleteFriends(guest.Id);
        else
        {
            await guest.Client.AddFriends([], [leader.Name]);
            await leader.Client.AddFriends([guest.Id], []);
        }

        _areFriends = !_areFriends;
        _isInDoubt = false;
        Confirmed++;
    }

    public async Task ChangeSquad()
    {
        var wereTogether = AreTogether;
        if (wereTogether ? _meetings == MostMeetings : _isInDoubt || !_areFriends) return;
        AreTogether = false;
        if (wereTogether) await guest.FoundSquad();
        else
        {
            var invitation = $$"""{"playerId":"{{guest.Id}}","partyId":"{{leader.SquadId}}","version":""}""";
            await leader.Client.Call(Procedure.RpcInvitePlayerToParty, invitation);
            await guest.Socket.JoinParty(leader.SquadId, again: true);
        }

        AreTogether = !wereTogether;
        if (AreTogether) _meetings++;
        Confirmed++;
    }

    /// <summary>Returns how many confirmed changes the server has lost. The server's present data counts as right from then on.</summary>
    public async Task<int> CountMissing()
    {
        var areFriends = (await leader.Client.ListFriends(0, 30)).Any(friend => friend.User.Id == guest.Id);
        var areAlike = areFriends == (await guest.Client.ListFriends(0, 30)).Any(friend => friend.User.Id == leader.Id);
        var missing = areAlike && (_isInDoubt || areFriends == _areFriends) ? 0 : 1;
        _areFriends = areFriends;
        _isInDoubt = false;
        return missing;
    }
}
