using Orleans.Concurrency;

namespace Draskel.Backend;

[Reentrant, CollectionAgeLimit(Days = 7)]
public sealed class Relays(TimeProvider clock) : Grain, IRelays
{
    private static readonly TimeSpan Silence = TimeSpan.FromSeconds(3);

    /// <summary>How long a new room is remembered until its first player comes.</summary>
    private static readonly TimeSpan TimeToCome = TimeSpan.FromSeconds(60);

    private readonly Dictionary<Place, TimeSpan> _relays = [];

    /// <summary>The last two hosts that have announced a relay at each address and port.</summary>
    private readonly Dictionary<(string Address, int Port), (Guid Last, Guid Before)> _hosts = [];

    /// <summary><c>TryAgree</c>: all players of the room are sent to this relay, even if their region's own relay is back.</summary>
    private readonly Dictionary<string, (Place Relay, TimeSpan Until, bool IsAgreed)> _rooms = [];
    private Task _listening = Task.CompletedTask;

    /// <summary>A new directory first listens to the relays for a moment. Its old host may have died: if it chose another relay for a room that
    /// exists, the room's players would be separated.</summary>
    public override Task OnActivateAsync(CancellationToken cancelled)
    {
        _listening = Task.Delay(TimeSpan.FromSeconds(1.5), clock, CancellationToken.None);
        return Task.CompletedTask;
    }

    public Task<bool> Announce(Place relay, string[] rooms, Guid host)
    {
        var now = clock.SinceStart();
        _relays[relay] = now + Silence;
        // A player can open a room at another relay, too. The directory keeps the first relay of a room, so that all other players meet there.
        foreach (var room in rooms)
        {
            if (!IsKnown(room, out var known)) _rooms[room] = (relay, now + Silence, false);
            else if (known.Relay == relay) _rooms[room] = known with { Until = now + Silence };
        }

        foreach (var (room, (_, until, _)) in _rooms)
        {
            if (until < now) _rooms.Remove(room);
        }

        // True if two hosts announce a relay at this address in turn, so both are alive. A host that was restarted doesn't count: it has a new id, and its old
        // one never comes back.
        var (last, before) = _hosts.GetValueOrDefault((relay.Address, relay.Port));
        if (last != host) _hosts[(relay.Address, relay.Port)] = (host, last);
        return Task.FromResult(last != host && before == host);
    }

    public Task<bool> HasRooms()
    {
        var now = clock.SinceStart();
        return Task.FromResult(_rooms.Values.Any(room => room.Until > now));
    }

    public async Task<Place[]> List()
    {
        if (_relays.Count == 0) await _listening;
        return [.. Alive().DistinctBy(relay => relay.Region).OrderBy(relay => relay.Region, StringComparer.Ordinal)];
    }

    public async Task<Place?> Find(string room, string region, bool mayPlace, bool isAgreed)
    {
        await _listening;
        var now = clock.SinceStart();
        Place[] alive = [.. Alive()], near = [.. alive.Where(relay => relay.Region == region)];

        // The region's relay may be off: a raid far away is better than none.
        if (near.Length == 0) near = alive;
        if (IsKnown(room, out var known))
        {
            var mayStay = !isAgreed || known.IsAgreed || near.Contains(known.Relay);
            if (mayStay) return known.Relay;
        }

        if (!mayPlace || near.Length == 0) return null;

        // Chooses the relay with the fewest rooms. New rooms whose players are still on their way count as well, though the relay doesn't know of them yet.
        var best = near.MinBy(relay => _rooms.Values.Count(other => other.Relay == relay && other.Until > now));
        _rooms[room] = (best!, now + TimeToCome, isAgreed);
        return best;
    }

    private bool IsKnown(string room, out (Place Relay, TimeSpan Until, bool IsAgreed) known) =>
        _rooms.TryGetValue(room, out known) && known.Until > clock.SinceStart();

    private IEnumerable<Place> Alive() => _relays.Where(relay => relay.Value > clock.SinceStart()).Select(relay => relay.Key);
}
