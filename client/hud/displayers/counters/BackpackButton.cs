using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Opens the backpack, and shows how full it is.</summary>
public sealed class BackpackButton : Component
{
    private (int Occupied, int Total) _shown;

    public Text BackpackWeight { get; } = HudParts.Label(Theme.Caption);

    public UiRect Dress(At at)
    {
        var button = new JuicyButton { Style = ButtonStyle.Tool, Key = Key.Tab };
        button.Clicked.Subscribe(this, static () => UIManager.Instance?.ShowPopup<InventoryScreen>());
        return new("Backpack", at)
        {
            this, button,
            new UiRect("Picture", At.Full(3, 0, 3, 6)) { HudParts.Drawing(PaintFace) },
            HudParts.Pill("Weight", At.Bottom(0, -18, 90, 32), BackpackWeight, Corner.Middle),
        };
    }

    public void Show(int occupied, int total)
    {
        if (_shown == (occupied, total)) return;
        _shown = (occupied, total);
        BackpackWeight.Value = $"<color={(occupied < total ? "#B7B7B7" : "#DEB52B")}>{occupied}/{total}";
    }

    protected override void OnLateFrame()
    {
        // Aboard the helicopter, the number stays as it is. The items go into the stash then, and the backpack would look empty.
        if (!Q.IsPlaying || Q.FP.IsAboard(Q.Me) || !Q.FP.TryGet(Q.Me, out Inventory bag)) return;
        Show(bag.GetOccupiedSlots(Q.FP), bag.TotalSlots);
    }

    private static void PaintFace(Painter paint, Rect area)
    {
        paint.Picture("backpack", area);
        if (!Fingers.IsTouch) KeyCap.DrawBright(paint, new(area.Right + 10, area.Y + 8), Keys.NameOf(Key.Tab));
    }
}
