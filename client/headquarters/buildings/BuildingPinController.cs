using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Points to the next building while the player looks at another part of the yard. Once the building is in the picture, its own sign is
/// enough.</summary>
public sealed class BuildingPinController : ScreenPinController
{
    private Building _building = null!;
    private string _note = "";

    /// <summary>Buildings are projected at their true distance, however far away they are. Raids need a horizon for targets behind the player, but no building
    /// is ever there.</summary>
    protected override float Horizon => float.PositiveInfinity;

    public static BuildingPinController Build(Building building, Node sign)
    {
        var pin = new BuildingPinController { TargetWorldOffset = default, ScreenMargin = new(130, 200) };
        pin.Setup(building);
        pin.SetTargetTransform(sign);
        pin.Dress();
        pin.Covered.Add(new Button { TakesRing = false, Clicked = { () => BuildingPurchaseScreen.Show(building) } });
        return pin;
    }

    public void Setup(Building building)
    {
        _building = building;
        _note = building.Need;
    }

    /// <summary>Hides the building's sign while the pin is there: the sign may still be half in the picture, below buttons.</summary>
    protected override void OnStateChanged()
    {
        base.OnStateChanged();
        TargetTransform?.InChildren<BuildingView>()?.IsPointedAt = State != PinState.InsideScreen;
    }

    protected override void PaintAtEdge(Painter paint, Vector2 centre)
    {
        Pin.Draw(paint, centre, Direction, Theme.Accent);
        paint.Icon(Icon.Hammer, Theme.MediumIcon, centre, Theme.Text);
        Pin.DrawLabel(paint, centre, LabelSide, _building.Name, _note, Theme.Accent);
    }
}
