using System.Net;
using Draskel.Lockstep;

namespace Draskel.Online;

// What is done when there are more raids than the relay's machine can step.
public sealed partial class Relay
{
    public const string Full = "This server is full. Try again in a minute.";

    /// For whom the relay was full.
    private static readonly TimeSpan TimeToTryAgain = TimeSpan.FromSeconds(60);

    private static readonly TimeSpan BetweenLooks = TimeSpan.FromSeconds(3);

    /// One may be late by itself, with a slow tick or while its raid is drawn.
    private const int MostLateRooms = 3;

    /// In ticks. Raids that are later need help: at twice as many they wait for the relay.
    private const int MostTicksLate = 5 * SessionArguments.GameRate;

    /// If they are later, others don't begin.
    private const int FewTicksLate = 2 * SessionArguments.GameRate;

    /// Rooms that weren't made, and when. Their others, who come a little later, would wait there for who has gone home.
    private readonly List<((string Version, string Name) Address, TimeSpan Since)> _refused = [];

    private readonly RaidCosts _costs;
    private TimeSpan _lookedAt;
    private int _ticksLate;

    private int TicksLate => _rooms.Sum(static room => room.Session.Behind);

    private IEnumerable<Room> Played => _rooms.Where(static room => room.Session.Members.Count > 0);

    private bool AreLate(int ticks) => _rooms.Count(room => room.Session.Behind > ticks) >= MostLateRooms;

    private bool IsFullFor((string Version, string Name) address, RelayMember member)
    {
        _refused.RemoveAll(refused => Now - refused.Since > TimeToTryAgain);
        if (_refused.Exists(refused => refused.Address == address)) return true;
        var raids = Played.Count();
        if (!AreLate(FewTicksLate) && _costs.Allow(raids + 1)) return false;

        // One network would keep all others out. It gives way to them if it has to.
        if (FindCrowd() is { } crowd && !crowd.Key!.Equals(NetworkOf(member))) return false;
        _refused.Add((address, Now));
        return true;
    }

    private void WatchLoad(TimeSpan now)
    {
        if (now - _lookedAt < BetweenLooks) return;
        _lookedAt = now;
        _costs.Measure(Played.Count(), Played.Count(static room => !room.Session.IsEarly), now);

        // If they catch up any slower, it takes them a minute.
        if (AreLate(MostTicksLate) && TicksLate > _ticksLate * 0.95) GiveWay();
        _ticksLate = TicksLate;
    }

    /// A crowd could hold up everybody else's raids. Where there are no others, nobody would gain by it.
    private void GiveWay()
    {
        if (FindCrowd() is not { } crowd || crowd.Count() == Played.Count()) return;
        News.Tell($"Raids were called off: the relay can't keep up, and most are played from {crowd.Key}.");
        foreach (var room in crowd.Skip(crowd.Count() * 9 / 10)) CallOff(room);
    }

    /// The raids of the network that plays more than half of all alone, the newest last.
    private IGrouping<IPAddress?, Room>? FindCrowd() =>
        Played.GroupBy(NetworkOf).FirstOrDefault(network => network.Key != null && network.Count() > Math.Max(1, Played.Count() / 2));

    /// None where players from several are.
    private static IPAddress? NetworkOf(Room room) =>
        room.Session.Members.Select(static member => NetworkOf((RelayMember)member.Line)).Distinct().ToArray() is [var only] ? only : null;

    private static IPAddress NetworkOf(RelayMember member) => Network.BlockOf(member.Line.Client.Address);
}
