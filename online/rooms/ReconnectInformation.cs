using System.Text.Json;

namespace Draskel.Online;

/// What a client needs to come back to its room, also after the program was closed: whoever runs it keeps this, and shows it to nobody.
/// `Raid`: the relay's own name for what is played there, which no other raid ever has.
public sealed record ReconnectInformation(
    string UserId, Guid Key, string Address, int Port, string AppVersion, string Room, string Raid = "", string Secret = "")
{
    /// After his last word the player's character waits for so long: the relay notices late that a line is dead.
    public const int SecondsToComeBack = (PeerChannels.SilenceUntilLost / 1000) + RoomSession.SecondsPlaceIsKept;

    /// No raid lasts longer, so nobody comes back to it later.
    public static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(15);

    /// So long its relay can say what has become of him there.
    public static readonly TimeSpan Memory = TimeSpan.FromDays(7);

    /// None for words that no `Write` has given.
    public static ReconnectInformation? Read(string words)
    {
        try
        {
            return words == "" ? null : JsonSerializer.Deserialize<ReconnectInformation>(words);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public string Write() => JsonSerializer.Serialize(this);

    /// Logs go out with problem reports, and the secret would let anybody in.
    public override string ToString() => $"{UserId} in room '{Room}' at {Address}:{Port}";
}

/// What has become of a raid that somebody has left. `SecondsLeft`: it isn't over for him, and his character waits for so long. `Fate`: what it leaves
/// him, or would if he gave it up now, in the game's own words. Empty: it was called off.
public sealed record RaidAnswer(int SecondsLeft, byte[] Fate);
