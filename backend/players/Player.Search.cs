using Draskel.Lockstep;

namespace Draskel.Backend;

// How he finds opponents, and gets into the room where they meet.
public sealed partial class Player
{
    private static readonly TimeSpan TimeToJoin = TimeSpan.FromSeconds(60);

    /// Nobody is back from a raid so soon: whoever searches again may not have come to it, nor come to the next. One who searches all the time
    /// would take everybody else away, one by one. And whoever is known not to have come is doubted for longer.
    private static readonly TimeSpan ShortestRaid = TimeSpan.FromMinutes(1), LongestDoubt = TimeSpan.FromMinutes(10);

    private const int LongestRoomName = 64;

    /// What his squad plays in the room that is named after him.
    private RaidPlan _plan = new("");

    /// The directory remembers each for a minute.
    private readonly TokenBucket _rooms = new(10, TimeSpan.FromMinutes(1));

    /// Each may look for something that nobody else wants. Players who change their minds all the time need fewer.
    private readonly TokenBucket _searches = new(20, TimeSpan.FromMinutes(1));

    private FoundMatch? _match;
    private string _matchedTicket = "";

    /// His own last search. Others are his leader's.
    private string _ticket = "";
    private TimeSpan _matchedAt;

    /// Until then he may not come to his next match either. A guest who stays at home has let nobody down: he may not have been ready.
    private TimeSpan _doubtedUntil;

    /// With which he goes to relays. None: he hasn't asked for one since he logged in. Whoever logs in elsewhere leaves this one behind.
    private Guid? _game;

    private bool IsDoubtful => clock.SinceStart() < _doubtedUntil;

    public Task TellMatched(FoundMatch match, string ticket)
    {
        if (_match?.Id == match.Id) return Task.CompletedTask;
        (_match, _matchedTicket, _matchedAt) = (match, ticket, clock.SinceStart());
        if (ticket == _ticket) _doubtedUntil = _matchedAt + LongestDoubt;
        return Tell(Wire.Event(new Matched(match.Id, ticket, match.Token, match.Wish.PlayDataID, [.. match.Users.Select(user => user.ToPresence())])));
    }

    internal async Task<PartyTicket> Run(Search request)
    {
        if (request.Query.Length > 1000 || request.Properties.Count > 20 || request.Properties.Values.Any(value => value is null or { Length: > 200 }) ||
            request.MinCount < 2 || request.MaxCount < request.MinCount || request.MaxCount > RoomOptions.Places) throw Refused.Malformed;
        if (!_searches.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        var wish = Wish.Read(request.Query, request.Properties, request.MinCount, request.MaxCount);
        var ticket = await OwnParty(request.PartyId).Search(Id, wish, IsDoubtful);
        _ticket = ticket;
        return new(request.PartyId, ticket, crowd.IsAnybodyBeside(_squad!.Members.Length));
    }

    internal async Task Run(CancelSearch request)
    {
        if (await OwnParty(request.PartyId).CancelSearch(Id, request.Ticket) is { } match) await TellMatched(match, request.Ticket);
        if (_matchedTicket != request.Ticket) return;
        // He must hear of the match before he hears that he was too late, though other news wait for the answer.
        SendHeld();
        throw new Refused(404, "Opponents have been found already.");
    }

    /// The leader's game hears of opponents first. As long as it hangs nobody calls her squad, who would meet strangers without her.
    internal async Task<Match> Run(JoinMatch request)
    {
        if (_match is not { } match || (match.Id, match.Token) != (request.MatchId, request.Token) || clock.SinceStart() - _matchedAt >= TimeToJoin)
            throw new Refused(404, "This match has begun without you.");
        _doubtedUntil = _matchedAt + LongestDoubt;
        // Whoever has left her may be in another match by now.
        if (match.Squads[_matchedTicket] is [var leader, .. var guests] && leader.UserId == Id && _squad?.IsLedBy(Id) == true)
            await Broadcast.To(guests.Where(guest => _squad.Has(guest.UserId)), guest => grains.GetGrain<IPlayer>(guest.UserId).TellMatched(match, _matchedTicket));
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
        // A leader asks before he calls his squad. Whoever asks sooner would choose how far away the raid is.
        var mayPlace = request.Room == Id || _squad?.IsLedBy(request.Room) != true;
        // All who were matched have searched for the same region, whatever the first of them says now.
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
        var plan = isMatch ? new(_match!.Wish.PlayDataID, _match.Users.Count()) : room == Id ? _plan : new("");
        return Task.FromResult<Entry?>(new(squad, _squad?.IsLedBy(room) == true, leader, isMatch, plan.Mode, plan.People, plan.IsAlone));
    }

    /// Rooms are named after a match, after the leader who has called his squad, or anything behind "private_".
    private string? SquadIn(string room)
    {
        // The squad may have changed since it was matched.
        if (room == _match?.Id) return _matchedTicket;
        var isPrivate = room.StartsWith("private_", StringComparison.Ordinal) && room.Length <= LongestRoomName;
        return isPrivate || _squad?.IsLedBy(room) == true ? _squad?.Id ?? Id : null;
    }
}
