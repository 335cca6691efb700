using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The screen at a raid's end: what the raid has brought or cost, and the button that leads home. Loot and experience stand side by side, and are
/// counted one after the other.</summary>
public abstract class EndScreen : UIScreen
{
    protected const float XpDelay = .5f;
    private const float ButtonSeconds = .5f;

    private static readonly Color Night = Colors.Hex(0x151836), Evening = Colors.Hex(0x1B1430);

    /// <summary>The page with the loot, the experience and the raid's figures.</summary>
    protected readonly UiRect FirstPage = new("Result", At.Full());

    private readonly UiRect _figures = new("Figures", At.Top(0, -182, 1880, 44)) { new Row { Spacing = 12, Align = .5f } };
    private readonly Text _skipHint = new() { Value = "Click to skip the counting", Style = Theme.Caption, HitTarget = false };
    private readonly MatchScoreboard _teams = new();
    private (string OfRaid, string OfMatch) _headlines;
    private float _shownAt;

    public override bool CanClose => true;
    public override bool TakesStage => true;
    public LootEndScreen ScreenLoot { get; } = new();
    public SharedEndScreen ScreenLevelUp { get; } = new();
    public Text EloText { get; } = HudParts.Label(Theme.Label);
    public Text KillText { get; } = HudParts.Label(Theme.Label);
    public Text DamagesText { get; } = HudParts.Label(Theme.Label);
    public Text DurationText { get; } = HudParts.Label(Theme.Label);

    /// <summary>The button that leads home. It appears when everything is counted.</summary>
    public UiRect FinalButton { get; private set; } = null!;

    /// <summary>Whether the result was already presented since the screen was shown. It is presented only once, because the player is also paid what is
    /// counted.</summary>
    protected bool IsPresented { get; private set; }

    public string Headline { get; private set; } = "";

    protected static PlayData Mode => RaidEndManager.Instance?.Last?.Mode ?? GameManager.Instance!.PlayData;
    protected abstract string Title { get; }

    /// <summary>Closes all other screens first: they belong to the raid, and would still be open at home.</summary>
    public override void Show()
    {
        if (!IsOpen) UIManager.Instance?.HideAll();
        base.Show();
    }

    public virtual void DisplayContinue()
    {
        _skipHint.Enabled = false;
        FinalButton.PopIn(ButtonSeconds);
    }

    public override void OnHide()
    {
        IsPresented = false;
        LogTolvanhex.Game.Log($"[{Title}] - UnRegister");
    }

    /// <summary>False: the result is presented already. That is logged as <c>warning</c>.</summary>
    protected bool TryPresent(string warning)
    {
        if (IsPresented)
        {
            Log.Warn(warning);
            return false;
        }
        IsPresented = true;
        _shownAt = Clock.Time;
        FinalButton.Active = false;
        FirstPage.Active = true;
        ScreenLevelUp.Init();

        // A match brings no loot. So its screen shows how the teams have fought.
        var isMatch = !Mode.IsForLoot;
        Headline = isMatch ? _headlines.OfMatch : _headlines.OfRaid;
        _teams.Node.Active = isMatch;
        if (isMatch) _teams.Fill();
        ScreenLevelUp.Node.Active = !isMatch || ScreenLevelUp.Note.Length == 0;
        LogTolvanhex.Game.Log($"[{Title}] - Register");
        return true;
    }

