/*
 * Shows the current battle pass with its title, time left and progress, and below them either the
 * track of rewards or the missions. Build puts the parts together once, while Bind makes a new
 * track whenever the manager holds another pass. Show, and a change of the pass while the screen
 * is open, first call Bind and then refresh the track and the progress, which both need the bound
 * track. Whether the track's parent is active also tells which page is visible, and so what the
 * news dot counts.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows the battle pass: all its rewards, and those that can be collected now.</summary>
public sealed class BattlePassScreen : UIScreen
{
    /// <summary>
    /// The two bands share the track's height of 772: premium from 0 to 334, free from 438 to 772.
    /// Their middles, 167 and 605, are passed to Side in Build and stand as constants in
    /// BattlePassUI too, so these numbers must change together.
    /// </summary>
    private const float Top = 262, Foot = 46, Left = 400, BandHeight = 334, FreeBand = 438;

    private readonly BattlePassProgressStepUI _progressStepUI = new();
    private readonly ScrollArea _list = new() { Horizontal = true, Vertical = false };
    private readonly UiRect _parentBattlePassUI;
    private readonly UiRect _bands = new("Bands", At.Full()) { HudParts.Drawing(PaintBands) };
    private readonly JuicyButton _buttonAccessMissionUI = new() { Caption = "Missions" };
    private readonly NotificationDotController _news = new();
    private readonly BattlePassMissionUI _battlePassMissionUI = new();
    private BattlePassUI? _battlePassUI;
    /// <summary>
    /// Changes only in Bind, together with _battlePassUI. Both are null until the first Bind.
    /// </summary>
    private BattlePass? _shown;
    private ButtonSetPriority? _pointedOut;

    /// <summary>
    /// The track begins at 400 - 30 = 370. Its own Edge of 30 then brings the first step to Left,
    /// with room for the glow before it.
    /// </summary>
    private BattlePassScreen() => _parentBattlePassUI = new("Track", At.Full(Left - BattlePassUI.Edge, 0, 0, 0)) { _list, new UiRect("Nothing yet") };

    public override bool CanClose => true;
    public BattlePassUI? Track => _battlePassUI;
    public BattlePassMissionUI Missions => _battlePassMissionUI;
    public BattlePassProgressStepUI Progress => _progressStepUI;

    /// <summary>Counts what can be collected on the page that isn't visible: missions or rewards.</summary>
    public NotificationDotController News => _news;

    private static BattlePassManager Manager => BattlePassManager.Instance!;
    private static string TextTimerBP => Manager.TimeLeft;

    public static UiRect Build()
    {
        var screen = new BattlePassScreen { Content = new("Content", At.Full()), TypeScreen = ScreenType.BattlePassScreen, FillsWindow = true };
        var room = MenuBackdrop.Build("Battle pass", screen.Hide, light: new(0, 240));
        room.Add(new UiRect("Season", new(Corner.TopLeft, Corner.TopRight, new(0, -180), new(-2 * MenuBackdrop.Margin, 100)))
        {
            HudParts.Drawing(screen.PaintSeason), screen.BuildProgress(),
        });
        var free = Side("Free", Icon.Gift, Theme.Own, "Missions pay the points.", 605, hasButton: true);
        free.Add(new UiRect("Missions", At.Bottom(0, 56, 292, 64)) { screen._buttonAccessMissionUI });
        free.Add(new UiRect("New", At.BottomRight(-28, 86, 40, 36)) { screen._news });
        // Centres the rewards in the room between Top and Foot: (46 - 262) / 2 = -108, which is
        // 108 below the middle.
        room.Add(new UiRect("Rewards", new(Corner.Left, Corner.Right, new(0, (Foot - Top) / 2), new(0, BattlePassUI.Height)))
        {
            screen._bands, screen._parentBattlePassUI,
            Side("Premium", Icon.Crown, Theme.Gold, "One more reward at <b>every step</b>, free as well.", 167), free,
        });
        room.Add(screen._battlePassMissionUI.Dress(At.Full(Left, Top + 24, 20, Foot)));
        screen.Content.Add(room);
        return Frame("Battle pass", screen);
    }

    public override void Show()
    {
        // Must come first, since the next two calls use the track that it makes. The progress is
        // then set at once, because an animation would start from the values shown last.
        Bind();
        _battlePassUI!.UpdateBattlePassUI();
        UpdateProgress(animated: false);
        base.Show();
    }

    public override void OnShow()
    {
        // Nothing scrolls if there is no reward to see. With 10 steps, all reached and collected,
        // FirstToSee looks for index 20, finds none and returns null.
        if (_battlePassUI?.FirstToSee() is { } first) _list.ScrollTo((UiRect)first.Node);
    }

    public override void OnHide()
    {
        // Returns to the track, so that the screen doesn't open on the missions next time.
        DisplayMission(false);
        _pointedOut?.HidePriority();
    }

    /// <summary>For the lesson about the battle pass: points out the first reward that can be collected. Nothing else can be pressed during that
    /// lesson.</summary>
    public void SelectFirstRewardAvailable()
    {
        if (_battlePassUI?.SelectFirstAvailableRewardTutorial() is not { ButtonCollect.Node: var place })
        {
            Log.Error("No Reward Available");
            return;
        }

        // Takes the component that an earlier call left on the button, so that a second one isn't
        // added.
        _pointedOut = place.Get<ButtonSetPriority>() ?? place.Add<ButtonSetPriority>();
        _pointedOut.SetPriority(true, isTutorial: true);
    }

    /// <summary>Shows the missions in place of the track, or the track again.</summary>
    public void DisplayMission(bool display)
    {
        if (display) _battlePassMissionUI.Show();
        else _battlePassMissionUI.Hide();
        // The side panels stay visible on both pages, because the button that leads back is on one
        // of them.
        _parentBattlePassUI.Active = _bands.Active = !display;
        _buttonAccessMissionUI.Caption = display ? "Rewards" : "Missions";
        // Comes after the switch, since CountNews reads from the track's parent which page is
        // visible.
        CountNews();
    }

    protected override void OnCreated()
    {
        // An active track means that the missions are hidden, so passing its state on switches the
        // page.
        _buttonAccessMissionUI.Clicked.Subscribe(this, () => DisplayMission(_parentBattlePassUI.Active));
        MissionManager.OnStaticMissionCompleted.Subscribe(this, _ => CountNews());
        MissionManager.OnStaticMissionEnded.Subscribe(this, _ => CountNews());

        // Builds the track before the screen opens, since that takes a moment.
        BattlePassManager.OnSetCurrentBattlePass.Subscribe(this, _ => Bind());
        BattlePassManager.OnStaticCollectReward.Subscribe(this, Follow);
        BattlePassManager.OnChanged.Subscribe(this, () =>
        {
            // A closed screen can skip this, since Show binds the pass and refreshes the track and
            // progress itself.
            if (!IsOpen) return;
            Bind();
            _battlePassUI!.UpdateBattlePassUI();
            UpdateProgress(animated: true);
            CountNews();
        });
    }

    protected override void OnStarted() => CountNews();

    /// <summary>Scrolls to the next reward that can be collected. Keys collect rewards from left to right, and only visible ones.</summary>
    private void Follow(RewardBP collected)
    {
        // Starts at the collected reward, so one further left is never chosen. After the free
        // reward of a step, the premium one of the same step is looked at first. If none follows,
        // the list stays where it is.
        var fromCollected = _battlePassUI?.Rewards.SkipWhile(reward => reward.Reward != collected);
        if (fromCollected?.FirstOrDefault(static reward => reward.Reward.CanCollect) is { } next) _list.Reveal((UiRect)next.Node);
    }

    private void CountNews() => _news.NotificationCount =
        _parentBattlePassUI.Active ? BattlePassMissionUI.CountCompleted() : Manager.Current.GetAvailableRewardCount();

    private UiRect BuildProgress() => new("Progress", At.Full(280, 0, 340, 0)) { _progressStepUI };

    /// <summary>Builds the track again if the pass is another one, as after a load.</summary>
    private void Bind()
    {
        // With the same pass the track is kept, and its scroll position with it.
        if (_shown == Manager.Current) return;
        _shown = Manager.Current;
        _battlePassUI = new(_shown);
        // Removes the placeholder or the old track. The scroll area _list belongs to the parent
        // and serves the new track too.
        _parentBattlePassUI.DestroyChildren();
        _parentBattlePassUI.Add(_battlePassUI.Dress());
    }

    private void UpdateProgress(bool animated)
    {
        // With 570 points, two steps reached, the second at 500 and the third at 750, this gives
        // step 2, 70 gained and a span of 250. After the last step it gives 1 of 1 and the end.
        var (step, gained, span, end) = _battlePassUI!.NextStep();
        _progressStepUI.UpdateProgress(step, gained, span, end, animated);
    }

    /// <summary>
    /// Static because the initializer of _bands passes it on, and a field initializer can't use
    /// instance methods.
    /// </summary>
    private static void PaintBands(Painter paint, Rect area)
    {
        Band(area.Y, Theme.Gold);
        Band(area.Y + FreeBand, Theme.Own);

        void Band(float y, Color color) => paint.Fill(new(area.X, y, area.Width, BandHeight), 0, new Ramp(color.Fade(.10f), color.Fade(.03f)));
    }

    /// <summary>
    /// The middle is measured down from the upper edge of the rewards and negated, as y grows
    /// upwards here. With a button, the words move to the top and leave the lower part free for it.
    /// </summary>
    private static UiRect Side(string title, int icon, Color color, string words, float middle, bool hasButton = false) => new(title, At.TopLeft(190, -middle, 340, 288))
    {
        HudParts.Drawing((paint, area) =>
        {
            paint.HighShadow(area, Theme.Wide);
            paint.Fill(area, Theme.Wide, new Ramp(Colors.Mix(Theme.Panel.Top, color, .2f), Theme.Panel.Bottom));
            paint.Stroke(area, Theme.Wide, Theme.Border, new Ramp(color.Fade(.9f), color.Fade(.3f)));
            paint.Icon(icon, Theme.LargeIcon, new(area.X + 52, area.Y + 52), color);
            paint.Text(Theme.Title, title, new(area.X + 92, area.Y + 52), Theme.Text);
        }),
        new UiRect("Words", At.Full(28, 96, 20, 20))
        {
            new Text
            {
                Value = words, Style = Theme.Caption, Color = Theme.Text.Fade(.85f), Align = hasButton ? Corner.TopLeft : Corner.Left,
                HitTarget = false,
            },
        },
    };

    private void PaintSeason(Painter paint, Rect area)
    {
        // There is no title to draw before the first Bind.
        if (_shown == null) return;
        paint.Panel(area);
        Heading.Draw(paint, new(area.X + 24, area.Centre.Y), _shown.Data.Title);
        var width = paint.Width(Theme.Label, TextTimerBP);
        paint.Text(Theme.Label, TextTimerBP, new(area.Right - 24, area.Centre.Y), Theme.Muted.Lighter(.2f), Align.Right);
        // The text ends 24 before the right edge, so the clock is centred 24 to the left of where
        // it begins: for a width of 100, at 148 from the edge.
        paint.Icon(Icon.Clock, Theme.SmallIcon, new(area.Right - 48 - width, area.Centre.Y), Theme.Muted);
    }
}
