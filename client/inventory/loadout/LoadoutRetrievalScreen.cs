using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows the last loadouts that the player has lost in raids, and those that are still in unfinished raids. He can get each lost one back
/// once.</summary>
public sealed class LoadoutRetrievalScreen : UIScreen
{
    private const float Gap = 16, Width = 1880;

    private readonly UiRect _parentElements = new("Cards", At.Size(Width, MenuBackdrop.Height)) { new Row { Spacing = Gap, Align = .5f } };
    private readonly UiRect _parentNoRetrieval = new("Nothing", At.Middle(0, 0, 1000, 120))
    {
        new Text
        {
            Value = "Nothing lost so far. If you fall, you can get back here what you wore at the start of the raid.",
            Style = Theme.Body, Color = Theme.Muted.Lighter(.2f),
        },
    };

    public override bool CanClose => true;

    private static LostLoadouts Loadouts => LoadoutRetrievalManager.Instance!.Loadouts;

    public static UiRect Build()
    {
        var screen = new LoadoutRetrievalScreen { Content = new("Content", At.Full()), FillsWindow = true };
        var room = MenuBackdrop.Build("Lost loadouts", () => InventoryHandler.Leave(screen.Hide));
        room.Add(new UiRect("View", At.Middle(0, MenuBackdrop.Middle, Width, MenuBackdrop.Height))
        {
            new ScrollArea { Horizontal = true, Vertical = false }, screen._parentElements,
        });
        room.Add(screen._parentNoRetrieval);
        screen.Content.Add(room);
        return Frame("Lost loadouts", screen);
    }

    public override void OnShow()
    {
        _parentElements.DestroyChildren();
        LoadoutRetrieval[] all = [.. PlayerDataManager.Instance!.Belongings.Away, .. Loadouts.All];
        foreach (var loadout in all)
        {
            var element = new LoadoutRetrievalUIElement(loadout);
            _parentElements.Add(element.Dress(At.Size(LoadoutRetrievalUIElement.Width, LoadoutRetrievalUIElement.Height)));
        }
        _parentNoRetrieval.Active = all.Length == 0;
        _parentElements.SizeDelta = new(Math.Max(Width, all.Length * (LoadoutRetrievalUIElement.Width + Gap) - Gap), MenuBackdrop.Height);
    }

    public override void OnHide() => InventoryHandler.Instance?.PutDown();
}
