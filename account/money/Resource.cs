using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>How much the player has of a currency.</summary>
public sealed class Resource(ResourceData data)
{
    public delegate void OnResourceChanged(int amount, int before);

    public event OnResourceChanged? Changed;

    /// <summary>Money was earned or spent. Passes the amount that was asked for and the real change, which is smaller if the player can't have more. Not raised
    /// by loading and <c>Set</c>.</summary>
    public event Action<Resource, int, int>? Moved;

    public ResourceData ResourceData => data;
    public int Amount { get; private set; }

    /// <summary>Adds money, up to the most that a player can have.</summary>
    public void Add(int value) => Move(value, Math.Min(value, data.MaxAmount - Amount));

    public bool CanRemove(int value) => Amount >= value;

    /// <summary>False: the player has less, and nothing has changed.</summary>
    public bool TryRemove(int value)
    {
        if (!CanRemove(value)) return false;
        Move(-value, -value);
        return true;
    }

    public void Set(int value)
    {
        Changed?.Invoke(value, Amount);
        Amount = value;
    }

    public JsonObject ToSave() => new() { ["amount"] = Amount };

    public void FromSave(JsonObject saved)
    {
        Amount = (int)saved["amount"]!;
        Changed?.Invoke(Amount, Amount);
    }

    private void Move(int asked, int applied)
    {
        var before = Amount;
        Amount += applied;
        Changed?.Invoke(Amount, before);
        Moved?.Invoke(this, asked, applied);
    }
}
