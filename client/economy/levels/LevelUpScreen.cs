using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Celebrates a new level, and shows what it unlocks. The old badge shakes until the new one pops out.</summary>
public sealed class LevelUpScreen : UIScreen
{
    private const float PopSeconds = .25f, Beat = .2f, ShakeSeconds = 1, Shaken = 1.1f, ShrinkSeconds = .3f, Shrunk = .5f;
    private const float Swollen = 1.3f, BadgeHeight = 56, InfoTop = 106, InfoHeight = 88, InfoLine = 40, ButtonBelow = 96;

    private static readonly EffectLook Stars = new Emitter
    {
        Burst = 60, Lifetime = 1.4f, Speed = 7, Drag = 2, Shape = ParticleShape.Star, Size = .26f, EndSize = .04f, Color = 0xFFC53D,
    };

    private readonly Text _textInfoLevelUp = new() { Style = Theme.Label, HitTarget = false };
    private readonly ParticleEffect _effectLevelUp = new() { Look = Stars };
    private readonly JuicyButton _buttonNext = new() { Caption = "Continue", Style = Engine.Widgets.ButtonStyle.Next, OtherKey = Key.Escape };
    private readonly AudioSource _audioSource = new();
    private readonly Clip _onShownAudioClip = new("ui.open"), _onNewBadgePoppedClip = new("ui.level_up");
    private readonly Clip _onOldBadgeStartedShakingClip = new("ui.experience");
    private UiRect _oldBadge = null!, _newBadge = null!, _parentInfoLevelUp = null!, _next = null!;
    private int _level;

    public override bool CanClose => true;
    public override bool TakesStage => true;

    /// <summary>The button that closes the screen is there.</summary>
    public bool CanContinue => IsOpen && _next.LocalScale.X > 0;
    public string Info => _parentInfoLevelUp.LocalScale.X > 0 ? _textInfoLevelUp.Value : "";

    public static UiRect Build()
    {
        var screen = new LevelUpScreen
        {
            Content = new("Content", At.Full()), Overlay = new() { Ground = PlateStyle.Dark }, AllowOverlayClose = false,
            CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        screen.Dress();
        return Frame("Level up", screen);
    }

    public void ContinueXP() => Hide();

    public override void OnShow() => Run(Celebrate());
    public override void OnHide() { }

    private void Dress()
    {
        _buttonNext.Clicked.Subscribe(this, ContinueXP);
        _oldBadge = Badge("Old badge", () => _level - 1, Theme.Medal, Theme.Text);
        _newBadge = Badge("New badge", () => _level, new(Theme.Accent.Lighter(.25f), Theme.Accent), Theme.OnAccent);
        _parentInfoLevelUp = new UiRect("Opens", At.Middle(0, 0, 640, InfoHeight))
        {
            new Plate(PlateStyle.Glass) { Radius = InfoHeight / 2 }, _textInfoLevelUp,
        };
        _next = new UiRect("Next", At.Middle(0, 0, 400, 88)) { new UiRect("Button", At.Full()) { _buttonNext } };
        Content.Add(_audioSource);

        // The stars burst out from behind the badge: over it, they would hide its number.
        Content.Add(new UiRect("Stars", At.Middle(0, BadgeHeight, 0, 0))
        {
            Layer = Layers.Interface, LocalScale = new(100), Components = { _effectLevelUp },
        });
        Content.Add(new UiRect("Title", At.Middle(0, 280, 900, 100))
        {
            new Text { Value = "Level up!", Style = Theme.Hero, Color = Theme.Gold, HitTarget = false },
        });
        foreach (var part in new[] { _oldBadge, _newBadge, _parentInfoLevelUp, _next }) Content.Add(part);
    }

    protected override void OnEnabled()
    {
        _next.LocalScale = Vector3.Zero;
        _parentInfoLevelUp.LocalScale = Vector3.Zero;
        _newBadge.LocalScale = Vector3.Zero;
        _oldBadge.Active = true;
        _oldBadge.LocalScale = Vector3.One;
    }

    private IEnumerator<Wait> Celebrate()
    {
        _level = LevelManager.Instance!.CurrentLevelDisplay;
        _audioSource.PlayOnce(_onShownAudioClip);
        yield return Wait.Seconds(Beat);
        _audioSource.PlayOnce(_onOldBadgeStartedShakingClip);
        _oldBadge.Scale(Swollen, ShakeSeconds);
        _oldBadge.ShakePosition(ShakeSeconds, new(15), vibrato: 30, fadeOut: false);
        yield return Wait.Seconds(Shaken);
        _audioSource.PlayOnce(_onNewBadgePoppedClip);
        _oldBadge.Active = false;
        _newBadge.Scale(1, ShrinkSeconds).Ease(Ease.OutBounce).From(new Vector3(Swollen)).OnComplete(_effectLevelUp.Play);
        yield return Wait.Seconds(Shrunk);
        Tell(LevelManager.Instance!.GetUnlockInfoCurrentLevel());
        LevelManager.Instance.Levels.MarkRewardsRead();
        if (_textInfoLevelUp.Value != "")
        {
            _parentInfoLevelUp.PopIn(PopSeconds);
            yield return Wait.Seconds(Shrunk);
        }
        _next.PopIn(PopSeconds);
    }

    /// <summary>Shows what was unlocked. A raid can bring several levels at once, each with a line of its own.</summary>
    private void Tell(string info)
    {
        _textInfoLevelUp.Value = info;
        var height = InfoHeight + InfoLine * info.Count('\n');
        (_parentInfoLevelUp.SizeDelta, _parentInfoLevelUp.Anchored) = (new(640, height), new(0, -InfoTop - height / 2));
        _next.Anchored = new(0, -InfoTop - height - ButtonBelow);
    }

    private static UiRect Badge(string name, Func<int> number, Ramp color, Color words) => new(name, At.Middle(0, BadgeHeight, 240, 240))
    {
        HudParts.Drawing((paint, area) =>
        {
            paint.Blur(area.Moved(0, 10), 120, 40, color.Bottom.Fade(.5f));
            paint.Disc(area.Centre, 116, color);
            paint.Ring(area.Centre, 116, Theme.Gauge, new Ramp(Theme.Gold.Lighter(.6f), Theme.Gold));
            paint.Text(Theme.Hero, $"{number()}", area.Centre - new Vector2(4, 0), words, Align.Centre);
        }),
    };
}
