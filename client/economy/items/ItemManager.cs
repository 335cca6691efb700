namespace Draskel.Client;

/// <summary>Finds how an item looks and what it is called. It returns templates, which aren't in any scene: <c>template.Node.Copy(parent)</c> makes a view that
/// is.</summary>
public static class ItemManager
{
    private static readonly Dictionary<string, ItemView> Templates = [];

    private static Dictionary<string, ItemViewData> Rows => Content.Asset<Dictionary<string, ItemViewData>>("itemViews");

    /// <summary>The model that shows an item. If no item has this id, it is taken for the name of a model.</summary>
    public static string ModelOf(string id) => Rows.GetValueOrDefault(id)?.Model ?? id;

    /// <summary>Null for an empty slot, and for an item that this version of the game doesn't know.</summary>
    public static ItemView? GetItem(AssetGuid id) => GameAssets.All.Find<ItemConfig>(id) is { } config ? GetItem(config.ItemId) : null;

    public static ItemView? GetItem(string id)
    {
        if (Templates.TryGetValue(id, out var template)) return template;
        if (!Rows.ContainsKey(id) && GameAssets.All.Find<ItemConfig>(id) == null) return null;
        return Templates[id] = Content.Build(id).Get<ItemView>()!;
    }

    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() =>
        GameAssets.All.All.OfType<ItemConfig>().Select(static item => (item.ItemId, (Func<Node>)(() => Build(item))));

    private static Node Build(ItemConfig item) => ItemView.Build(item.ItemId, Rows.GetValueOrDefault(item.ItemId) ?? Unnamed(item));

    /// <summary>Gives an item that is missing in <c>itemViews.json</c> a plain view, so that it can still be carried and seen.</summary>
    private static ItemViewData Unnamed(ItemConfig item)
    {
        Log.Error($"\"{item.ItemId}\" has no row in itemViews.json. ./play check says what to add.");
        var kind = ItemView.KindFor(item);
        var view = Array.Find(kind.Assembly.GetTypes(), type => !type.IsAbstract && type.IsAssignableTo(kind))!;
        return new() { View = view.Name, Name = item.ItemId, Description = "" };
    }
}
