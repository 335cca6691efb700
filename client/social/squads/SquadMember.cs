using System.Text.Json.Serialization;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>A player of the squad, as the others know him.</summary>
public sealed class SquadMember
{
    public required string Id { get; init; }
    public required User ApiUser { get; set; }
    public required string DisplayName { get; set; }
    public bool IsReady { get; set; }

    /// <summary>This member leads and wants to start a raid, but the player isn't ready yet.</summary>
    public bool IsCalling { get; set; }

    /// <summary>This member doesn't come along into the raid to which the others are on their way: he has called it off just before.</summary>
    public bool StaysHome { get; set; }

    /// <summary>The relay has refused this member, since his game plays by other rules: it or the server is older.</summary>
    public bool HasOtherRules { get; set; }

    /// <summary>The player, who leads, has sent this member away.</summary>
    public bool IsSentAway { get; set; }
    public SocialManager.PlayerStatusCode Status { get; set; }
    public required SquadMemberLoadout Loadout { get; init; }
}

/// <summary>What the other members see of a player's gear and looks. It is sent as JSON, so the names of its fields must not change.</summary>
public sealed class SquadMemberLoadout
{
    [JsonPropertyName("userID")] public string? UserId;
    [JsonPropertyName("outfit_id")] public string? OutfitId = "";
    [JsonPropertyName("weapon_id")] public string? WeaponId = "";
    [JsonPropertyName("cosmeticInfo")] public CosmeticInfo? CosmeticInfo = new();

    /// <summary>Copies all but <c>UserId</c>.</summary>
    internal void Take(SquadMemberLoadout other)
    {
        OutfitId = other.OutfitId;
        WeaponId = other.WeaponId;
        CosmeticInfo = other.CosmeticInfo;
    }
}
