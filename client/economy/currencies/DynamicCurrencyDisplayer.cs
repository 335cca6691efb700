using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What the player owns, counted up and down in front of him.
public sealed class DynamicCurrencyDisplayer : Graphic
{
    const float Gap = 24, Calm = 10, BesideButtons = -654, AtTheEdge = -372;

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

    readonly List<UIScreen> open = [];

    public TypeCurrencyDisplay Type { get; private set; } = TypeCurrencyDisplay.All;

    public void DisplayCurrency(TypeCurrencyDisplay type) => Type = type;

    public static UiRect Build() => new("Currencies", At.TopRight(BesideButtons, -56, 680, 64))
    {
        new Canvas { OverrideSorting = true, SortingOrder = Orders.Currencies }, new DynamicCurrencyDisplayer { HitTarget = false },
    };

    protected override void OnCreated()
    {
        UIScreen.OnOpen.Subscribe(this, screen =>
        {
            open.Add(screen);
            Follow();
        });
        UIScreen.OnClose.Subscribe(this, screen =>
        {
            open.Remove(screen);
            Follow();
        });
        GameManager.OnStateChange.Subscribe(this, _ => Follow());
        Fingers.Tapped.Subscribe(this, finger =>
        {
            if (IsOverScraps(finger.Position)) UIManager.Toast("Dismantle items in your loadout to gain Scraps");
        });
        ResourceManager.onAmountChanged.Subscribe(this, (resource, now, before) =>
        {
            var each = Array.Find(shown, one => one.Resource == resource);
            if (each != null) (each.Before, each.Since) = (before, now == before ? Calm : 0);
        });
    }

    protected override void OnFrame()
    {
        foreach (var each in shown) each.Since += Clock.Delta;
    }

    /// The screen that opened last decides. In a raid the HUD counts what is carried instead.
    void Follow()
    {
        DisplayCurrency(open.Count > 0 ? open[^1].CurrencyDisplay
            : GameManager.Instance?.currentState == GameManager.State.Game ? TypeCurrencyDisplay.None : TypeCurrencyDisplay.All);
        var isAlone = open.Exists(static screen => screen.FillsWindow);
        Rectangle.Anchored = Rectangle.Anchored with { X = isAlone ? AtTheEdge : BesideButtons };
    }

    bool IsOverScraps(Vector2 pixel)
    {
        if (Type != TypeCurrencyDisplay.All || !Rectangle.ScreenToLocal(pixel, out var local)) return false;
        var place = Rectangle.Size * (Vector2.One - Rectangle.Pivot) - local;
        if (place.Y < 0 || place.Y > Rectangle.Size.Y) return false;
        foreach (var each in shown)
        {
            var width = Counter.Width($"{each.Resource.amount:N0}");
            if (each.Icon == Icon.Tools) return place.X >= 0 && place.X <= width;
            place.X -= width + Gap;
        }
        return false;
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
