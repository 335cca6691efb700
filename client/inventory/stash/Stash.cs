using System.Text.Json.Nodes;

namespace Draskel.Client;

/// Everything that the player has at home. What is only worth money becomes gold at once.
public sealed class Stash
{
    public List<InventoryItem> Items { get; } = [];

    public void AddInventoryItems(IEnumerable<InventoryItem> items)
    {
        foreach (var item in items)
        {
            switch (ItemRecord.ConfigOf(item))
            {
                case null: break;
                case TrinketConfig trinket: ResourceManager.Instance!.gold.Add(trinket.ResourceAmount * item.StackSize); break;
                case CoinConfig: ResourceManager.Instance!.gold.Add(item.StackSize); break;
                default: Items.Add(item); break;
            }
        }
    }

    public JsonArray ToSave(UnreadRecords unread) => unread.WriteAll(Items.Select(static item => ItemRecord.Write(item)));

    public void FromSave(JsonNode saved, UnreadRecords unread)
    {
        Items.Clear();
        Items.AddRange(unread.ReadAll(saved, ItemRecord.Read));
    }

    /// No two sessions see the same ids.
    public void SanitizeInstanceIDs()
    {
        for (var i = 0; i < Items.Count; i++) Items[i] = Items[i] with { InstanceID = ItemRecord.NextId() };
    }
}
