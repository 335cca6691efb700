using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// What the chance of each room's raid begins with. Whoever comes first is told it, and could go and come again until he likes the raid:
/// so a room of one name has one seed until a raid has been played there. The relay can't see whether anybody plays or only sits there
/// until the next one, so there are no more of them than squads can play.
internal sealed class RaidSeeds
{
    /// Squads meet under the same names for weeks, and what they have played can't be kept for so long.
    private static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(10);

    /// In that time. Whoever has fallen in all of them sets out for the last one again.
    private const int MostRaids = 4;

    private readonly Dictionary<(string Version, string Room), int> _played = [];
    private byte[] _secret = RandomNumberGenerator.GetBytes(32);
    private TimeSpan _since;

    public int Next((string Version, string Room) address, TimeSpan now)
    {
        if (now - _since > Lifetime)
        {
            _played.Clear();
            (_secret, _since) = (RandomNumberGenerator.GetBytes(32), now);
        }

        var raid = $"{_played.GetValueOrDefault(address)}\0{address.Version}\0{address.Room}";
        return BitConverter.ToInt32(HMACSHA256.HashData(_secret, Encoding.UTF8.GetBytes(raid))) & int.MaxValue;
    }

    public void CountPlayed((string Version, string Room) address) =>
        _played[address] = Math.Min(_played.GetValueOrDefault(address) + 1, MostRaids - 1);
}
