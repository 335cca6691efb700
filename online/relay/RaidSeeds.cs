using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>Chooses the seeds of the raids' random numbers. A player could leave and enter a new room again and again until he likes its raid. So all rooms of
/// one name have the same seed until a raid has been played there.
/// <para>The relay can't tell whether a player really plays or only waits for the next seed. So each name gets only a few seeds within <c>Lifetime</c>: as many
/// as the raids that a squad can play in that time.</para>
/// <para><c>drawSecret</c>: returns another secret each time. Whoever knows it can predict all raids.</para></summary>
internal sealed class RaidSeeds(Func<byte[]> drawSecret)
{
    /// <summary>At most how long a room's name keeps its seeds. It is short, since squads meet under the same names for weeks, and the relay can't remember
    /// their raids for as long.</summary>
    private static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10);

    /// <summary>How many different raids a room has within <c>Lifetime</c>. Then the last one repeats.</summary>
    private const int MostRaids = 4;

    private readonly Dictionary<(string Version, string Room), int> _played = [];
    private byte[] _secret = drawSecret();
    private TimeSpan _since;

    public int Next((string Version, string Room) address, TimeSpan now)
    {
        if (now - _since > Lifetime)
        {
            _played.Clear();
            _secret = drawSecret();
            _since = now;
        }

        var raid = $"{_played.GetValueOrDefault(address)}\0{address.Version}\0{address.Room}";
        return BitConverter.ToInt32(HMACSHA256.HashData(_secret, Encoding.UTF8.GetBytes(raid))) & int.MaxValue;
    }

    public void CountPlayed((string Version, string Room) address) =>
        _played[address] = Math.Min(_played.GetValueOrDefault(address) + 1, MostRaids - 1);
}
