/*
 * Builds what the tests start from, on one content database that is read at first use and then
 * shared, so a test must leave it unchanged.
 */
namespace Draskel.Accounts.Tests;

/// <summary>The game's data for tests of an account's rules, with steady figures in place of the designers' own.</summary>
internal static class GameData
{
    private static readonly Lazy<AssetDatabase> Content = new(SteadyContent.Read);

    public static AssetDatabase Assets => Content.Value;

    /// <summary>
    /// Each call starts the random numbers afresh from the same seed.
    /// </summary>
    public static RuleContext Rules(List<string>? complaints = null) =>
        new(Content.Value, new ClientRandom(1), complaints == null ? null : complaints.Add);

    /// <summary>
    /// An id of 0 draws the next number from ItemIdGenerator; another value is kept, for tests that
    /// look for it in a message.
    /// </summary>
    public static InventoryItem Item(string name, bool turned = false, int id = 0) =>
        ItemDatabase.Make(Content.Value.Find<ItemConfig>(name)!) with { IsRotated = turned, InstanceId = id == 0 ? ItemIdGenerator.Next() : id };

    public static IntPair At(int x, int y) => new() { X = x, Y = y };

    public static ClientInventory Grid(int width, int height, RuleContext? rules = null)
    {
        var grid = new ClientInventory(rules ?? Rules());
        grid.InitClientInventory(ClientInventory.TypeInventory.All, At(width, height));
        return grid;
    }
}
