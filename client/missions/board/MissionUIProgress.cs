using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A card that slides in from above when a mission is half done, and again when it is completed. Several are shown one after the other.</summary>
public sealed class MissionUIProgress : Component
{
    public const float Width = 520, Height = 96, Room = Width - Left - Right;
    private const float Left = 96, Right = 140;
    private const float Duration = .5f, HoldSeconds = 2, PinSeconds = .25f, PinSize = 2;

    private readonly List<Mission> _queueMission = [];
    private readonly Text _title = HudParts.Label(Theme.Body);
    private readonly CompletionIcon _pin = new();
    private readonly FadeGroup _fading = new();
    private readonly UiRect _card = new UiRect("Card", At.Full()).Inactive();
    private Sequence? _seq;

    /// <summary>How far the card has left its place. 0: it is in its place. 1: it is out of the screen.</summary>
    private float _hiddenShare = 1;

    // How far the bar has moved, from 0 at its start to 1 at its end.
    private float _barShare;
    private float _barFrom;
    private int _countFrom, _progress, _goal = 1, _gold;

    /// <summary>True: the card has to wait, since the player looks at something more important.</summary>
    public Func<bool> MustWait { get; init; } = static () => false;

    /// <summary>The mission's progress, such as "13 / 25".</summary>
    public Text ProgressText { get; } = HudParts.Label(Theme.Label);
    public string Title => _title.Value;
    public bool IsShown => _seq != null;

    private UiRect Lane => (UiRect)Node.Parent!;

    public UiRect Dress()
    {
        _title.Align = Corner.Left;
        ProgressText.Align = Corner.Right;
        _card.Add(_fading);
        _card.Add(HudParts.Drawing(Paint));
        _card.Add(new UiRect("Title", At.Full(Left, 10, Right, 46)) { _title });
        _card.Add(new UiRect("Pin", At.Left(48, 0, 64, 64)) { _pin });
        _card.Add(new UiRect("Count", At.TopRight(-94, -32, 140, 44)) { ProgressText });
        return new("Mission popup", At.Size(Width, Height)) { this, _card };
    }

    /// <summary>Adds a card for this mission behind the cards that wait already. A mission that waits isn't added again: its card will show the newest
    /// progress.</summary>
    public void TryDisplayMissionProgress(Mission mission)
    {
        var waiting = _queueMission.Skip(IsShown ? 1 : 0);
        if (Shows(mission) && !waiting.Contains(mission)) _queueMission.Add(mission);
    }

    /// <summary>Whether cards show the mission's progress. False for a mission with <c>TrackUI</c>, because the player sees it in a row on the screen, in his
    /// first raids, too. Also false for a mission with a single step, and for one of the story.</summary>
    public static bool Shows(Mission mission) => mission is { TargetProgress: > 1, TrackUI: false, Type: not Mission.TypeMission.Story };

    /// <summary>Slides the card in. <c>gold</c>: what the mission has paid.</summary>
    public void DisplayMissionProgress(string title, int progress, int goal, int gold = 0)
    {
        // Shows no more than the goal: the player may have gone on while the card waited for its turn.
        progress = Math.Min(progress, goal);
        _title.Value = title == "" ? "No Description !" : title;
        _progress = progress;
        _goal = goal;
        _gold = gold;

        var isDone = progress >= goal;

        // The bar of a completed mission starts in the middle, because an earlier card has usually shown its first half.
        _barFrom = isDone ? .5f : 0;
        _countFrom = isDone ? goal / 2 : 0;
        Fill(0);
        _pin.IsDone = false;
        _pin.Node.LocalScale = Vector3.One;
        ProgressText.Enabled = true;
        _seq = Tweens.Sequence()
            .Append(Tweens.To(this, static () => 1f, share => _hiddenShare = share, 0f, Duration).Ease(Ease.OutBack))
            .Append(Tweens.To(this, static () => 0f, Fill, 1f, Duration).Ease(Ease.OutCubic));
        if (isDone)
        {
            // Shows the reward only after the bar is full, since it takes the place of the numbers.
            _seq.Callback(() =>
            {
                _pin.IsDone = true;
                _pin.Node.LocalScale = new(PinSize);
                ProgressText.Enabled = gold == 0;
            });
            _seq.Append(_pin.Node.Scale(1, PinSeconds).Ease(Ease.OutBounce));
            if (gold > 0) _seq.Callback(SendCoins);
        }

        _seq.Interval(HoldSeconds)
            .Append(Tweens.To(this, static () => 0f, share => _hiddenShare = share, 1f, Duration).Ease(Ease.InBack))
            .OnComplete(Finish);
    }

