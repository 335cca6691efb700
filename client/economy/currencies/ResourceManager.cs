using System.Text.Json.Nodes;

namespace Draskel.Client;

/// One currency. Its id names the sprite that stands for it in texts.
public sealed record ResourceData(ResourceType resourceType, string id, string displayName, string trackingId, int maxAmount = 999_999_999);

public sealed record Price(ResourceData resourceData, int Amount);

/// How much the player has of a currency.
public sealed class Resource(ResourceData data)
{
    public ResourceData resourceData => data;
    public int amount { get; private set; }

    /// The new amount and the old one.
    public Notice<int, int> onResourceChanged { get; } = new();

    /// Of all currencies: what was asked for, less when it was spent.
    public static Notice<ResourceData, int> onStaticResourceChanged { get; } = new();

    public void Add(int value)
    {
        var applied = Math.Min(value, data.maxAmount - amount);
        Change(applied, value);
        if (data.resourceType is ResourceType.Gold or ResourceType.Scraps)
            Tracking.AddUserProperty($"HQ_{data.resourceType}_collected", applied);
    }

    public bool CanRemove(int value) => amount >= value;

    /// False, and nothing happens, when there isn't as much.
    public bool TryRemove(int value)
    {
        if (!CanRemove(value)) return false;
        Change(-value, -value);
        return true;
    }

    /// Whatever was there before.
    public void Set(int value)
    {
        onResourceChanged.Raise(value, amount);
        amount = value;
    }

    public JsonObject ToSave() => new() { ["amount"] = amount };

    public void FromSave(JsonNode? saved)
    {
        amount = (int?)saved?["amount"] ?? 0;
        onResourceChanged.Raise(amount, amount);
    }

    void Change(int applied, int asked)
    {
        var old = amount;
        amount += applied;
        onResourceChanged.Raise(amount, old);
        onStaticResourceChanged.Raise(data, asked);
        if (data.resourceType is ResourceType.Gold or ResourceType.Scraps)
            Tracking.AddUserProperty($"HQ_{data.resourceType}_current", applied);
    }
}

public sealed class ResourceManager : Manager<ResourceManager>
{
    public Resource gold { get; } = new(new(ResourceType.Gold, "gold", "Gold", "Gold"));
    public Resource hardCurrency { get; } = new(new(ResourceType.HardCurrency, "gems", "Gems", "HardCurrency"));
    public Resource scraps { get; } = new(new(ResourceType.Scraps, "scraps", "Scraps", "Scraps"));
    public Resource[] resources => [gold, hardCurrency, scraps];

    protected override void OnCreated()
    {
        base.OnCreated();
        TrackingManager.OnContext.Subscribe(this, context =>
        {
            foreach (var resource in resources) context[$"CUR_{resource.resourceData.trackingId}_Current"] = resource.amount;
        });
        SaveManager.Keep(this, "gold", gold.ToSave, gold.FromSave);
        SaveManager.Keep(this, "hardCurrency", hardCurrency.ToSave, hardCurrency.FromSave);
        SaveManager.Keep(this, "scraps", scraps.ToSave, scraps.FromSave);
    }
}
