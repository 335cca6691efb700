using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The slots for the player's weapon, armor, gear and quick items, on one panel.</summary>
public sealed class PlayerLoadoutView : Component
{
    /// <summary>True: the slots stand beside an open box, to compare items and to drop them there. A double click moves nothing into them.</summary>
    public bool IsForComparison { get; set; }

    public IReadOnlyList<EquipmentSlotView> EquipmentSlots { get; private init; } = [];

    public EquipmentSlotView? GetSlot(EquipmentSlotType type) => EquipmentSlots.FirstOrDefault(slot => slot.SlotType == type);

    /// <summary><c>gap</c>: the room between the weapon and the slots below it, for captions.</summary>
    public static UiRect Build(float left, float top, float cell, float gap)
    {
        var view = new PlayerLoadoutView
        {
            EquipmentSlots =
            [
                new(EquipmentSlotType.Weapon) { Icon = Icon.Gun }, new(EquipmentSlotType.Armor) { Icon = Icon.Armor },
                new(EquipmentSlotType.Passive1) { Icon = Icon.Bolt }, new(EquipmentSlotType.Passive2) { Icon = Icon.Bolt },
                new(EquipmentSlotType.Action1) { Icon = Icon.Bomb }, new(EquipmentSlotType.Action2) { Icon = Icon.Bomb },
            ],
        };
        ReadOnlySpan<(int X, int Y, int Columns, int Rows)> places =
        [
            (0, 0, 4, 1), (0, 1, 2, 2),
            (2, 1, 1, 1), (3, 1, 1, 1),
            (2, 2, 1, 1), (3, 2, 1, 1),
        ];
        var panel = new UiRect("Slots", At.TopLeft(left + 2 * cell, -top - (3 * cell + gap) / 2, 4 * cell, 3 * cell + gap)) { view };
        for (var i = 0; i < places.Length; i++)
        {
            var (x, y, columns, rows) = places[i];
            var down = y * cell + (y > 0 ? gap : 0);
            var at = At.TopLeft((x + columns / 2f) * cell, -down - rows * cell / 2, columns * cell, rows * cell);
            panel.Add(new UiRect($"{view.EquipmentSlots[i].SlotType}", at) { view.EquipmentSlots[i] });
            if (y == 2) panel.Add(KeyOf(at, i == 4 ? "1" : "2"));
        }
        return panel;
    }

    /// <summary>The key that uses the slot's item, drawn over its tile.</summary>
    private static UiRect KeyOf(At slot, string key) => new($"Key {key}", slot)
    {
        HudParts.Drawing((paint, area) =>
        {
            if (!Fingers.IsTouch) KeyCap.DrawBright(paint, new(area.X + 24, area.Y + 24), key);
        }),
    };
}
