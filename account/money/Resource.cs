using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// How much the player has of a currency.
public sealed class Resource(ResourceData data)
{
    public delegate void OnResourceChanged(int amount, int before);

    public event OnResourceChanged? onResourceChanged;

    /// Earned or spent: what was asked for, and what it came to. Loading and setting don't count.
    public event Action<Resource, int, int>? Moved;

    public ResourceData resourceData => data;
    public int amount { get; private set; }

    /// As much of it as there is room for.
    public void Add(int value) => Move(value, Math.Min(value, data.maxAmount - amount));

    public bool CanRemove(int value) => amount >= value;

    /// False, and nothing happens, when there isn't as much.
    public bool TryRemove(int value)
    {
        if (!CanRemove(value)) return false;
        Move(-value, -value);
        return true;
    }

    /// Whatever was there before.
    public void Set(int value)
    {
        onResourceChanged?.Invoke(value, amount);
        amount = value;
    }

    public JsonObject ToSave() => new() { ["amount"] = amount };

    public void FromSave(JsonObject saved)
    {
        amount = (int)saved["amount"]!;
        onResourceChanged?.Invoke(amount, amount);
    }

    private void Move(int asked, int applied)
    {
        var before = amount;
        amount += applied;
        onResourceChanged?.Invoke(amount, before);
        Moved?.Invoke(this, asked, applied);
    }
}
