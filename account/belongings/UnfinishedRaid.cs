using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// A raid that isn't over for its player, whether he plays it or has lost his line or his game there. It is saved beside his stash, so his kit is in
/// exactly one place whenever the program ends. `Place` lets him back in, in its relay's words; where there is none it ends with the program.
public sealed class UnfinishedRaid(string mode, string place, DateTime heardAt)
{
    public string Mode => mode;
    public string Place => place;

    /// When he was there last.
    public DateTime HeardAt { get; set; } = heardAt;

    /// It has begun for him.
    public bool HasBegun { get; set; }

    /// He doesn't come back, and wants to know what it has left him.
    public bool IsGivenUp { get; set; }

    /// For its entry.
    public int Paid { get; set; }

    /// All that he has brought. None in a match, where nobody loses anything.
    public LoadoutInfo? Kit { get; internal set; }

    /// What it leaves him if nobody can tell any more what happens there, as he saw it last while he lived. None in records of older games.
    public PlayerFate? Seen { get; set; }

    /// So long he has asked its relay in vain since its last answer.
    public TimeSpan Silence { get; set; }

    internal JsonObject Save(RuleContext rules) => new()
    {
        ["Mode"] = Mode, ["Place"] = Place, ["Since"] = HeardAt, ["HasBegun"] = HasBegun, ["IsGivenUp"] = IsGivenUp, ["Paid"] = Paid, ["Kit"] = Kit?.ToSave(rules, withBackpack: true),
        ["Seen"] = Seen == null ? null : Convert.ToBase64String(Seen.ToByteArray()),
    };

    internal static UnfinishedRaid Load(RuleContext rules, JsonNode saved)
    {
        var raid = new UnfinishedRaid((string)saved["Mode"]!, (string)saved["Place"]!, (DateTime)saved["Since"]!)
        {
            HasBegun = (bool)saved["HasBegun"]!, IsGivenUp = (bool)saved["IsGivenUp"]!, Paid = (int)saved["Paid"]!,
        };
        if (saved["Kit"] is { } kit) (raid.Kit = new()).FromSave(rules, kit);

        // Older games kept a copy there of what they couldn't read in his loadout.
        if (!((JsonObject)saved).ContainsKey("Seen")) raid.Kit?.Unread.Clear();
        var seen = new PlayerFate();
        if (saved["Seen"] is { } words && seen.TryRead(Convert.FromBase64String((string)words!))) raid.Seen = seen;
        return raid;
    }
}
