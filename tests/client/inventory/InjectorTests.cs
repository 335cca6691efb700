namespace Draskel.Client.Tests;

public sealed class InjectorTests : PlayedTest
{
    [Fact]
    public void Things_come_into_the_backpack_as_soon_as_the_view_knows_whose_it_is()
    {
        StartAtHome();
        var node = new Node { new InventoryInjector { Items = [new(Coin), new(Coin, 4), new(AssetGuid.Of("rifle"), 0)] } };
        Scenes.Add(node);
        Frame(5);
        Assert.Empty(Backpack());

        node.Add(new EntityView(Q.Me));
        Frame(10);
        Assert.Equal(["coin 5", "rifle 1"], Backpack());
    }

    private static AssetRefItemConfig Coin => AssetGuid.Of("coin");

    private static string[] Backpack() => [.. new LoadoutInfo(Q.Me, Q.FP).Backpack.Select(item => $"{ItemConfigs.ConfigOf(item)!.ItemId} {item.StackSize}")];
}
