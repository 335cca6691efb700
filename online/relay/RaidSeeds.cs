using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>The seeds of the raids' random numbers. A room's first player gets its seed, and could go and come again until he likes the raid. So rooms of one name have
/// one seed until a raid has been played there. The relay can't see whether a player really plays or only waits there for the next seed, so there are no more
/// of them than raids that a squad can play.</summary>
internal sealed class RaidSeeds
{
    /// <summary>How long rooms keep their seeds, and the relay knows what was played. It can't keep that for as long as squads meet under the same names, which is weeks.</summary>
    private static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10);

    /// <summary>How many different raids a room has within <c>Lifetime</c>. Then the last one repeats.</summary>
    private const int MostRaids = 4;

    private readonly Dictionary<(string Version, string Room), int> _played = [];
    private byte[] _secret = RandomNumberGenerator.GetBytes(32);
    private TimeSpan _since;

    public int Next((string Version, string Room) address, TimeSpan now)
    {
        if (now - _since > Lifetime)
        {
            _played.Clear();
            _secret = RandomNumberGenerator.GetBytes(32);
            _since = now;
        }

        var raid = $"{_played.GetValueOrDefault(address)}\0{address.Version}\0{address.Room}";
        return BitConverter.ToInt32(HMACSHA256.HashData(_secret, Encoding.UTF8.GetBytes(raid))) & int.MaxValue;
    }

    public void CountPlayed((string Version, string Room) address) =>
        _played[address] = Math.Min(_played.GetValueOrDefault(address) + 1, MostRaids - 1);
}
