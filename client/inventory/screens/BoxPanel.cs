using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A box that is being looked through. What hasn't been found yet lies under a lid.
public static class BoxPanel
{
    public const float Width = 632, Height = 800;
    const int Columns = 4, Rows = 4;

    /// Found: "3 of 6 found".
    public static UiRect Build(At at, string name, string found, JuicyButton takeAll, params ReadOnlySpan<UiRect> items)
    {
        var panel = NotedPanel.Build(name, found, at);
        panel.Add(ItemCells.Build(16, NotedPanel.Top, Columns, Rows, Slot.Cell, items));
        panel.Add(new UiRect("Take all", At.Bottom(0, 60, Width - 40, 88)) { takeAll });
        return panel;
    }
}
