using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

// The way into a room: which players may enter, which still wait outside, and which have come too late or don't play.
public sealed partial class Relay
{
    /// <summary>Shown to a player who comes to a room that lets nobody in any more.</summary>
    public const string BegunWithout = "The raid has begun without you.";

    /// <summary>Shown to a player who wasn't matched for the room, and isn't in the squad that meets there.</summary>
    public const string UnknownMatch = "The server knows nothing of this match. Search again.";

    /// <summary>Shown to a player whose game has other rules than the relay. His game would compute another raid from the same inputs.</summary>
    public const string OtherRules = "This server plays by other rules than your game" + OneIsOlder;

    /// <summary>The end of a sentence that says whose game has other rules than the relay.</summary>
    public const string OneIsOlder = ": one of the two is older, or has other data. Update both, or choose another server.";

    private const string IsOver = "This raid is over.";

    /// <summary>How long a connection may be in no room. One that takes longer isn't a player's.</summary>
    private static readonly TimeSpan TimeToJoin = TimeSpan.FromSeconds(30);

    /// <summary>How long a guest waits for his squad's leader. Then he is refused.</summary>
    private static readonly TimeSpan TimeToLead = TimeSpan.FromSeconds(20);

    /// <summary>How long a new member has to begin to play. Then the relay ends his connection, and his squad can use his place.</summary>
    private static readonly TimeSpan TimeToPlay = TimeSpan.FromSeconds(60);

    private readonly List<(NetPeer Peer, RoomOptions Wanted, bool IsReturn, Task<Pass?> Pass)> _asked = [];

    /// <summary>Guests who have come before the leader of their squad. <c>Why</c>: what they read if he doesn't come.</summary>
    private readonly List<(NetPeer Peer, RoomOptions Wanted, TimeSpan Since, string Why)> _early = [];

    /// <summary>Members who have come into a room, and don't play yet.</summary>
    private readonly List<(RelayMember Member, TimeSpan Since)> _newcomers = [];

    private readonly PlayerFateStore _fates = new();

    private void RefuseWaitingGuests(TimeSpan now)
    {
        while (_early is [var (peer, _, since, why), ..] && now - since > TimeToLead)
        {
            _early.RemoveAt(0);
            var member = (RelayMember)peer.Tag;
            member.IsAsking = false;
            member.IsEarly = false;
            Refuse(peer, why);
        }
    }

    private void DropStrangers(TimeSpan now)
    {
        foreach (var connection in _connections.Outside.TakeOlder(now - TimeToJoin)) connection.Member?.Kick("It has joined no room.");
    }

    private void DropIdlers(TimeSpan now)
    {
        _newcomers.RemoveAll(static newcomer => newcomer.Member.Session is { IsAtWork: true, Slot.HasAppeared: true });
        while (_newcomers is [var (member, since), ..] && now - since > TimeToPlay)
        {
            _newcomers.RemoveAt(0);
            Drop(member, "It hasn't begun to play.");
        }
    }

    private void Welcome(NetPeer peer)
    {
        _out.Begin((MessageKind)RoomMessage.Welcome);
        foreach (var region in _regions) _out.Text(region.Code).Text(region.Address).Short(region.Port);
        peer.Send(_out.Written, MessageChannel.Reliable);
    }

    private void Ask(NetPeer peer, RelayMember member, MessageReader message)
    {
        if (!member.MayAsk(Now))
        {
            member.Kick("It asks for rooms all the time.");
            return;
        }

        if (message.Kind == (MessageKind)RoomMessage.Here)
        {
            Welcome(peer);
            return;
        }

        if (message.Kind == (MessageKind)RoomMessage.AskAfter)
        {
            TellFate(member, message);
            return;
        }

        var isReturn = message.Kind == (MessageKind)RoomMessage.Rejoin;
        if (!isReturn && message.Kind != (MessageKind)RoomMessage.JoinOrCreate) return;
        if (member.IsAsking || RoomOptions.Read(ref message) is not { } wanted) return;
        member.Rules = message.Long();

        // For a player who comes back, the server isn't asked again whether he may enter: it was asked when he first came.
        member.IsAsking = true;
        _asked.Add((peer, wanted, isReturn, isReturn ? Task.FromResult<Pass?>(Pass.Unchecked) : AskForPass(member, wanted.Name)));
    }

    private void TellFate(RelayMember member, MessageReader message)
    {
        if (RoomOptions.Read(ref message) == null) return;
        var raid = message.Text();
        var staysAway = message.Byte() != 0;
        if (staysAway && Find() is { } last) Leave(last, member.UserId, mayReturn: false);
        var fate = _fates.Of(raid, member.Secret);
        var seconds = 0;
        if (fate == null && Find() is { Session: var session })
        {
            fate = session.FateOf(member.UserId);
            seconds = session.SecondsUntilEnd(member.UserId);
        }

        member.Send(_out.Begin((MessageKind)RoomMessage.Fate).Byte(seconds).Bytes(fate ?? []).Written, MessageChannel.Reliable);

        // Finds the room by its raid's name: the player may be in another room of the same name by now.
        Room? Find() => _rooms.Find(room => room.Raid == raid && room.Knows(member));
    }

    /// <summary>Takes a player out of a room because he has gone elsewhere. His connection to the room ends as if it had broken. Without this, the relay would
    /// notice a dead connection only later, and his character would stand in the raid until then.
    /// <para><c>mayReturn</c>: the room keeps his place, but only if he still had a connection there. If every room kept it, any number of earlier raids would
    /// wait for him.</para></summary>
    private void Leave(Room room, string userId, bool mayReturn)
    {
        var member = room.LineOf(userId);
        if (member != null)
        {
            room.Session.Lose(member.Session!);
            member.Forget();
            member.Kick(why: null);
        }

        if (member == null || !mayReturn) room.Session.GiveUp(userId);
        CloseIfEmpty(room);
    }

