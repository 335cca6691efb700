namespace Draskel.Client.Tests;

/// <summary>A player before an open box in a raid, on a slow connection.</summary>
public sealed class SlowLineTests : CableTest
{
    private const float OneFrame = 0;

    private static InventoryScreen Bag => UIManager.Instance!.GetScreen<InventoryScreen>()!;

    /// <summary>The player takes all, and at once double-clicks an item that he still sees in the box. Each goes into his backpack, and none comes back.</summary>
    [Theory]
    [InlineData(.15)]
    [InlineData(.4)]
    public void Impatient_clicks_send_nothing_back_into_the_box(double secondsThereAndBack)
    {
        var box = OpenBox(secondsThereAndBack, "ring", "statue", "smg", "grenade", "ring");
        Assert.Equal(5, ItemsIn(box));
        Input.Mouse = UiCamera.ToScreen(Scenes.FindAll<InventoryItemView>().First(tile => tile.InventoryView is { } grid && grid.Shows(box)).Rectangle.Position);
        Input.Keys.Add(Key.F);
        Pass(OneFrame);
        Input.Keys.Remove(Key.F);
        for (var i = 0; i < 4; i++)
        {
            Input.LeftButton = i % 2 == 0;
            Pass(OneFrame);
        }

        var fewest = 5;
        var end = Clock.SinceStart + 2;
        UntilTheRelay(() =>
        {
            Assert.True(ItemsIn(box) <= fewest, "An item came back.");
            fewest = ItemsIn(box);
            return Clock.SinceStart > end;
        });
        Assert.Equal((0, 5), (fewest, ItemsIn(Q.Me)));
    }

    private static int ItemsIn(EntityHandle owner) => Q.FV.Heap.List(Q.FV.Ref<Inventory>(owner).InventoryItems).Count;

    /// <summary>Opens a box with these items in a raid of one player, and searches it.</summary>
    private EntityHandle OpenBox(double secondsThereAndBack, params string[] items)
    {
        StartAtHome();
        BeginAlone();
        Protect(Q.Me);
        var box = Truth.SpawnAt(AssetGuid.Of("box_crate"), Truth.Ref<Transform3D>(Q.Me).Position + FixedVector3.Forward, 180);
        foreach (var id in items)
        {
            var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
            Assert.True(Truth.Ref<Inventory>(box).AddWhole(Truth, ref item));
        }

        UntilTheRelay(() => Q.FV.Has<Inventory>(box));
        Cable.Delay = secondsThereAndBack / 2;
        Pass(1);
        MultiplayerManager.Send(new InteractCommand { Interactable = box });
        UntilTheRelay(static () => Bag.IsOpen && Scenes.FindAll<InventoryItemView>().All(static tile => tile.IsDiscovered));
        Pass(.3f);
        return box;
    }
}
