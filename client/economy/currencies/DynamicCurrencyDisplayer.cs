using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

public enum TypeCurrencyDisplay { None = 0, Currency = 1, All = 2 }

/// What the player owns, counted up and down in front of him.
public sealed class DynamicCurrencyDisplayer : Graphic
{
    const float Gap = 24, Calm = 10;

    sealed class Shown(Func<Resource> resource, int icon, Color color)
    {
        public Resource Resource => resource();
        public int Icon => icon;
        public Color Color => color;
        public int Before { get; set; }
        public float Since { get; set; } = Calm;
    }

    readonly Shown[] shown =
    [
        new(() => ResourceManager.Instance!.gold, Icon.Coins, Theme.Gold),
        new(() => ResourceManager.Instance!.hardCurrency, Icon.Gem, Theme.Gems),
        new(() => ResourceManager.Instance!.scraps, Icon.Tools, Theme.Scraps),
    ];

    public TypeCurrencyDisplay Type { get; private set; } = TypeCurrencyDisplay.All;

    public void DisplayCurrency(TypeCurrencyDisplay type) => Type = type;

    protected override void OnStarted()
    {
        foreach (var each in shown)
            each.Resource.onResourceChanged.Subscribe(this,
                (now, before) => (each.Before, each.Since) = (before, now == before ? Calm : 0));
    }

    protected override void OnFrame()
    {
        foreach (var each in shown) each.Since += Clock.Delta;
    }

    protected override void Paint(Painter paint, Rect area)
    {
        if (ResourceManager.Instance == null) return;
        var right = area.Right;
        for (var i = 0; i < shown.Length && Type != TypeCurrencyDisplay.None; i++)
        {
            if (shown[i].Icon == Icon.Tools && Type == TypeCurrencyDisplay.Currency) break;
            var each = shown[i];
            right -= Gap + Counter.Draw(paint, new(right, area.Centre.Y), each.Icon, each.Color,
                Counter.Value(each.Before, each.Resource.amount, each.Since), each.Since);
        }
    }
}
