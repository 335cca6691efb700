namespace Draskel.Client;

/// <summary>Exchanges one currency for another. It opens when the player presses his gold or gems, once the shop is open.</summary>
public sealed class CurrencyShopScreen : UIScreen
{
    private const float Height = 880;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new CurrencyShopScreen { Content = ProductView.BuildShelf(Height, title: 46), Overlay = new() };
        screen.Content.Add(Panels.Cross(screen.Hide));
        return Frame("Exchange", screen);
    }

    public override void OnShow() { }
    public override void OnHide() { }
}
