using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Wording = Draskel.Engine.Lettering.TemporaryText;

namespace Draskel.Client;

/// <summary>Shows the player's money, and counts it up and down.</summary>
public sealed class DynamicCurrencyDisplayer : Graphic
{
    private const float Gap = 24, Calm = 10, BesideButtons = -654, AtTheEdge = -372, MoreWidth = 64;

    /// <summary>How far the display is from the screen's upper edge. <c>High</c>: in line with the buttons of the headquarters. <c>BelowRanks</c>: below a
    /// raid's leaderboard.</summary>
    private const float High = -56, BelowRanks = -204;

    /// <summary>How long the other currencies stay open, and how long an amount turns red when the player can't pay a price.</summary>
    private const float DelayCloseMoreCurrency = 3, Red = .4f;

    private sealed class Shown(Func<Resource> resource, int icon, Color color)
    {
        public Resource Resource => resource();
        public int Icon => icon;
        public Color Color => color;
        public int Before { get; set; }
        public float Since { get; set; } = Calm;
        public float SinceRefusal { get; set; } = Calm;
        public int Counted => Counter.Value(Before, Resource.Amount, Since);

        /// <summary>The area that can be pressed.</summary>
        public UiRect Place { get; } = new("Money", At.Right(0, 0, 0, Counter.Height));

        public float Width
        {
            get
            {
                Wording amount = $"{Resource.Amount:N0}";
                return Counter.Width(amount.Text);
            }
        }
    }

    private readonly Shown[] _shown =
    [
        new(() => ResourceManager.Instance!.Gold, Icon.Coins, Theme.Gold),
        new(() => ResourceManager.Instance!.HardCurrency, Icon.Gem, Theme.Gems),
        new(() => ResourceManager.Instance!.Scraps, Icon.Tools, Theme.Scraps),
    ];

    /// <summary>Keeps the HUD's texts below the gold that is visible on the flight home.</summary>
    private readonly UiRect _roomAboard = new("Room for gold", At.TopRight(-152, 0, 240, 0));

    private readonly List<UIScreen> _open = [];
    private readonly UiRect _buttonMoreResources = new("More", At.Right(0, 0, MoreWidth, Counter.Height));

    /// <summary>How far all but the first currency are opened, from 0 to 1.</summary>
    private float _opened = 1;
    private Tween? _tweenMove;

    /// <summary>Where the last coins have set out, and how long ago.</summary>
    private Vector3 _coinsFrom;
    private float _sinceCoins = Calm;

    /// <summary>The player is on the flight home, and no screen is open.</summary>
    private bool _isAboard;

    public TypeCurrencyDisplay Type { get; private set; } = TypeCurrencyDisplay.All;

    /// <summary>The amount of gold that is visible while it counts up or down.</summary>
    public int ShownGold => _shown[0].Counted;

    /// <summary>All currencies are open, or will be in a moment.</summary>
    public bool AlreadyShow { get; private set; } = true;

