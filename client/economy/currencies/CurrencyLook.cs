using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The icon and the colour of a currency.</summary>
public readonly record struct CurrencyLook(int Icon, Color Color)
{
    public static CurrencyLook Of(ResourceType type) => type switch
    {
        ResourceType.HardCurrency => new(Engine.Themes.Icon.Gem, Theme.Gems),
        ResourceType.Scraps => new(Engine.Themes.Icon.Tools, Theme.Scraps),
        _ => new(Engine.Themes.Icon.Coins, Theme.Gold),
    };
}
