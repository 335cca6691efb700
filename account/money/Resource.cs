using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>How much the player has of a currency.</summary>
public sealed class Resource(ResourceData data)
{
    public delegate void OnResourceChanged(int amount, int before);

    public event OnResourceChanged? onResourceChanged;

    /// <summary>Money was earned or spent. Passes the amount that was asked for and the real change, which is smaller if the player can't have more. Not raised
    /// by loading and <c>Set</c>.</summary>
    public event Action<Resource, int, int>? Moved;

    public ResourceData resourceData => data;
    public int amount { get; private set; }

    /// <summary>Adds money, up to the most that a player can have.</summary>
    public void Add(int value) => Move(value, Math.Min(value, data.maxAmount - amount));

    public bool CanRemove(int value) => amount >= value;

    /// <summary>False: the player has less, and nothing has changed.</summary>
    public bool TryRemove(int value)
    {
        if (!CanRemove(value)) return false;
        Move(-value, -value);
        return true;
    }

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
