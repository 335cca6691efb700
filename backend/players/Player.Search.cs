using Draskel.Lockstep;

namespace Draskel.Backend;

// The search for opponents, and the way into the room where they meet.
public sealed partial class Player
{
    private static readonly TimeSpan TimeToJoin = TimeSpan.FromSeconds(60);

    /// <summary>After a match the server doubts for this long that the player comes to the next one. Nobody is back from a raid within <c>ShortestRaid</c>, so
    /// a player who searches again before that has perhaps not played it. A player who never entered the raid is doubted for <c>LongestDoubt</c>.
    /// <para>Otherwise, a single player who searches all the time could take all other players away, one by one.</para></summary>
    private static readonly TimeSpan ShortestRaid = TimeSpan.FromMinutes(1), LongestDoubt = TimeSpan.FromMinutes(10);

    private const int LongestRoomName = 64;

    /// <summary>What the player's squad plays while he leads it. The room for that is named after him.</summary>
    private RaidPlan _plan = new("");

    /// <summary>Limits requests for a relay, since the directory of relays remembers each new room for a minute.</summary>
    private readonly TokenBucket _rooms = new(10, TimeSpan.FromMinutes(1));

    /// <summary>Limits searches for opponents, since each may need a matchmaker of its own. Even players who change their minds all the time need
    /// fewer.</summary>
    private readonly TokenBucket _searches = new(20, TimeSpan.FromMinutes(1));

    private FoundMatch? _match;
    private string _matchedTicket = "";

    /// <summary>The last search that this player has started himself. Other tickets come from his squad's leader.</summary>
    private string _ticket = "";
    private TimeSpan _matchedAt;

    /// <summary>Until when the server doubts that the player comes to a match. A guest who never joined the last match isn't doubted: he may not have been
    /// ready.</summary>
    private TimeSpan _doubtedUntil;

    /// <summary>The key with which the player's game enters relays. Null: it hasn't asked for a relay since he logged in. A game from which he logged in before has
    /// another key, and can't enter any more.</summary>
    private Guid? _game;

    private bool IsDoubtful => clock.SinceStart() < _doubtedUntil;

    public Task TellMatched(FoundMatch match, string ticket)
    {
        if (_match?.Id == match.Id) return Task.CompletedTask;
        _match = match;
        _matchedTicket = ticket;
        _matchedAt = clock.SinceStart();
        if (ticket == _ticket) _doubtedUntil = _matchedAt + LongestDoubt;
        return Tell(BackendProtocol.Event(new Matched(match.Id, ticket, match.Token, match.Wish.PlayDataId, [.. match.Users.Select(user => user.ToPresence())])));
    }

    internal async Task<PartyTicket> Run(Search request)
    {
        if (request.Query.Length > 1000 || request.Properties.Count > 20) throw Refused.Malformed;
        if (request.Properties.Values.Any(value => value is null or { Length: > 200 })) throw Refused.Malformed;
        if (request.MinCount < 2 || request.MaxCount < request.MinCount || request.MaxCount > RoomOptions.Places) throw Refused.Malformed;
        if (!_searches.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        var wish = Wish.Read(request.Query, request.Properties, request.MinCount, request.MaxCount);
        var ticket = await OwnParty(request.PartyId).Search(Id, wish, IsDoubtful);
        _ticket = ticket;
        return new(request.PartyId, ticket, connectedPlayers.IsAnybodyBeside(_squad!.Members.Length));
    }

    internal async Task Run(CancelSearch request)
    {
        if (await OwnParty(request.PartyId).CancelSearch(Id, request.Ticket) is { } match) await TellMatched(match, request.Ticket);
        if (_matchedTicket != request.Ticket) return;
        // News is held back while a request is handled. This sends it now, so that the match arrives before the refusal.
        SendHeld();
        throw new Refused(404, "Opponents have been found already.");
    }

    /// <summary>Joins a match that was found. At first only the leader's game is notified of the match. When it calls this method, the guests in his squad are
    /// notified, too. So they don't meet strangers without their leader if his game hangs.</summary>
    internal async Task<Match> Run(JoinMatch request)
    {
        var isTooLate = clock.SinceStart() - _matchedAt >= TimeToJoin;
        if (isTooLate || _match is not { } match || (match.Id, match.Token) != (request.MatchId, request.Token))
            throw new Refused(404, "This match has begun without you.");
        _doubtedUntil = _matchedAt + LongestDoubt;
        // Guests who have left the squad since then may be in another match.
        if (match.Squads[_matchedTicket] is [var leader, .. var guests] && leader.UserId == Id && _squad?.IsLedBy(Id) == true)
        {
            var present = guests.Where(guest => _squad.Has(guest.UserId));
            await Broadcast.To(present, guest => grains.GetGrain<IPlayer>(guest.UserId).TellMatched(match, _matchedTicket));
        }
        return new(match.Id, [.. match.Users.Select(user => user.ToPresence())]);
    }

    internal async Task<Region[]> Run(ListRegions request) => [.. (await Relays.List()).Select(place => place.ToRegion())];

    internal async Task<RelayAccess> Run(FindRelay request)
    {
        _game = request.Key;
        if (request.Mode.Length > RaidPlan.LongestMode) throw Refused.Malformed;
        if (SquadIn(request.Room) == null) throw new Refused(404, Relay.UnknownMatch);
        if (request.Room == Id) _plan = new(request.Mode, _squad?.Members.Length ?? 1, request.IsAlone);
        if (!_rooms.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        // The leader asks for a relay before he calls his squad. A guest who asks sooner must not choose how far away the raid is.
        var mayPlace = request.Room == Id || _squad?.IsLedBy(request.Room) != true;
        // All matched players have searched for the same region, so the region in this request doesn't count.
        var isMatch = request.Room == _match?.Id;
        var place = await Relays.Find(request.Room, isMatch ? _match!.Wish.Region : request.Region, mayPlace, isMatch)
            ?? throw new Refused(404, "There is no room for raids now. Please try again later.");
        return new(place.ToRegion(), PacketSeal.SecretOf(Id, request.Key, await key.ReadSecretOfRelays()));
    }

    private IRelays Relays => grains.GetGrain<IRelays>(0);

    public Task<Entry?> MayEnter(Guid game, string room)
    {
        ForgetIfNew();
        if (game != _game || SquadIn(room) is not { } squad) return Task.FromResult<Entry?>(null);
        var isMatch = room == _match?.Id;
        if (isMatch) _doubtedUntil = _matchedAt + ShortestRaid;
        var leader = isMatch ? _match!.Squads[squad][0].UserId : _squad?.Members[0].UserId ?? Id;
        var plan = PlanFor(room);
        return Task.FromResult<Entry?>(new(squad, _squad?.IsLedBy(room) == true, leader, isMatch, plan.Mode, plan.People, plan.IsAlone));
    }

    private RaidPlan PlanFor(string room)
    {
        if (room == _match?.Id) return new(_match.Wish.PlayDataId, _match.Users.Count());
        return room == Id ? _plan : new("");
    }

    /// <summary>The id of the player's squad in a room; in a match, its ticket. Null: he may not enter the room. A room is named after a match or the squad's
    /// leader, or begins with "private_".</summary>
    private string? SquadIn(string room)
    {
        // Returns the squad's ticket, and not its id: the squad may have changed since it was matched.
        if (room == _match?.Id) return _matchedTicket;
        var isPrivate = room.StartsWith("private_", StringComparison.Ordinal) && room.Length <= LongestRoomName;
        if (!isPrivate && _squad?.IsLedBy(room) != true) return null;
        return _squad?.Id ?? Id;
    }
}
