using System.Text.Json;

namespace Draskel.Online;

/// What a client needs to come back to its room, also after the program was closed. To be saved, and shown to nobody. `Raid`: the relay's own name for the raid
/// that is played there, which no other raid ever has.
public sealed record ReconnectInformation(
    string UserId, Guid Key, string Address, int Port, string AppVersion, string Room, string Raid = "", string Secret = "")
{
    /// How long the player's character waits for him after his last message. The relay notices late that a connection is dead.
    public const int SecondsToComeBack = (PeerChannels.SilenceUntilLost / 1000) + RoomSession.SecondsPlaceIsKept;

    /// No raid lasts longer, so nobody comes back to it later.
    public static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(15);

    /// How long the relay can say what has become of a player in a raid.
    public static readonly TimeSpan FateLifetime = TimeSpan.FromDays(7);

    /// Null: the text isn't from `Write`.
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

/// What has become of a raid that a player has left. `SecondsLeft`: how long his character still waits for him. 0: the raid is over for him. `Fate`: what it
/// leaves him, or would if he gave it up now, in the game's own format. Empty: it was called off.
public sealed record RaidAnswer(int SecondsLeft, byte[] Fate);
