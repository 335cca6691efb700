namespace Draskel.Client;

/// Finds what an item looks like and what it is called. A template stands in no scene: `template.Node.Copy(parent)` makes a view of it.
public static class ItemManager
{
    static readonly Dictionary<string, ItemView> templates = [];

    static Dictionary<string, ItemViewData> Rows => Content.Asset<Dictionary<string, ItemViewData>>("itemViews");

    /// None for an empty slot, and for an item without a view.
    public static ItemView? GetItem(AssetGuid id) => GameAssets.All.Find<ItemConfig>(id) is { } config ? GetItem(config.ID) : null;

    public static ItemView? GetItem(string id)
    {
        if (templates.TryGetValue(id, out var template)) return template;
        return Rows.ContainsKey(id) ? templates[id] = Content.Build(id).Get<ItemView>()! : null;
    }

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => Rows.Select(row => (row.Key, (Func<Node>)(() => ItemView.Build(row.Key, row.Value))));
}
