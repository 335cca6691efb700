using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Counts something that the local player has gathered. The number is read from the frame: no single event covers all ways to gain and lose
/// things.</summary>
public abstract class CollectedAmountDisplay(int icon, Color color) : Component
{
    public int Count { get; private set; }

    /// <summary>The raid is played for loot.</summary>
    public static bool IsGoldMode => Q.FV.RuntimeConfig.GameModeCode is GameMode.Raid or GameMode.FTUE;

    public UiRect Dress(At at) => new(GetType().Name, at) { this, HudParts.Drawing(Paint) };

    public void Show(int count)
    {
        if (count > Count) Node.Punch(.15f, .5f, 1, 0);
        Count = count;
    }

    protected abstract int Read(Frame frame, EntityHandle me);

    protected override void OnCreated() =>
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ =>
        {
            Count = 0;
            Node.Active = Q.FV.RuntimeConfig.GameModeCode != GameMode.None;
        });

    protected override void OnLateFrame()
    {
        if (!Q.IsPlaying || !IsGoldMode) return;
        Show(Read(Q.FP, Q.Me));

        // Aboard the helicopter, the loot is the player's own, and his purse is shown instead.
        Node.Active = !Q.FV.IsAboard(Q.Me);
    }

    private void Paint(Painter paint, Rect area) => Counter.DrawWide(paint, area, icon, color, Count);
}

public sealed class InRaidGoldCounter() : CollectedAmountDisplay(Icon.Coins, Theme.Gold)
{
    protected override int Read(Frame frame, EntityHandle me) => frame.TryGet(me, out PlayerLink link) ? link.Gold : 0;
}

/// <summary>The things in the backpack.</summary>
public sealed class InRaidLootCounter() : CollectedAmountDisplay(Icon.Box, Theme.Own)
{
    protected override int Read(Frame frame, EntityHandle me) =>
        frame.TryGet(me, out Inventory bag) ? frame.Heap.List(bag.InventoryItems).Count : 0;
}