    protected UiRect Dress((string OfRaid, string OfMatch) headlines, Color color, UiRect backdrop, Action leave)
    {
        _headlines = headlines;
        var skip = new Button { Key = Key.F, TakesRing = false };
        skip.Clicked.Subscribe(this, Skip);
        Content.Add(skip);
        Content.Add(backdrop);
        Content.Add(new UiRect("Shade", At.Full()) { HudParts.Drawing(PaintShade) });
        Content.Add(FirstPage);
        FirstPage.Add(new UiRect("Headline", At.Full()) { HudParts.Drawing((paint, area) => PaintHeadline(paint, area, color)) });
        FirstPage.Add(_figures);
        FirstPage.Add(ScreenLoot.Dress(At.Middle(-600, -26, 640, 660)));
        FirstPage.Add(ScreenLevelUp.Dress(At.Middle(600, -26, 640, 660)));
        FirstPage.Add(_teams.Dress(At.Middle(0, 60, 520, 300)));
        Content.Add(new UiRect("Skip", At.Bottom(0, 28, 600, 32)) { _skipHint });

        // `DisplayContinue` scales this outer rectangle, not the button: the button sets its own scale when it is pressed.
        var button = new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next, OtherKey = Key.Escape };
        button.Clicked.Subscribe(this, leave);
        FinalButton = new UiRect("Continue", At.Bottom(0, 96, 400, 88)) { new UiRect("Button", At.Full()) { button } }.Inactive();
        Content.Add(FinalButton);
        AddFigure(EloText, 0);
        return Frame(Title, this);
    }

    /// <summary>Adds a figure before the others. <c>icon</c>: 0 for none.</summary>
    protected void AddFigure(Text text, int icon)
    {
        var pill = HudParts.Pill("Figure", At.Size(100, 44), text, Corner.Middle, padding: icon == 0 ? 20 : 34);

        // Most of the padding goes to the left, where the icon stands.
        if (icon != 0) text.Align = new(.75f, .5f);
        if (icon != 0) pill.Add(new UiRect("Icon", At.Left(28, 0, 24, 24)) { new Image { Sprite = Sprite.Of(icon), Color = Theme.Muted } });
        _figures.Add(pill);
        pill.SetFirst();
    }

    /// <summary>Adds how the player himself has fought, and for how long.</summary>
    protected void AddDeeds()
    {
        AddFigure(DurationText, Icon.Clock);
        AddFigure(DamagesText, Icon.Crosshairs);
        AddFigure(KillText, Icon.Skull);
    }

    protected void TellDeeds(PlayerStatisticsManager.PlayerStatistics raid)
    {
        var duration = TimeSpan.FromSeconds(raid.Duration);
        KillText.Value = $"{raid.Kills}";
        DamagesText.Value = $"{raid.DamageDealt:N0}";
        DurationText.Value = $"{duration.Minutes:D2}:{duration.Seconds:D2}";
    }

    protected void BeginCounting()
    {
        _skipHint.Enabled = true;
        FinalButton.Active = false;
    }

    protected IEnumerator<Wait> CountXp(Action done)
    {
        yield return Wait.Seconds(ScreenLevelUp.IsHurried ? 0 : XpDelay);
        yield return Wait.For(Run(ScreenLevelUp.XpBannerSequence(LevelManager.Instance!.GetXPBonus(), done)));
    }

    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
    {
        if (IsOpen) Hide();
    });

    /// <summary>Hides what the screen still shows of the last raid. Otherwise, that would be seen for a frame, until the new result is presented.</summary>
    protected override void OnEnabled()
    {
        _shownAt = Clock.Time;
        _skipHint.Enabled = false;
        FinalButton.Active = false;
    }

    protected virtual void Skip() => ScreenLoot.IsHurried = ScreenLevelUp.IsHurried = _skipHint.Enabled;

    private static void PaintShade(Painter paint, Rect area)
    {
        paint.Fill(area with { Height = 260 }, 0, new Ramp(Night.Fade(.6f), Night.Fade(0)));
        paint.Fill(new(area.X, area.Bottom - 280, area.Width, 280), 0, new Ramp(Evening.Fade(0), Evening.Fade(.8f)));
    }

    private void PaintHeadline(Painter paint, Rect area, Color color)
    {
        var centre = new Vector2(area.Centre.X, area.Y + 82);
        using var landed = paint.Scaled(centre, Easing.OutBack((Clock.Time - _shownAt) / MotionTimes.CallOut));
        paint.Text(Theme.Hero, Headline, centre + new Vector2(0, 8), color.Darker(.75f), Align.Centre);
        paint.Text(Theme.Hero, Headline, centre, new Ramp(Theme.Text, color.Lighter(.25f)), Align.Centre);
    }
}
