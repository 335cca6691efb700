/*
 * Checks what ItemManager returns for an item, from the view itself to its poses on the ground and
 * its shop price. The tests ask for a view by asset id or by template name and compare its fields
 * with the config or with its other poses. They start no raid, but the first one puts copies of
 * the views into use and runs frames with them.
 */
namespace Draskel.Client.Tests;

public class ItemViewTests : ClientTest
{
    [Fact]
    public void Every_item_has_a_view_of_its_kind_with_a_name_and_a_model()
    {
        // Goes through the configs and not a fixed list, so a newly added item without a view
        // fails here.
        foreach (var config in GameAssets.All.All.OfType<ItemConfig>())
        {
            var view = ItemManager.GetItem(config.Id);
            Assert.True(view != null, $"\"{config.ItemId}\" has no row in itemViews.json.");
            Assert.Same(config, view.ItemConfig);
            Assert.NotEmpty(view.Name);
            Assert.NotEmpty(view.Description);
            Assert.InRange(view.PickablePreviewTransform.Scale, .1f, 10);

            // The view can stand in a scene without an owner, as it does in previews.
            view.Node.Copy();
        }
        Frame(2);
    }

    [Fact]
    public void Nothing_is_found_for_an_empty_slot_or_a_template_that_is_no_item()
    {
        Assert.Null(ItemManager.GetItem(default(AssetGuid)));
        Assert.Null(ItemManager.GetItem("bullet"));
    }

    [Fact]
    public void A_stack_lies_in_its_own_pose_or_else_like_the_largest()
    {
        var coin = ItemManager.GetItem("coin")!;
        var pairs = coin.PluralityPickablePreviewTransforms;
        Assert.Same(coin.PickablePreviewTransform, coin.GetPickablePreviewTransform(1));
        // 25 has a pair of its own, the second one. 7 has none and gets the last.
        Assert.Same(pairs[1].PreviewTransform, coin.GetPickablePreviewTransform(25));
        Assert.Same(pairs[^1].PreviewTransform, coin.GetPickablePreviewTransform(7));

        var ring = ItemManager.GetItem("ring")!;
        Assert.Same(ring.PickablePreviewTransform, ring.GetPickablePreviewTransform(5));
    }

    [Fact]
    public void The_more_a_coin_on_the_ground_is_worth_the_larger_it_is()
    {
        var coin = ItemManager.GetItem("coin")!;
        // Distinct shortens the list if two scales are equal, so only strictly rising scales pass.
        var sizes = new[] { 1, 5, 25, 50 }.Select(worth => coin.GetPickablePreviewTransform(worth).Scale).ToArray();
        Assert.Equal(sizes.Distinct().Order(), sizes);
    }

    [Theory]
    [InlineData(.25f, 125)]
    [InlineData(-.5f, 50)]
    [InlineData(.339f, 133)]
    public void A_shop_price_is_raised_by_a_share_and_cut_to_whole_gold(float share, int price)
    {
        // The rows fit a base price of 100: 100 * 1.339 is 133.9, which gives 133 and not 134.
        var gold = InScene(new ResourceManager()).Gold.ResourceData;
        Assert.Equal(new(gold, price), ItemManager.GetItem("runner")!.GetPriceShop(share));
    }
}
