using Draskel.Online;

namespace Draskel.Client;

/// A player of the squad, as the others know him.
public sealed class SquadMember
{
    public required string Id { get; init; }
    public required User ApiUser { get; set; }
    public required string DisplayName { get; set; }
    public bool IsReady { get; set; }

    /// Leads, and would set out: the player isn't ready yet.
    public bool IsCalling { get; set; }

    /// While the others are on their way into a raid: he has called it off just before.
    public bool StaysHome { get; set; }

    /// By this player, who leads.
    public bool IsSentAway { get; set; }
    public SocialManager.PlayerStatusCode Status { get; set; }
    public required SquadMemberLoadout Loadout { get; init; }
}

/// What a member shows the others of his gear and looks. It travels between them as it stands.
public sealed class SquadMemberLoadout
{
    public string? userID, outfit_id = "", weapon_id = "";
    public CosmeticInfo? cosmeticInfo = new();

    /// It stays the same player's.
    internal void Take(SquadMemberLoadout other) =>
        (outfit_id, weapon_id, cosmeticInfo) = (other.outfit_id, other.weapon_id, other.cosmeticInfo);
}
