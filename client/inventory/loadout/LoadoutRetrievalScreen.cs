using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// What the player has lost in his last raids, and can buy back once.
public sealed class LoadoutRetrievalScreen : UIScreen
{
    const float Gap = 16;

    readonly UiRect _parentElements = new("Cards", At.Middle(0, Room.Middle, 1880, Room.Height)) { new Row { Spacing = Gap, Align = .5f } };
    readonly UiRect _parentNoRetieval = new("Nothing", At.Middle(0, 0, 1000, 120))
    {
        new Text { Value = "Nothing lost so far. Whatever you wear when you fall can be bought back here.", Style = Theme.Body, Color = Theme.Muted.Lighter(.2f) },
    };

    public override bool CanClose => true;

    static LostLoadouts Loadouts => LoadoutRetrievalManager.Instance!.Loadouts;

    public static UiRect Build()
    {
        var screen = new LoadoutRetrievalScreen { _content = new("Content", At.Full()), FillsWindow = true };
        var room = Room.Build("Lost loadouts", () => InventoryHandler.Leave(screen.Hide));
        room.Add(screen._parentElements);
        room.Add(screen._parentNoRetieval);
        screen._content.Add(room);
        return Frame("Lost loadouts", screen);
    }

    public override void OnShow()
    {
        _parentElements.DestroyChildren();
        LoadoutRetrieval[] lost = [.. Loadouts.All];
        foreach (var loadout in lost)
        {
            var element = new LoadoutRetrievalUIElement(loadout, Loadouts.IsLastChance(loadout));
            _parentElements.Add(element.Dress(At.Size(LoadoutRetrievalUIElement.Width, LoadoutRetrievalUIElement.Height)));
        }
        _parentNoRetieval.Active = lost.Length == 0;
    }

    public override void OnHide() => InventoryHandler.Instance?.PutDown();
}
