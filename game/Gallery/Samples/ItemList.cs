using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// <summary>A stash of 60 items that scrolls. Tiles can be dragged, and turned with the right button or Q.</summary>
static class ItemList
{
    const int Columns = 4, Count = 60;

    static readonly string[] items =
        ["pistol", "watch", "grenade", "coin", "crown", "heal_kit", "backpack", "smg", "dasher_boots", "exo", "statue", "rifle"];

    [Scene("look/item-list")]
    static Node Build() => new()
    {
        new UiRect("Screen")
        {
            new Canvas(),
            new Image { Gradient = new(Theme.Room.Top, Theme.Room.Bottom), GradientVertical = true },
            new UiRect("Panel", At.Middle(0, 0, 632, 960))
            {
                new Plate(),
                new UiRect("View", At.Full(16))
                {
                    new ScrollArea(), new ScrollBar(),
                    Cells(),
                },
            },
            new UiRect("Hands", At.Full()) { new Hands() },
        },
    };

    static UiRect Cells()
    {
        var cells = new UiRect("Cells", At.Size(600, 0)) { new Grid { CellSize = new(Slot.Cell), Columns = Columns }, new Fitter() };
        for (var i = 0; i < Count; i++)
            cells.Add(new UiRect($"Cell {i}") { new CustomGraphic((paint, area) => Slot.Draw(paint, area)), Item(i) });
        return cells;
    }

    static UiRect Item(int index) => new("Item", At.Full())
    {
        new ItemTile
        {
            Look = new(items[index % items.Length], (Rarity)(index * 7 % 5),
                Count: index % 3 == 0 ? index + 1 : 1, Level: index % 4, IsNew: index % 9 == 0),
        },
    };

    /// <summary>Drags and turns the tiles. The game's own inventory does this, too, but with more rules.</summary>
    sealed class Hands : Component
    {
        Node? held;
        Canvas? front;

        protected override void OnCreated()
        {
            Fingers.Updated.Subscribe(this, Follow);
            Fingers.Lifted.Subscribe(this, Drop);
        }

        void Follow(Finger finger)
        {
            if (finger.WentDown && finger.Index != -2) Grab(finger);
            if (held == null) return;
            if (finger.Index == -2 && finger.WentDown || Keys.Down(Key.Q))
                held.LocalRotate(new(0, 0, held.LocalEuler.Z > 45 ? 0 : 90), MotionTimes.Turn);
            if (finger.Index != -2) held.Position = UiCamera.ToWorld(finger.Position, 0);
        }

        void Grab(Finger finger)
        {
            foreach (var hit in UiHits.At(finger.Position))
                if (hit.Get<ItemTile>() is { } tile)
                {
                    tile.Held = true;
                    held = hit;
                    held.Add(front = new Canvas { OverrideSorting = true, SortingOrder = 2, TakesHits = false, Clipped = false });
                    return;
                }
        }

        void Drop(Finger finger)
        {
            if (held == null || finger.Index == -2) return;
            held.Get<ItemTile>()!.Held = false;
            foreach (var hit in UiHits.At(finger.Position))
                if (hit.Name.StartsWith("Cell ")) held.SetParent(hit);
            held.LocalMove(default, MotionTimes.Panel);
            held.Remove(front!);
            held = null;
        }
    }
}
