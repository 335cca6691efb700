using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// <summary>A stash of 60 items that scrolls. Tiles can be dragged, and turned with the right button or Q.</summary>
internal static class ItemList
{
    private const int Columns = 4, Count = 60;

    private static readonly string[] Items =
        ["pistol", "watch", "grenade", "coin", "crown", "heal_kit", "backpack", "smg", "dasher_boots", "exo", "statue", "rifle"];

    [Scene("look/item-list")]
    private static Node Build() => new()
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

    private static UiRect Cells()
    {
        var cells = new UiRect("Cells", At.Size(600, 0)) { new Grid { CellSize = new(Slot.Cell), Columns = Columns }, new Fitter() };
        for (var i = 0; i < Count; i++)
            cells.Add(new UiRect($"Cell {i}") { new CustomGraphic((paint, area) => Slot.Draw(paint, area)), Item(i) });
        return cells;
    }

    private static UiRect Item(int index) => new("Item", At.Full())
    {
        new ItemTile
        {
            Look = new(Items[index % Items.Length], (Rarity)(index * 7 % 5),
                Count: index % 3 == 0 ? index + 1 : 1, Level: index % 4, IsNew: index % 9 == 0),
        },
    };

    /// <summary>Drags and turns the tiles. The game's own inventory does this, too, but with more rules.</summary>
    private sealed class Hands : Component
    {
        private Node? _held;
        private Canvas? _front;

        protected override void OnCreated()
        {
            Fingers.Updated.Subscribe(this, Follow);
            Fingers.Lifted.Subscribe(this, Drop);
        }

        private void Follow(Finger finger)
        {
            if (finger.WentDown && finger.Index != -2) Grab(finger);
            if (_held == null) return;
            if (finger.Index == -2 && finger.WentDown || Keys.Down(Key.Q))
                _held.LocalRotate(new(0, 0, _held.LocalEuler.Z > 45 ? 0 : 90), MotionTimes.Turn);
            if (finger.Index != -2) _held.Position = UiCamera.ToWorld(finger.Position, 0);
        }

        private void Grab(Finger finger)
        {
            foreach (var hit in UiHits.At(finger.Position))
                if (hit.Get<ItemTile>() is { } tile)
                {
                    tile.Held = true;
                    _held = hit;
                    _held.Add(_front = new Canvas { OverrideSorting = true, SortingOrder = 2, TakesHits = false, Clipped = false });
                    return;
                }
        }

        private void Drop(Finger finger)
        {
            if (_held == null || finger.Index == -2) return;
            _held.Get<ItemTile>()!.Held = false;
            foreach (var hit in UiHits.At(finger.Position))
                if (hit.Name.StartsWith("Cell ")) _held.SetParent(hit);
            _held.LocalMove(default, MotionTimes.Panel);
            _held.Remove(_front!);
            _held = null;
        }
    }
}
