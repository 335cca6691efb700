using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>A raid that isn't over for its player. Either he is playing it, or his connection broke or his program ended during the raid. The record is saved
/// beside his stash, so his kit is in exactly one place whenever the program ends.
/// <para><c>Place</c>: what the relay needs to let him back in. Empty: the raid ends with the program.</para></summary>
public sealed class UnfinishedRaid(string mode, string place, DateTime heardAt)
{
    public string Mode => mode;
    public string Place => place;

    /// <summary>When the player last took part in the raid.</summary>
    public DateTime HeardAt { get; set; } = heardAt;

    /// <summary>The raid has begun for the player.</summary>
    public bool HasBegun { get; set; }

    /// <summary>The player doesn't want to come back. The relay is still asked what the raid has left him.</summary>
    public bool IsGivenUp { get; set; }

    /// <summary>How much gold the player paid to enter.</summary>
    public int Paid { get; set; }

    /// <summary>What the player has brought, except his outfit. Null: the raid is a match, where nobody loses anything, or the player hasn't entered it
    /// yet.</summary>
    public LoadoutInfo? Kit { get; internal set; }

    /// <summary>What the raid would leave the player, as this game last saw it while he lived. It counts if the relay can't tell. Null: the game has seen
    /// nothing yet, or the record comes from an older game.</summary>
    public PlayerFate? Seen { get; set; }

    /// <summary>How long its relay hasn't answered. Only the time in which the game asks relays counts.</summary>
    public TimeSpan Silence { get; set; }

    internal JsonObject Save(RuleContext rules) => new()
    {
        ["Mode"] = Mode, ["Place"] = Place, ["Since"] = HeardAt, ["HasBegun"] = HasBegun, ["IsGivenUp"] = IsGivenUp, ["Paid"] = Paid,
        ["Kit"] = Kit?.ToSave(rules, withBackpack: true),
        ["Seen"] = Seen == null ? null : Convert.ToBase64String(Seen.ToByteArray()),
    };

    internal static UnfinishedRaid Load(RuleContext rules, JsonNode saved)
    {
        var raid = new UnfinishedRaid((string)saved["Mode"]!, (string)saved["Place"]!, (DateTime)saved["Since"]!)
        {
            HasBegun = (bool)saved["HasBegun"]!, IsGivenUp = (bool)saved["IsGivenUp"]!, Paid = (int)saved["Paid"]!,
        };
        if (saved["Kit"] is { } kit) (raid.Kit = new()).FromSave(rules, kit);

        // A record without "Seen" comes from an older game. There the kit also had a copy of the loadout's unreadable records, which is removed here.
        if (!((JsonObject)saved).ContainsKey("Seen")) raid.Kit?.Unread.Clear();
        var seen = new PlayerFate();
        if (saved["Seen"] is { } words && seen.TryRead(Convert.FromBase64String((string)words!))) raid.Seen = seen;
        return raid;
    }
}
