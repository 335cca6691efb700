using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A line on the page that ends a raid: something that the player did, and how much experience it gave him.</summary>
public sealed class XpDetails : Component
{
    public required Text _xpAmountText { get; init; }
    public required Text _xpDescriptionText { get; init; }

    [Template(nameof(XpDetails))]
    public static Node Build()
    {
        var line = new XpDetails
        {
            _xpDescriptionText = new() { Style = Theme.Body, Align = Corner.Left },
            _xpAmountText = new() { Style = Theme.Title, Color = Theme.Own, Align = Corner.Right, Wraps = false },
        };
        return new UiRect("Experience", At.Size(640, 64))
        {
            new Plate(Ground.Field), line, new UiRect(At.Full(24, 0, 24, 0)) { line._xpDescriptionText, line._xpAmountText },
        };
    }

    public void SetDetails(int xpAmount, string xpDescription)
    {
        _xpAmountText.Value = $"{xpAmount}xp";
        _xpDescriptionText.Value = xpDescription;
    }
}
