using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Sign = Draskel.Engine.Themes.Icon;

namespace Draskel.Client;

/// <summary>The card of an upgrade: what it gives, and what it still needs. A press opens its details.</summary>
public sealed class SkillTreeUpgradeUI : JuicyButton
{
    public enum CardState { Locked = 0, Unlocked = 1, Completed = 2 }

    public const float Width = 260, Height = 340;
    private const float PunchSeconds = .1f, Punch = 1.2f;

    private static readonly EffectLook Done = new Emitter
    {
        Burst = 30, Lifetime = .8f, Speed = 5, Drag = 2.5f, Shape = ParticleShape.Star, Size = .2f, EndSize = .04f, Color = 0x2FD6B8,
    };

    private readonly ParticleEffect _upgradeDoneEffect = new() { Look = Done, WhenFinished = WhenDone.Deactivate };
    private readonly UiRect _tutorialFinger = LessonHand.Build(At.Middle(96, -166, 72, 72));
    private int _icon, _stateIcon, _secondsLeft;
    private float _share;
    private Color _light, _effectColor, _stateColor;
    private string _stateText = "";
    private bool _isPointedOut;

    /// <summary>The player has pressed a card. All cards raise this one notice, and pass themselves.</summary>
    public static Notice<SkillTreeUpgradeUI> OnUpgradeClicked { get; } = new();

    public required TimedUpgrade CurrentUpgrade { get; init; }
    public CardState State { get; private set; }

    /// <summary>What the next step changes, in a few characters, such as "3s &gt; 2.55s".</summary>
    public string Effect { get; private set; } = "";

    public Color PriceColor { get; private set; }

    /// <summary>The card's details are open.</summary>
    public bool IsChosen { get; set; }

    /// <summary>The level that the player has to reach first. Null: his level is high enough.</summary>
    public int? MissingLevel => CurrentUpgrade.Requirements.OfType<RequirementLevelPlayer>()
        .FirstOrDefault(static level => !level.IsMet())?.LevelNeeded;

    private bool IsRunning => CurrentUpgrade.IsInProcess();
    private SkillTreeUpgrade Skill => CurrentUpgrade.UpgradeLink;

    public UiRect Dress() => new(Skill.Name, At.Size(Width, Height))
    {
        this, HudParts.Drawing(PaintCard), _tutorialFinger,
        new UiRect("Sparks") { Active = false, Layer = Layers.Interface, LocalScale = new(100), Components = { _upgradeDoneEffect } },
    };

    public void ClickOnUpgrade() => OnUpgradeClicked.Raise(this);

    public void ShowTutorialFinger() => _isPointedOut = true;
    public void HideTutorialFinger() => _isPointedOut = false;

    public void PlayCompletedEffect()
    {
        _upgradeDoneEffect.Node.Active = true;
        _upgradeDoneEffect.Play();
    }

    /// <summary>Draws attention to the card, because its upgrade can be learnt now.</summary>
    public void DrawAttention()
    {
        Tweens.Kill(Rectangle, complete: true);
        Tweens.Sequence().Append(Rectangle.Scale(Punch, PunchSeconds)).Append(Rectangle.Scale(1, PunchSeconds));
    }

    /// <summary>Updates what the card shows. Called only after changes: the card is drawn far more often.</summary>
    public void UpdateState()
    {
        var (level, steps) = (Skill.CurrentLevel, Skill.Steps.Length);
        State = level >= steps ? CardState.Completed
            : level > 0 || CurrentUpgrade.IsUnlocked() ? CardState.Unlocked
            : CardState.Locked;
        _icon = SkillIcons.Of(Skill);
        Effect = CurrentUpgrade is CategoriesUpgrade ? $"{level}/{steps}" : Skill.GetNextStepValueSimple();

        if (State == CardState.Completed)
        {
            // `Effect` may be a change, such as "3s > 2.55s". When all steps are done, only its last value is shown.
            Effect = Effect.Split(" > ")[^1];
            if (Skill is SkillTreeUpgradeAgility) Effect = $"Dash every {Effect}";
        }

        _share = level / (float)steps;
        var canUpgrade = CurrentUpgrade.CanUpgrade(out _);
        _light = State == CardState.Completed || IsRunning ? Theme.Own
            : canUpgrade ? Theme.Accent
            : Theme.Line.Lighter(.1f);
        _effectColor = _light == Theme.Own || canUpgrade ? _light.Lighter(.3f) : Theme.Muted.Lighter(.15f);
        PriceColor = State == CardState.Locked ? Theme.Muted.Lighter(.1f)
            : IsRunning || CurrentUpgrade.CanPay ? Theme.Text
            : Theme.TooDear;
        var price = Skill.GetNextStep()?.Price.FirstOrDefault() ?? default;
        var money = CurrencyLook.Of(price.Currency);
        (_stateIcon, _stateColor, _stateText) = IsRunning ? (Sign.Clock, Theme.Own, _stateText)
            : State == CardState.Completed ? (Sign.Check, Theme.Good, "Done")
            : MissingLevel is { } needed ? (Sign.Lock, Theme.Muted, $"Level {needed}")
            : price.Amount == 0 ? (Sign.Gift, Theme.Good, "Free")
            : (money.Icon, money.Color, $"{price.Amount:N0}");
        if (IsRunning) UpdateTimer(anew: true);
    }

