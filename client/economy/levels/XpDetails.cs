using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A line on the page that ends a raid: something that the player did, and how much experience it gave him.</summary>
public sealed class XpDetails : Component
{
    public required Text XpAmountText { get; init; }
    public required Text XpDescriptionText { get; init; }

    [Template(nameof(XpDetails))]
    public static Node Build()
    {
        var line = new XpDetails
        {
            XpDescriptionText = new() { Style = Theme.Body, Align = Corner.Left },
            XpAmountText = new() { Style = Theme.Title, Color = Theme.Own, Align = Corner.Right, Wraps = false },
        };
        return new UiRect("Experience", At.Size(640, 64))
        {
            new Plate(PlateStyle.Field), line, new UiRect(At.Full(24, 0, 24, 0)) { line.XpDescriptionText, line.XpAmountText },
        };
    }

    public void SetDetails(int xpAmount, string xpDescription)
    {
        XpAmountText.Value = $"{xpAmount}xp";
        XpDescriptionText.Value = xpDescription;
    }
}
