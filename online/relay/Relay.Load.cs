using System.Net;
using Draskel.Lockstep;

namespace Draskel.Online;

// Refuses new raids when there are more than the relay's machine can step.
public sealed partial class Relay
{
    public const string Full = "This server is full. Try again in a minute.";

    /// <summary>How long a room is refused once the relay was full for it.</summary>
    private static readonly TimeSpan TimeToTryAgain = TimeSpan.FromSeconds(60);

    /// <summary>How many raids have to be late until new ones are refused. One may be late by itself, with a slow tick or while its raid is generated.</summary>
    private const int MostLateRooms = 3;

    /// <summary>How many ticks the relay's own simulation of a raid may be behind until the raid counts as late. At twice as many, the raid has to wait, and
    /// its players notice it.</summary>
    private const int MostTicksLate = 5 * SessionArguments.GameRate;

    /// <summary>Rooms that were refused, and when. They stay refused for a while. Otherwise, players who come a little later would get in, and wait for those
    /// who were refused.</summary>
    private readonly List<((string Version, string Name) Address, TimeSpan Since)> _refused = [];

    private readonly RaidCapacity _capacity;

    private IEnumerable<Room> Played => _rooms.Where(static room => room.Session.Members.Count > 0);

    /// <summary>Whether the relay can't carry one more raid from this network. Networks take turns in <c>RaidThreads</c>, so a network with more raids than
    /// this one doesn't slow this one down any further. Of each other network, only as many raids count as this one would have.</summary>
    private bool IsFullFor((string Version, string Name) address, IPAddress network)
    {
        _refused.RemoveAll(refused => Now - refused.Since > TimeToTryAgain);
        if (_refused.Exists(refused => refused.Address == address)) return true;
        var own = 1 + Played.Count(room => room.Network.Equals(network));
        var raids = 1;
        var late = 0;
        foreach (var others in Played.GroupBy(static room => room.Network))
        {
            raids += Math.Min(others.Count(), own);
            if (others.Count() <= own) late += others.Count(static room => room.Session.Behind > MostTicksLate);
        }

        if (late < MostLateRooms && _capacity.Allow(raids)) return false;
        _refused.Add((address, Now));
        return true;
    }

    private static IPAddress NetworkOf(RelayMember member) => Subnet.BlockOf(member.Connection.Client.Address);
}