    protected override void OnCreated()
    {
        Clicked.Subscribe(this, ClickOnUpgrade);
        SkillTreeManager.OnChanged.Subscribe(this, UpdateState);
        HideTutorialFinger();
        UpdateState();
    }

    protected override void OnFrame()
    {
        base.OnFrame();

        // Shows the hand of the lesson again if the player closes the details without learning the upgrade.
        _tutorialFinger.Active = _isPointedOut && !IsChosen && !IsRunning && Skill.CurrentLevel == 0;
        if (IsRunning) UpdateTimer(anew: false);
    }

    private void UpdateTimer(bool anew)
    {
        if (CurrentUpgrade.Timer is not { } timer) return;
        var (left, whole) = (Math.Max(0, timer.GetTimer().TotalSeconds), timer.DurationTotal.TotalSeconds);
        _share = (Skill.CurrentLevel + (float)(1 - left / Math.Max(1, whole))) / Skill.Steps.Length;
        if (!anew && _secondsLeft == (int)left) return;
        _secondsLeft = (int)left;
        _stateText = Extender.ToDHMS(_secondsLeft);
    }

    private void PaintCard(Painter paint, Rect area)
    {
        var isLocked = State == CardState.Locked;
        if (IsChosen) PaintedButton.FocusRing(paint, area, Theme.Wide, 1);
        paint.HighShadow(area, Theme.Wide);
        paint.Fill(area, Theme.Wide, new Ramp(Colors.Mix(Theme.Panel.Top, _light, .18f), Theme.Panel.Bottom));
        paint.Stroke(area, Theme.Wide, Theme.Border, new Ramp(_light, _light.Fade(.4f)));

        var disc = new Vector2(area.Centre.X, area.Y + 96);
        if (!isLocked) paint.Blur(Rect.Around(disc, 110), 55, 36, _light.Fade(.45f));
        paint.Disc(disc, 60, new Ramp(Theme.Raised.Lighter(.08f), Theme.Ink));
        paint.Ring(disc, 60, Theme.Gauge, Theme.White.Fade(.08f));
        paint.Arc(disc, 60, Theme.Gauge, _share, Theme.Own);
        paint.Icon(_icon, Theme.LargeIcon, disc, isLocked ? Theme.Muted : Theme.Text);
        paint.Text(Theme.Label, Skill.Name, disc + new Vector2(0, 98), isLocked ? Theme.Muted.Lighter(.15f) : Theme.Text, Align.Centre);
        paint.Text(Theme.Caption, Effect, disc + new Vector2(0, 132), _effectColor, Align.Centre);
        PaintState(paint, new(area.X + 20, area.Bottom - 76, area.Width - 40, 56));
    }

    private void PaintState(Painter paint, Rect area)
    {
        paint.Fill(area, Theme.Round, Theme.Ink.Fade(.6f));
        var pen = area.Centre - new Vector2((paint.Width(Theme.Label, _stateText) + 36) / 2, 0);
        paint.Icon(_stateIcon, Theme.SmallIcon, pen + new Vector2(12, 0), _stateColor);
        paint.Text(Theme.Label, _stateText, pen + new Vector2(36, 0), PriceColor);
    }
}

/// <summary>The icons of skills. The designers' data names an icon by its field in <c>Icon</c>.</summary>
public static class SkillIcons
{
    private static readonly Dictionary<string, int> All =
        typeof(Icon).GetFields().ToDictionary(field => field.Name, field => (int)field.GetRawConstantValue()!);

    public static IEnumerable<string> Names => All.Keys;

    public static int Of(SkillTreeUpgrade skill) => All.GetValueOrDefault(skill.Icon, Icon.Skill);
}
