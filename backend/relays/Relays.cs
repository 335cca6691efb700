using Orleans.Concurrency;

namespace Draskel.Backend;

[Reentrant]
public sealed class Relays(TimeProvider clock) : Grain, IRelays
{
    private static readonly TimeSpan Silence = TimeSpan.FromSeconds(3);

    /// Until a new room's first player has come.
    private static readonly TimeSpan TimeToCome = TimeSpan.FromSeconds(60);

    private readonly Dictionary<Place, TimeSpan> _relays = [];
    private readonly Dictionary<string, (Place Relay, TimeSpan Until)> _rooms = [];
    private Task _listening = Task.CompletedTask;

    /// After its host's death the directory is empty. Whoever placed a known room anew would part its players.
    public override Task OnActivateAsync(CancellationToken cancelled)
    {
        _listening = Task.Delay(TimeSpan.FromSeconds(1.5), clock, CancellationToken.None);
        return Task.CompletedTask;
    }

    public Task Announce(Place relay, string[] rooms)
    {
        var now = clock.SinceStart();
        _relays[relay] = now + Silence;
        // Any player may open his room at another relay as well. Those who come after him still meet the others.
        foreach (var room in rooms)
        {
            if (Known(room) is not { } place || place == relay) _rooms[room] = (relay, now + Silence);
        }

        foreach (var (room, (_, until)) in _rooms)
        {
            if (until < now) _rooms.Remove(room);
        }
        return Task.CompletedTask;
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
        if (!_rooms.ContainsKey(room)) await _listening;
        var now = clock.SinceStart();
        if (Known(room) is { } place && !(isAgreed && region != "" && place.Region != region)) return place;
        if (!mayPlace) return null;
        var nearest = Alive().Where(relay => region == "" || relay.Region == region).ToArray();
        if (nearest.Length == 0) return null;

        // With the rooms to which nobody has come yet: their relays don't know of them.
        var best = nearest.MinBy(relay => _rooms.Values.Count(other => other.Relay == relay && other.Until > now));
        _rooms[room] = (best!, now + TimeToCome);
        return best;
    }

    private Place? Known(string room) => _rooms.TryGetValue(room, out var known) && known.Until > clock.SinceStart() ? known.Relay : null;

    private IEnumerable<Place> Alive() => _relays.Where(relay => relay.Value > clock.SinceStart()).Select(relay => relay.Key);
}