    public static UiRect Build()
    {
        var displayer = new DynamicCurrencyDisplayer { HitTarget = false };
        var more = new JuicyButton { Icon = Icon.ChevronLeft, Style = ButtonStyle.Tool, Clicked = { () => displayer.ShowMoreResource(hide: true) } };
        displayer._buttonMoreResources.Add(more);
        var row = new UiRect("Currencies", At.TopRight(BesideButtons, High, 680, 64))
        {
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Currencies }, displayer, displayer._buttonMoreResources.Inactive(),
        };
        foreach (var each in displayer._shown)
        {
            // The ring that the arrow keys move skips this button: players who use keys can open the shop itself.
            each.Place.Add(new Button { TakesRing = false, Clicked = { () => TellMore(each.Icon) } });
            row.Add(each.Place);
        }
        return row;
    }

    public void DisplayCurrency(TypeCurrencyDisplay type)
    {
        if (type == Type) return;
        Type = type;
        if (type == TypeCurrencyDisplay.Currency) HideMoreCurrency();
        else if (type == TypeCurrencyDisplay.All) ShowMoreResource(hide: false);
        _buttonMoreResources.Active = type == TypeCurrencyDisplay.Currency;
    }

    /// <summary>Opens the other currencies. <c>hide</c>: they close again by themselves.</summary>
    public void ShowMoreResource(bool hide)
    {
        if (AlreadyShow) return;
        AlreadyShow = true;
        CancelInvoke(HideMoreCurrency);
        _tweenMove?.Kill();
        _tweenMove = _buttonMoreResources.Scale(0, .15f).Ease(Ease.InBack).OnComplete(() => _tweenMove = Open(1, .25f, Ease.OutBack));
        if (hide) Invoke(HideMoreCurrency, DelayCloseMoreCurrency);
    }

    public void HideMoreCurrency()
    {
        CancelInvoke(HideMoreCurrency);
        AlreadyShow = false;
        _tweenMove?.Kill();
        _tweenMove = Open(0, .25f, Ease.InBack).OnComplete(() => _tweenMove = _buttonMoreResources.Scale(1, .15f).Ease(Ease.OutBack));
    }

    /// <summary>Lets coins fly to the gold counter from a place on the screen, given in world coordinates. Gold that the player gets while they fly is counted
    /// when the first coin arrives.</summary>
    public void FlyCoinsFrom(Vector3 from)
    {
        _coinsFrom = from;
        _sinceCoins = 0;
        if (_shown[0].Since >= 0)
        {
            _shown[0].Before = _shown[0].Resource.Amount;
            _shown[0].Since = -CoinFlight.FlightSeconds;
        }
    }

    private Tween Open(float to, float seconds, Ease ease) => Tweens.To(this, () => _opened, share => _opened = share, to, seconds).Ease(ease);

    protected override void OnCreated()
    {
        UIScreen.OnOpen.Subscribe(this, screen =>
        {
            _open.Add(screen);
            Follow();
        });
        UIScreen.OnClose.Subscribe(this, screen =>
        {
            _open.Remove(screen);
            Follow();
        });
        GameManager.OnStateChange.Subscribe(this, _ => Follow());

        // At the end of a raid its loot becomes the player's own money, so the display may appear.
        RaidEndManager.OnOver.Subscribe(this, _ => Follow());
        ResourceManager.OnPaymentRefused.Subscribe(this, resource => Array.Find(_shown, one => one.Resource == resource)?.SinceRefusal = 0);
        ResourceManager.OnAmountChanged.Subscribe(this, (resource, now, before) =>
        {
            var each = Array.Find(_shown, one => one.Resource == resource);
            if (each == null || each.Since < 0) return;
            each.Before = before;
            each.Since = now == before ? Calm : 0;
        });
    }

    /// <summary>The room begins at the screen's upper edge. So it comes before all texts, and is never moved itself.</summary>
    protected override void OnStarted() =>
        HUDManager.Instance?.HudLayout.AtRight(_roomAboard, 0, () => _isAboard ? Counter.Height / 2 - BelowRanks : 0);

    protected override void OnFrame()
    {
        _sinceCoins += Clock.Delta;
        foreach (var each in _shown)
        {
            each.Since += Clock.Delta;
            each.SinceRefusal += Clock.Delta;
        }
        if (ResourceManager.Instance == null) return;
        if (_buttonMoreResources.Active) _buttonMoreResources.Anchored = new(-_shown[0].Width - Gap - MoreWidth / 2, 0);
        var right = 0f;
        foreach (var each in _shown)
        {
            var width = each.Width;
            each.Place.Active = Type == TypeCurrencyDisplay.All;
            (each.Place.Anchored, each.Place.SizeDelta) = (new(right - width / 2, 0), new(width, Counter.Height));
            right -= width + Gap;
        }
    }

    private static void TellMore(int icon)
    {
        if (icon == Icon.Tools) UIManager.Toast($"Scrap things in your stash to get scraps{(SellButton.IsOffered ? "" : ", once the shop is open")}");
        else if (BuildingsManager.Instance is { Buildings: { } home } && home.IsOpen(BuildingsManager.BuildingShopId))
            UIManager.Instance!.ShowPopup<CurrencyShopScreen>();
    }

    /// <summary>Shows the currencies that the last opened screen asks for. If no screen is open during a raid, it shows none until the player has won, because
    /// the HUD counts the gold that he carries.</summary>
    private void Follow()
    {
        var isInRaid = GameManager.IsInRaid;
        var hasWon = isInRaid && RaidEndManager.Instance is { End: RaidEnd.Won };
        DisplayCurrency(_open.Count > 0 ? _open[^1].CurrencyDisplay
            : hasWon ? TypeCurrencyDisplay.Currency
            : isInRaid ? TypeCurrencyDisplay.None
            : TypeCurrencyDisplay.All);
        var isAlone = _open.Exists(static screen => screen.FillsWindow);
        _isAboard = hasWon && _open.Count == 0;
        Rectangle.Anchored = new(isAlone || _isAboard ? AtTheEdge : BesideButtons, _isAboard ? BelowRanks : High);

        // The button for more currencies is hidden on the flight home, where the player can't buy anything.
        _buttonMoreResources.Active = Type == TypeCurrencyDisplay.Currency && !_isAboard;
    }

    protected override void Paint(Painter paint, Rect area)
    {
        if (ResourceManager.Instance == null) return;
        var right = area.Right;
        for (var i = 0; i < _shown.Length && Type != TypeCurrencyDisplay.None; i++)
        {
            if (i > 0 && _opened <= 0) break;
            var each = _shown[i];
            using var size = paint.Scaled(new(right, area.Centre.Y), i == 0 ? 1 : _opened);
            right -= Gap + Counter.Draw(paint, new(right, area.Centre.Y), each.Icon, each.Color, each.Counted, each.Since,
                Easing.Pulse(each.SinceRefusal / Red));
        }
        if (Type != TypeCurrencyDisplay.None) PaintCoins(paint, area);
    }

    private void PaintCoins(Painter paint, Rect area)
    {
        var from = Rectangle.ToLocal(_coinsFrom);
        var corner = new Vector2(area.X + Rectangle.Pivot.X * area.Width, area.Bottom - Rectangle.Pivot.Y * area.Height);
        var counter = new Vector2(area.Right - _shown[0].Width + Counter.Height / 2, area.Centre.Y);
        CoinFlight.Draw(paint, corner + new Vector2(from.X, -from.Y), counter, _sinceCoins);
    }
}
