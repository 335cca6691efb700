using Draskel.Accounts;
using Draskel.Simulation;

namespace Draskel.Trials.Moves;

/// <summary>How many there have to be of every kind of item and money, and which lost loadouts can be bought back.</summary>
public sealed class ItemMoveLedger(RuleContext rules)
{
    private SortedDictionary<string, int> _due = new(StringComparer.Ordinal);

    /// <summary>What the player wore when he set out for raids that he didn't come back from, by the raid's name. His outfit isn't included, since he keeps
    /// it.</summary>
    public Dictionary<string, InventoryItem[]> Lost { get; private set; } = [];

    public int LostUnits { get; private set; }
    public int DoubledUnits { get; private set; }

    public ItemMoveLedger Copy() => new(rules) { _due = new(_due, StringComparer.Ordinal), Lost = new(Lost) };

    public void Enter(in InventoryItem item, int sign = 1)
    {
        var entry = new ItemCounter(rules);
        entry.Add(item, sign);
        foreach (var (kind, units) in entry.Units) Enter(kind, units);
    }

    public void Enter(string kind, int units) => _due[kind] = _due.GetValueOrDefault(kind) + units;

    /// <summary>Replaces all items in the ledger by those in <c>places</c>. The money stays.</summary>
    public void Keep(ItemCounter places)
    {
        foreach (var kind in _due.Keys.Where(kind => kind is not ("gold" or "gems" or "scraps")).ToArray()) _due.Remove(kind);
        foreach (var (kind, units) in places.Units) Enter(kind, units);
    }

    /// <summary>Compares what the player has with the ledger, and returns what differs. Null: nothing.</summary>
    public string? FindFault(PlayedAccount account, ItemCounter there)
    {
        there.Add("gold", account.Wallet.Gold.Amount);
        there.Add("gems", account.Wallet.HardCurrency.Amount);
        there.Add("scraps", account.Wallet.Scraps.Amount);
        var faults = new List<string>();
        foreach (var kind in _due.Keys.Union(there.Units.Keys))
        {
            var due = _due.GetValueOrDefault(kind);
            var found = there.Units.GetValueOrDefault(kind);
            if (due == found) continue;
            faults.Add($"{found} {kind} instead of {due}");
            LostUnits += Math.Max(0, due - found);
            DoubledUnits += Math.Max(0, found - due);
        }

        if (there.Fault is { } fault) faults.Add(fault);
        return faults.Count == 0 ? null : string.Join(", ", faults);
    }
}
