using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// Ends each packet of one line with what only its two ends can work out. Whoever reads along can neither write into the line nor open it again.
/// `number`: the relay has told it to the client's address.
internal sealed class Seal
{
    public const int Size = 8;

    /// Stands there until the client knows its number, and asks for it.
    public const ulong None = 0;

    /// One for each way: else a packet could be sent back to whom it came from.
    private readonly UInt128 _toRelay, _toClient;

    public Seal(string secret, long time, ulong number)
    {
        Time = time;
        var keys = HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes($"{time} {number}"));
        (_toRelay, _toClient) = (BinaryPrimitives.ReadUInt128LittleEndian(keys), BinaryPrimitives.ReadUInt128LittleEndian(keys.AsSpan(16)));
    }

    /// Of the greeting with which the line began.
    public long Time { get; }

    public ulong Of(ReadOnlySpan<byte> packet, bool isToRelay) => Math.Max(SipHash.Of(isToRelay ? _toRelay : _toClient, packet), None + 1);

    /// A player's own, which he never says to a relay. `relays`: what the server has told its relays. Empty where none answers for the players:
    /// then his key is all that he has, and everybody on the way can read it.
    public static string SecretOf(string userId, Guid key, string relays) =>
        relays == "" ? $"{key:N}" : Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(relays), Encoding.UTF8.GetBytes($"{key:N}{userId}")));
}
