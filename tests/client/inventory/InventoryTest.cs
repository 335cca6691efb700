using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>A player who moves his things with the mouse, through the window.</summary>
public abstract class InventoryTest : PlayedTest
{
    protected static Stash Stash => PlayerDataManager.Instance!.Stash;

    protected static T Screen<T>() where T : UIScreen => UIManager.Instance!.GetScreen<T>()!;

    protected static string? Worn(EquipmentSlotType slot) => ItemConfigs.ConfigOf(EquipmentSlots.ItemOf(Q.FP, Q.Me, slot))?.ItemId;

    protected static string[] NamesIn(ClientInventory grid) => [.. grid.InventoryItems.Select(item => ItemConfigs.ConfigOf(item)!.ItemId)];

    /// <summary>The tile of the item <c>id</c>. One in a grid is preferred to a worn one.</summary>
    protected static InventoryItemView Tile(string id) => Tiles(id).MinBy(static tile => tile.InventoryView == null)!;
    protected static InventoryItemView[] Tiles(string id) => Array.FindAll(Scenes.FindAll<InventoryItemView>(), tile => tile.Config.ItemId == id);

    /// <summary>Opens the stash at home, with nothing but these items in it.</summary>
    protected void OpenStash(params string[] items)
    {
        if (!IsAtHome) StartAtHome();
        Until(() => !UIManager.Instance!.IsCovered && !InitializationManager.Instance!.SplashCanvas.Active, "The headquarters without a cover");
        foreach (var grid in Stash.Inventories) grid.RemoveAllInventory();
        Stash.AddInventoryItems(items.Select(id => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id))));
        Screen<PlayerStashScreen>().Show();
        Frame(20);
    }

    protected static Vector2 At(Component thing) => UiCamera.ToScreen(((UiRect)thing.Node).ToWorld(default));

    /// <summary>Drags from one place to another in steps, and returns while the button is still held.</summary>
    protected void Hold(Vector2 from, Vector2 to)
    {
        Input.Mouse = from;
        Frame(2);
        Input.LeftButton = true;
        Frame(2);
        for (var step = 1; step <= 4; step++)
        {
            Input.Mouse = Vector2.Lerp(from, to, step / 4f);
            Frame();
        }
    }

    protected void LetGo()
    {
        Input.LeftButton = false;
        Frame(60);
    }

    protected void Drag(Component from, Vector2 to)
    {
        Hold(At(from), to);
        LetGo();
    }

    protected void Click(Vector2 at, int times = 1)
    {
        Input.Mouse = at;
        Frame();
        for (var i = 0; i < times; i++)
        {
            Input.LeftButton = true;
            Frame(2);
            Input.LeftButton = false;
            Frame(2);
        }
        Frame(60);
    }

    protected void Strike(Key key) => Press(key, framesAfter: 2);
}
