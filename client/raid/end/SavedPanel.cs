using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What goes from the raid into the stash.
public static class SavedPanel
{
    public const float Width = 640, Height = 548, Left = 20;
    const int Columns = 4, Rows = 3;

    public static UiRect Build(At at, params ReadOnlySpan<UiRect> items)
    {
        var panel = NotedPanel.Build("Saved", "To the stash", at);
        panel.Add(ItemCells.Build(Left, NotedPanel.Top, Columns, Rows, Slot.Cell, items));
        return panel;
    }
}