    /// <summary>Sets how far the bar has moved. The number goes up with it.</summary>
    private void Fill(float share)
    {
        _barShare = share;
        ProgressText.Value = $"{_countFrom + (int)MathF.Round((_progress - _countFrom) * share):N0} / {_goal:N0}";
    }

    /// <summary>Lets coins fly to the display of the player's money. There is none in a raid.</summary>
    private void SendCoins()
    {
        if (GameManager.IsAtHome)
            Scenes.Find<DynamicCurrencyDisplayer>()?.FlyCoinsFrom(Node.ToWorld(new(Width / 2 - 90, Height / 2 - 32, 0)));
    }

    /// <summary>Hides the card at once.</summary>
    public void CleanProgressUI()
    {
        _seq?.Kill();
        _seq = null;
        _hiddenShare = 1;
        PlaceCard();
    }

    protected override void OnCreated()
    {
        MissionManager.OnStaticMissionCompleted.Subscribe(this, TryDisplayMissionProgress);
        MissionManager.OnStaticMissionProgressHalfChanged.Subscribe(this, TryDisplayMissionProgress);

        // Removes the card when a session ends: this has killed all tweens, so the card would stand still for ever.
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
        {
            if (_seq != null) Finish();
        });
    }

    /// <summary>The HUD places <c>Lane</c> where there is room, and the card slides inside of it.</summary>
    protected override void OnStarted() => HUDManager.Instance?.HudLayout.InMiddle(Lane, 208, () => IsShown ? Height : 0);

    protected override void OnFrame()
    {
        if (IsShown && MustWait()) CleanProgressUI();
        else if (!IsShown && _queueMission is [var next, ..] && !MustWait())
            DisplayMissionProgress(next.GetDescription(), next.CurrentProgress, next.TargetProgress, next.GoldAtOnce);
    }

    protected override void OnLateFrame() => PlaceCard();

    /// <summary>Moves the card between its place and the screen's upper edge. While the character is near that edge, the HUD moves <c>Lane</c> down, so the
    /// card has further to go.</summary>
    private void PlaceCard()
    {
        ((UiRect)Node).Anchored = new(0, _hiddenShare * (Height - Lane.Anchored.Y));

        // Fades the card on its way, where it would cover the text of the gauge above it.
        _card.Active = _hiddenShare < 1;
        _fading.Alpha = Math.Clamp(1 - 6 * _hiddenShare, 0, 1);
    }

    private void Finish()
    {
        CleanProgressUI();
        if (_queueMission.Count > 0) _queueMission.RemoveAt(0);
    }

    private void Paint(Painter paint, Rect area)
    {
        paint.HighShadow(area, Theme.Wide);
        paint.Glass(area, Theme.Wide);
        var barTo = Math.Min(1, _progress / (float)_goal);
        Bar.Draw(paint, new(area.X + 94, area.Y + 56, area.Width - 118, 20), _barFrom + (barTo - _barFrom) * _barShare, Theme.Own);
        if (!_pin.IsDone || _gold == 0) return;
        var end = new Vector2(area.Right - 24, area.Y + 32);
        var width = paint.Text(Theme.Label, $"+{_gold}", end, Theme.Gold.Lighter(.2f), Align.Right);
        paint.Icon(Icon.Coins, Theme.SmallIcon, end - new Vector2(width + 18, 0), Theme.Gold);
    }

    /// <summary>The sign on the card: crosshairs, or a tick once the mission is completed.</summary>
    private sealed class CompletionIcon : Graphic
    {
        public CompletionIcon() => HitTarget = false;

        public bool IsDone { get; set; }

        protected override void Paint(Painter paint, Rect area)
        {
            paint.Disc(area.Centre, 32, IsDone ? Theme.Good : new Ramp(Theme.Accent.Lighter(.15f), Theme.Accent));
            paint.LitEdge(area, 32, .5f, 0);
            paint.Icon(IsDone ? Icon.Check : Icon.Crosshairs, Theme.MediumIcon, area.Centre, Theme.OnAccent);
        }
    }
}