    private async Task<Pass?> AskForPass(RelayMember member, string room)
    {
        try
        {
            return await _mayEnter(member.UserId, member.Key, room).ConfigureAwait(false);
        }
        catch (Exception error)
        {
            ThrottledLog.Write($"Nobody could say who may enter a raid: {error.Message}");
            return null;
        }
    }

    private void LetIn()
    {
        for (var i = 0; i < _asked.Count; i++)
        {
            var (peer, wanted, isReturn, pass) = _asked[i];
            if (!pass.IsCompleted || !_rules.IsCompleted) continue;
            _asked.RemoveAt(i--);
            var member = (RelayMember)peer.Tag;
            if (_connections.Outside.Contains(member.Connection)) Guard(peer, () => LetIn(peer, member, wanted, isReturn, pass.Result));
        }
    }

    // The player  | there is an open room | its raid has gone on for too long                              | there is no room
    // a guest     | joins it              | is too late, or waits for a leader whose connection has broken | waits for his leader
    // was matched | joins it              | is too late                                                    | makes it
    // any other   | joins it              | makes another one                                              | makes it
    private void LetIn(NetPeer peer, RelayMember member, RoomOptions wanted, bool isReturn, Pass? pass)
    {
        var address = (member.Version, wanted.Name);
        var room = _rooms.FindLast(room => room.Address == address && (isReturn ? room.Knows(member) : room.IsFor(member)));
        var isGuest = pass is { IsLed: true } && member.UserId != wanted.Name;
        member.IsAsking = false;
        if (pass == null) Refuse(peer, UnknownMatch);
        else if (member.Rules != _rules.Result.Hash)
        {
            ThrottledLog.Write("A player was refused: his game, or the server that sent him, has other data than this relay. Update all of them, and start them anew.");
            Refuse(peer, OtherRules);
        }
        else if (isReturn && room?.Session.SlotOf(member.UserId) is not { IsTaken: true }) Refuse(peer, IsOver);
        else if (isReturn || room is { Session.IsOpen: true }) Join(peer, member, wanted, room, pass);
        else if (room != null && (isGuest ? room.LineOf(wanted.Name) != null : pass.IsMatch)) Refuse(peer, BegunWithout);
        else if (IsFullFor(address, NetworkOf(member)))
        {
            ThrottledLog.Write($"The relay is full: it can't carry one more raid from {NetworkOf(member)}.");
            Refuse(peer, Full);
            if (member.UserId == wanted.Name) LetFollow(wanted.Name);
        }
        else if (isGuest)
        {
            member.IsAsking = true;
            member.IsEarly = true;
            _early.Add((peer, wanted, Now, room != null ? BegunWithout : "Your squad's leader hasn't come."));
        }
        else Join(peer, member, wanted, room: null, pass);
    }

    /// <summary>Puts a player into a room. <c>room</c>: null to make a new one.</summary>
    private void Join(NetPeer peer, RelayMember member, RoomOptions wanted, Room? room, Pass pass)
    {
        var isNew = room == null;
        room ??= new Room(member.Version, wanted with { MaxPlayers = RoomOptions.Places }, Seeds.Next((member.Version, wanted.Name), Now),
            _rules.Result with { Log = ThrottledLog.Write }, NetworkOf(member), Stepping);
        if (room.Enter(member, pass) is { } refusal)
        {
            Refuse(peer, refusal);
            return;
        }

        if (isNew)
        {
            // A leader who takes his squad into another raid doesn't come back to the last one.
            if (member.UserId == wanted.Name)
            {
                var earlier = _rooms.FindAll(last => last.Address == room.Address && last.Knows(member));
                earlier.ForEach(last => Leave(last, member.UserId, mayReturn: false));
            }

            _rooms.Add(room);
            room.Session.Ended = (slot, fate) => _fates.Keep(room.Raid, slot.Secret, fate, Now);
            ListRooms();
        }

        _connections.Outside.Remove(member.Connection);

        // A player is in one raid at a time, so he leaves all others. This needs a server that confirms which player he is. Otherwise, another player could use
        // his id to end his raids.
        if (member.Session!.Slot.Pass.IsChecked)
            _rooms.FindAll(last => last != room).ForEach(last => Leave(last, member.UserId, mayReturn: true));

        // Only a player who is new to the raid has to begin to play in time. A player who comes back keeps his place, however long his machine takes.
        if (member.Session.Slot.HeardAt == 0) _newcomers.Add((member, Now));
        _out.Begin((MessageKind)RoomMessage.Joined).Byte(isNew ? 1 : 0).Short(room.Entries);
        room.Options.Write(_out);
        peer.Send(_out.Text(room.Raid).Written, MessageChannel.Reliable);
        if (member.UserId == wanted.Name) LetFollow(wanted.Name);
    }

    /// <summary>Lets in the guests who have waited for this leader. The server is asked again, since he may have sent some of them away while they waited.</summary>
    private void LetFollow(string leader)
    {
        foreach (var (peer, wanted, _, _) in _early.Where(early => early.Wanted.Name == leader))
        {
            var member = (RelayMember)peer.Tag;
            member.IsEarly = false;
            _asked.Add((peer, wanted, false, AskForPass(member, leader)));
        }

        _early.RemoveAll(early => early.Wanted.Name == leader);
    }

    private void Refuse(NetPeer peer, string why) =>
        peer.Send(_out.Begin((MessageKind)RoomMessage.JoinRefused).Text(why).Written, MessageChannel.Reliable);
}
