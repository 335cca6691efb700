using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A panel with short calls to other players, mates and enemies alike. One press sends a call. The panel slides away by itself.</summary>
public sealed class BarkingWidgetController : Component
{
    private const float Hidden = -300, SlideSeconds = .25f, Headroom = 24;

    private readonly UiRect _selfRectTransform = new("Panel", At.Bottom(0, SquadCallPanel.Height / 2, SquadCallPanel.Width, SquadCallPanel.Height));
    private float _elapsedTimeSinceShown;

    public float DelayBeforeAutoHide { get; init; } = 3;
    public bool IsShown { get; private set; }
    public Notice Shown { get; } = new();

    /// <summary>Builds the button that opens the panel, and the field that holds the panel. It slides up from behind the field's lower edge.</summary>
    public static UiRect[] Build()
    {
        var widget = new BarkingWidgetController();
        var toggle = new JuicyButton { Style = ButtonStyle.Tool, Icon = Icon.Message, Key = Key.B };
        toggle.Clicked.Subscribe(widget, widget.OnShowHideButtonClicked);
        var field = new UiRect("Calls", At.Bottom(-50, 260 + Headroom / 2, SquadCallPanel.Width + 2 * Headroom, SquadCallPanel.Height + Headroom))
        {
            widget, widget._selfRectTransform,
        };
        field.Clips = true;
        widget.Fill();
        return
        [
            new("Call", At.BottomLeft(60, 60, 80, 80)) { toggle, HudParts.KeyCapOf(Key.B) },
            field,
        ];
    }

    public void OnShowHideButtonClicked()
    {
        if (IsShown) Hide();
        else Show();
    }

    public void Show()
    {
        Slide(0, Ease.OutBack);
        IsShown = true;
        _elapsedTimeSinceShown = 0;
        Shown.Raise();
    }

    public void Hide()
    {
        Slide(Hidden, Ease.InBack);
        IsShown = false;
    }

    /// <summary>Sends the call even if the panel is already sliding away: the player may have pressed at the last moment.</summary>
    public void OnBarkButtonClicked(BarkType type)
    {
        MultiplayerManager.Send(new BarkCommand { Source = Q.Me, Type = type });
        Hide();
    }

    protected override void OnFrame()
    {
        if (!IsShown) return;
        if (_elapsedTimeSinceShown >= DelayBeforeAutoHide) Hide();
        _elapsedTimeSinceShown += Clock.Delta;
    }

    private void Slide(float height, Ease ease)
    {
        Tweens.Kill(_selfRectTransform);
        _selfRectTransform.Active = true;
        var way = _selfRectTransform.Anchored with { Y = SquadCallPanel.Height / 2 + height };
        _selfRectTransform.Anchored(way, SlideSeconds).Ease(ease).OnComplete(() => _selfRectTransform.Active = height == 0);
    }

    private void Fill()
    {
        _selfRectTransform.Add(new Plate(PlateStyle.Glass) { Radius = Theme.Wide });
        var panel = new Engine.Drawing.Rect(0, 0, SquadCallPanel.Width, SquadCallPanel.Height);
        foreach (var data in BarkData.All)
        {
            var button = new JuicyButton
            {
                Style = ButtonStyle.Second with { Icon = Theme.Accent.Lighter(.25f) },
                Icon = data.Look.Icon, Caption = data.Look.Text, Lettering = Theme.Caption,
            };
            button.Clicked.Subscribe(this, () => OnBarkButtonClicked(data.Type));
            Place((int)data.Type, button);
        }
        var close = new JuicyButton { Style = ButtonStyle.Tool, Icon = Icon.ChevronDown, OtherKey = Key.Escape };
        close.Clicked.Subscribe(this, Hide);
        Place(BarkData.All.Count, close);
        _selfRectTransform.Anchored = new(0, SquadCallPanel.Height / 2 + Hidden);
        _selfRectTransform.Active = false;

        void Place(int index, JuicyButton button)
        {
            var area = SquadCallPanel.ButtonArea(panel, index);
            var place = At.TopLeft(area.Centre.X, -area.Centre.Y, area.Width, area.Height);
            _selfRectTransform.Add(new UiRect(button.Caption, place) { button });
        }
    }
}
