using System.Text.Json;

namespace Draskel.Online;

/// <summary>What a client needs to come back to its room, also after the program was closed. To be saved, and shown to nobody. <c>Raid</c>: the relay's own name for the raid
/// that is played there, which no other raid ever has.</summary>
public sealed record ReconnectInformation(
    string UserId, Guid Key, string Address, int Port, string AppVersion, string Room, string Raid = "", string Secret = "")
{
    /// <summary>How long the player's character waits for him after his last message. The relay notices late that a connection is dead.</summary>
    public const int SecondsToComeBack = (PeerChannels.SilenceUntilLost / 1000) + RoomSession.SecondsPlaceIsKept;

    /// <summary>If a player has been away for this long, the raid is over for him. The relay can still tell him what it has left him: see
    /// <c>FateLifetime</c>.</summary>
    public static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(15);

    /// <summary>How long the relay can say what has become of a player in a raid.</summary>
    public static readonly TimeSpan FateLifetime = TimeSpan.FromDays(7);

    /// <summary>Null: the text isn't from <c>Write</c>.</summary>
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

    /// <summary>The secret is left out: players send their logs with problem reports, and anybody with the secret could take the player's place. The address is left
    /// out, too: it may be that of a friend's home.</summary>
    public override string ToString() => $"{UserId} in room '{Room}'";
}

/// <summary>What has become of a raid that a player has left. <c>SecondsLeft</c>: how long his character still waits for him. 0: the raid is over for him.
/// <c>Fate</c>: what the raid leaves him, or would if he gave it up now, in the game's own format. Empty: he loses nothing, for example because the raid was
/// called off.</summary>
public sealed record LeftRaidStatus(int SecondsLeft, byte[] Fate);
