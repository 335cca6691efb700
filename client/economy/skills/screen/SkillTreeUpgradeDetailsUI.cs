/*
 * Shows one card's upgrade in a panel over the screen and lets the player start its next step.
 * Dress builds the panel and must run first. ShowBeside places the panel and calls Show, which
 * sets _card; while that is null, UpdatePopup, TryUpgrade and OnFrame do nothing. UpdatePopup
 * fills in texts and buttons on opening and whenever SkillTreeManager reports a change, while
 * OnFrame only counts the timer down. A press on the button leads to TryUpgrade, which starts the
 * step or lets Refuse show the reason.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The details of an upgrade: what its next step changes, what it costs, how long it takes, and the button that starts it.</summary>
public sealed class SkillTreeUpgradeDetailsUI : Component
{
    public const float Width = 520, Height = 700;
    private const float Gap = 40, Edge = 20, ShakeSeconds = .25f;

    private readonly JuicyButton _upgradeButton = new UpgradeButtonUI();
    private readonly JuicyButton _timerButton = new() { Style = ButtonStyle.Second, Icon = Icon.Clock, Interactable = false };
    private readonly Text _title = Line(Theme.Title, Theme.Text), _description = Line(Theme.Body, Theme.Muted.Lighter(.2f));

    /// <summary>Says how long the step takes, or what is missing.</summary>
    private readonly Text _note = Line(Theme.Body, Theme.Text);
    private UiRect _panel = null!;
    private SkillTreeUpgradeUI? _card;
    /// <summary>
    /// UpdatePopup sets these and PaintChange draws them. A change such as "3s &gt; 2.55s" is split
    /// into _now "3s" and _next "2.55s". A text that doesn't split into exactly two parts goes to
    /// _next as a whole, and _now stays empty.
    /// </summary>
    private string _progress = "", _now = "", _next = "";
    private int _secondsLeft, _icon;
    /// <summary>
    /// _isLeft: the card lies left of the middle, so the panel stands to its right and the arrow
    /// sits on the panel's left edge. _isReady: DescribeStep found nothing missing.
    /// </summary>
    private bool _isLeft, _isReady;

    /// <summary>The upgrade whose details are open.</summary>
    public TimedUpgrade? CurrentUpgrade => _card?.CurrentUpgrade;
    public JuicyButton UpgradeButton => _upgradeButton;

    /// <summary>The button is bright only if the step can be started now.</summary>
    private ButtonStyle Look => _isReady ? ButtonStyle.Next : ButtonStyle.Second;

    /// <summary>Builds the panel over everything else on its screen: a press beside the panel closes it. The wheel doesn't scroll the cards meanwhile, since the
    /// panel points at one of them.</summary>
    public UiRect Dress()
    {
        _upgradeButton.Clicked.Subscribe(this, TryUpgrade);
        // The plain button has no click handler. It takes the presses on empty parts of the panel,
        // which would otherwise reach the screen-wide button and close the details.
        _panel = new UiRect("Panel", At.Size(Width, Height))
        {
            HudParts.Drawing(PaintPanel), new Button { TakesRing = false },
            new UiRect("Name", At.Top(0, -256, Width - 60, 56)) { _title },
            new UiRect("What", At.Top(0, -340, Width - 96, 110)) { _description },
            new UiRect("Duration", At.Top(0, -524, Width - 64, 36)) { _note },
            new UiRect("Upgrade", At.Bottom(0, 86, Width - 64, 88)) { _upgradeButton },
            new UiRect("Timer", At.Bottom(0, 86, Width - 64, 88)) { _timerButton },
        };
        return new UiRect("Details", At.Full())
        {
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Lifted, IsScreen = true }, this,
            new Button { OtherKey = Key.Escape, TakesRing = false, Clicked = { Hide } }, _panel,
        }.Inactive();
    }

    /// <summary>Opens the panel on the side of the card that faces the middle of the screen.</summary>
    public void ShowBeside(SkillTreeUpgradeUI card)
    {
        // Node is the screen-wide "Details" rectangle to which Dress adds this component, not the
        // panel.
        var screen = ((UiRect)Node).Size;
        var (at, size) = (((UiRect)Node).ToLocal(card.Rectangle.Position), card.Rectangle.Size);
        _isLeft = at.X < 0;
        // Half the card, the gap and half the panel make 130 + 40 + 260 = 430. A card at -300 thus
        // puts the panel at 130.
        var x = at.X + (_isLeft ? 1 : -1) * (size.X / 2 + Gap + Width / 2);
        // How far the panel's centre may move from the middle while its edges stay 20 inside the
        // screen: 680 to each side if the screen is 1920 wide. Math.Clamp throws if the lower
        // limit exceeds the upper, so the screen must measure at least 560 by 740.
        var room = (screen - new Vector2(Width, Height)) / 2 - new Vector2(Edge);
        _panel.Anchored = new(Math.Clamp(x, -room.X, room.X), Math.Clamp(at.Y, -room.Y, room.Y));
        Show(card);
    }

    public void Show(SkillTreeUpgradeUI card)
    {
        // Closes the previous details first, so that the old card loses its IsChosen mark before
        // _card is replaced.
        HideDirectly();
        _card = card;
        card.IsChosen = Node.Active = true;
        // Needs _card to be set already. If the skill has no next step, this closes the panel
        // again at once.
        UpdatePopup();
    }

    public void Hide() => HideDirectly();

    /// <summary>
    /// May be called when nothing is open. The mark must be removed before _card is cleared, since
    /// the card can't be reached afterwards.
    /// </summary>
    public void HideDirectly()
    {
        _card?.IsChosen = false;
        _card = null;
        Node.Active = false;
    }

    public void UpdatePopup()
    {
        if (CurrentUpgrade is not { UpgradeLink: { } skill } upgrade) return;
        if (skill.GetNextStep() is not { } step)
        {
            Hide();
            return;
        }
        _title.Value = skill.Name;
        _description.Value = skill.Description;
        _icon = SkillIcons.Of(skill);
        _progress = $"{skill.CurrentLevel}/{skill.Steps.Length}";
        (_now, _next) = skill.GetNextStepValue().Split(" > ") is [var before, var after] ? (before, after) : ("", skill.GetNextStepValue());
        DescribeStep(upgrade, step);
        // Both buttons take the same place, so exactly one of them is active.
        _timerButton.Node.Active = upgrade.IsInProcess();
        _upgradeButton.Node.Active = !upgrade.IsInProcess();
        // The remaining seconds are never negative, so -1 makes OnFrame write the caption anew,
        // even if the last upgrade shown had the same time left.
        _secondsLeft = -1;
    }

    public void TryUpgrade()
    {
        if (CurrentUpgrade is not { UpgradeLink: { } skill } upgrade) return;
        // Read before the attempt, so that both tracking events report the step that was tried. A
        // step without a price counts as 0.
        var price = skill.GetNextStep()?.Price is [var first, ..] ? first.Amount : 0;
        var about = new Dictionary<string, object> { ["skill"] = skill.Name, ["nb_gold"] = price };
        if (SkillTreeManager.Instance!.TryUpgrade(upgrade, out var reason))
        {
            Tracking.TrackEvent("HQ_Skill_upgraded", about);
            Sounds.Play("ui.buy");
            return;
        }
        if (reason == TimedUpgrade.ReasonCantUpgrade.CantBuy)
        {
            var resources = ResourceManager.Instance!;
            resources.Refuse([.. skill.GetNextStep()!.Price.Select(resources.Wallet.PriceOf)]);
            Tracking.TrackEvent("HQ_Skills_not_enough_gold", about);
        }
        // Lack of money ends up here too, after the wallet's own refusal, so the button shakes for
        // every reason.
        Refuse(reason switch
        {
            TimedUpgrade.ReasonCantUpgrade.NotUnlocked => "Not unlocked",
            TimedUpgrade.ReasonCantUpgrade.AlreadyInProcess => "Another one is being built",
            TimedUpgrade.ReasonCantUpgrade.CantBuy => "Not enough gold",
            _ => "Fully upgraded",
        });
    }

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, UpdatePopup);

    protected override void OnFrame()
    {
        if (CurrentUpgrade is not { Timer: { } timer } upgrade || !upgrade.IsInProcess()) return;
        // Fractions are cut off, so the caption is rebuilt only when a whole second has passed:
        // 59.9 and 59.2 both give 59.
        var left = Math.Max(0, (int)timer.GetTimer().TotalSeconds);
        if (left != _secondsLeft) _timerButton.Caption = Extender.ToDHMS(_secondsLeft = left);
    }

    private void DescribeStep(TimedUpgrade upgrade, SkillTreeUpgradeStep step)
    {
        var wallet = ResourceManager.Instance!.Wallet;
        Price[] prices = [.. step.Price.Select(wallet.PriceOf)];
        // Only one kind of obstacle is named at a time: unmet requirements come before missing
        // money. They are joined into a single entry, so "First:" appears once.
        string[] missing = upgrade.IsInProcess() ? []
            : upgrade.IsUnlocked() ? [.. prices.Where(price => !wallet.CanBuy(price)).Select(Lacking)]
            : [$"First: {string.Join("\n", Unmet(upgrade))}"];
        // Another upgrade that has to be built before is named only if nothing else is missing.
        if (missing.Length == 0 && upgrade.BuiltBefore is { } other) missing = [$"First: {other.UpgradeLink.Name}"];
        var time = step.TimeToBuild <= 0 ? "Takes no time" : $"Takes {Words(TimeSpan.FromSeconds(step.TimeToBuild))}";
        (_note.Value, _note.Color) = missing.Length > 0 ? (string.Join("\n", missing), Theme.TooDear) : (time, Theme.Muted.Lighter(.2f));
        // Must be set before Look is read below, because Look depends on it.
        _isReady = missing.Length == 0;
        _upgradeButton.Style = Look;
        _upgradeButton.Caption = prices.Length == 0 ? "Learn for free" : $"Upgrade for {string.Join(" ", prices)}";

        static IEnumerable<string> Unmet(TimedUpgrade upgrade) =>
            upgrade.Requirements.Where(static need => !need.IsMet()).Select(static need => need.GetDescription());

        // With 380 of 500 in the wallet, this names the 120 that are missing. Only prices that the
        // wallet can't cover get here.
        string Lacking(Price price) =>
            $"{price.Amount - wallet.GetResource(price.ResourceData)!.Amount:N0} {price.ResourceData!.DisplayName} more";
    }

    /// <summary>Shows why the upgrade can't be learnt: the button shakes, its words turn red for a moment, and the reason appears below it.</summary>
    private void Refuse(string reason)
    {
        var button = _upgradeButton.Rectangle;
        // Finishes a shake that is still running, so that quick presses don't start the next one
        // from a shifted position.
        Tweens.Kill(button, complete: true);
        button.ShakePosition(ShakeSeconds, new(5, 5, 0), vibrato: 50, fadeOut: false);
        Tweens.Kill(_upgradeButton, complete: true);
        // Runs from 0 to 1 and back, so the last call of Redden restores the normal look.
        Tweens.To(_upgradeButton, static () => 0f, Redden, 1, ShakeSeconds).Loops(2, LoopKind.BackAndForth);
        Sounds.Play("ui.refused");

        // The text with the reason rises from below the button. It starts so low that it doesn't touch the ring around the button.
        var below = button.ToWorld(new(0, -1.4f * button.Size.Y, 0));
        if (DamageNumbersDisplayer.Instance?.AutoEquipInfoUI.Spawn(below, reason) is not { } words) return;
        words.Color = Theme.TooDear;
        words.Node.SetParent(button);
    }

    /// <summary>
    /// Mixes from Look and not from the current style. The red doesn't add up between calls, and a
    /// change of _isReady shows at once.
    /// </summary>
    private void Redden(float share) =>
        _upgradeButton.Style = Look with { Text = Colors.Mix(Look.Text, Theme.Danger, share) };

    private void PaintPanel(Painter paint, Rect area)
    {
        paint.HighShadow(area, Theme.Wide);
        // Drawn before the panel's fill, which covers the part of the arrow that lies inside.
        PaintArrow(paint, area);
        paint.Fill(area, Theme.Wide, Theme.Details);
        paint.Stroke(area, Theme.Wide, Theme.Edge, new Ramp(Theme.Accent.Fade(.8f), Theme.White.Fade(.08f)));

        var disc = new Vector2(area.Centre.X, area.Y + 130);
        paint.Blur(Rect.Around(disc, 150), 75, 50, Theme.Accent.Fade(.45f));
        paint.Disc(disc, 80, new Ramp(Theme.Accent.Lighter(.25f), Theme.Accent));
        paint.LitEdge(Rect.Around(disc, 160), 80, .5f, 0, Theme.Ring);
        paint.Icon(_icon, 72, disc, Theme.OnAccent);
        // The field spans 410 to 482 below the panel's top. If it moves, the places of the texts
        // in Dress must be adapted.
        PaintChange(paint, new(area.X + 32, area.Y + 410, area.Width - 64, 72));
    }

    private void PaintChange(Painter paint, Rect area)
    {
        paint.Field(area);
        paint.Text(Theme.Caption, _progress, new(area.X + 24, area.Centre.Y), Theme.Muted.Lighter(.1f));
        var pen = new Vector2(area.Right - 24, area.Centre.Y);
        // The row is laid out from the right. If _next is 60 wide, the pen moves 80 to the left,
        // the chevron stands at 90 and _now ends at 114.
        pen.X -= paint.Width(Theme.Label, _next) + 20;
        paint.Text(Theme.Label, _next, new(area.Right - 24, pen.Y), Theme.Good.Lighter(.1f), Align.Right);
        if (_now.Length == 0) return;
        paint.Icon(Icon.ChevronRight, Theme.SmallIcon, pen - new Vector2(10, 0), Theme.Muted);
        paint.Text(Theme.Label, _now, pen - new Vector2(34, 0), Theme.Muted.Lighter(.2f), Align.Right);
    }

    /// <summary>Draws the arrow at the panel's edge, which points at the card whose details are open.</summary>
    private void PaintArrow(Painter paint, Rect area)
    {
        if (_card is not { } shown) return;
        // Node positions grow upwards, but the painter's y grows downwards, hence the subtraction.
        // A card at 100 beside a panel held at 40 puts the arrow 60 above the panel's centre.
        var y = area.Centre.Y - (((UiRect)Node).ToLocal(shown.Rectangle.Position).Y - _panel.Anchored.Y);
        // Keeps the arrow 60 away from the top and bottom edges, even if the card lies further
        // out.
        paint.Pointer(new(_isLeft ? area.X : area.Right, Math.Clamp(y, area.Y + 60, area.Bottom - 60)), 36, Theme.Details.Top);
    }

    private static Text Line(TextStyle style, Color color) => new() { Style = style, Color = color, HitTarget = false };

    /// <summary>
    /// Names only the largest whole unit and rounds down: 5400 seconds become "1 hour".
    /// </summary>
    private static string Words(TimeSpan time) => time.TotalHours >= 1 ? Count((int)time.TotalHours, "hour")
        : time.TotalMinutes >= 1 ? Count((int)time.TotalMinutes, "minute")
        : Count((int)time.TotalSeconds, "second");

    private static string Count(int number, string word) => number == 1 ? $"1 {word}" : $"{number} {word}s";

    /// <summary>The button that starts the upgrade. F and Enter click it even if the upgrade can't be started now: the player then reads why.</summary>
    private sealed class UpgradeButtonUI : JuicyButton
    {
        public UpgradeButtonUI() => Style = ButtonStyle.Next;
        protected override bool IsNext => true;
    }
}
