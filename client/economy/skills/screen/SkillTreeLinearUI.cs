using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A track of skills that are learnt one after the other. A bar behind the cards shows how far the player is. A sign names the level that he needs for
/// the next skills.</summary>
public sealed class SkillTreeLinearUI : SkillPanel
{
    private const float BarSeconds = .5f, SignHeight = 44, SignY = 212;
    private const int Step = (int)(SkillTreeUpgradeUI.Width + Spacing);

    private readonly Text _textLockInfo = HudParts.Label(Theme.Caption);
    private UiRect? _lockInfoParent;
    private float _reached, _lineEnd;
    private bool _isWaiting, _isNew;

    protected override UpgradeTree? Current => SkillTreeManager.Instance?.Skills.GetCurrentSkillTreeLinear(Type);

    protected override UiRect BuildContent(UpgradeTree tree)
    {
        var cards = new UiRect("Cards", At.Full()) { new Row { Spacing = Spacing, PaddingLeft = PaddingLeft } };
        foreach (var upgrade in tree.All) cards.Add(Card(upgrade).Dress());
        var sign = At.Left(0, SignY, 10, SignHeight);
        _lockInfoParent = HudParts.Pill("Level", sign, _textLockInfo, Corner.Middle, padding: 18).Inactive();
        _lineEnd = 0;
        _isNew = true;
        ProgressBar(Bought, null, instant: true);
        return new UiRect("Track", At.Size(PaddingLeft + Cards.Count * Step, Height))
        {
            HudParts.Drawing(PaintLine), cards, _lockInfoParent,
        };
    }

    protected override void OnShown()
    {
        UpdateLockBar();
        if (First is { } next) Run(SnapAction(next));

        // Celebrates the skills that the player has learnt since his last visit.
        if (_reached != Bought * Step) Celebrate();
    }

    protected override void OnEnabled() => SkillTreeManager.OnApplyUpgradeStatic.Subscribe(this, UpgradeCompleted);
    protected override void OnDisabled() => SkillTreeManager.OnApplyUpgradeStatic.Unsubscribe(UpgradeCompleted);

    protected override void OnFrame()
    {
        // Hides the sign while details are open: they would cover half of it.
        _lockInfoParent?.Active = _isWaiting && !HasDetails;

        // While a skill is being learnt, the line already reaches its card.
        if (First is { CurrentUpgrade: var next } && next.IsInProcess()) _lineEnd = PaddingLeft + Bought * Step;
    }

    /// <summary>How many cards stand before the first that isn't learnt.</summary>
    private int Bought => First is { } next ? Cards.ToList().IndexOf(next) : Cards.Count;

    private IEnumerator<Wait> SnapAction(SkillTreeUpgradeUI next)
    {
        yield return Wait.EndOfFrame;
        if (_isNew) Focus.TeleportTo(next.Rectangle);
        else Focus.SnapTo(next.Rectangle);
        _isNew = false;
    }

    /// <summary>Puts the sign in the gap before the first card whose level the player hasn't reached.</summary>
    private void UpdateLockBar()
    {
        _lockInfoParent!.Active = _isWaiting = false;
        for (var i = 0; i < Cards.Count; i++)
        {
            if (Cards[i].MissingLevel is not { } level) continue;
            _lockInfoParent.Active = _isWaiting = true;
            _lockInfoParent.Anchored = new(PaddingLeft + i * Step - Spacing / 2, SignY);
            _textLockInfo.Value = $"Reach <color=#FFBE00>Player Level {level}</color>";
            return;
        }
    }

    private void UpgradeCompleted(SkillTreeUpgrade upgrade) => Celebrate();

    private void Celebrate()
    {
        if (Bought > 0) Cards[Bought - 1].PlayCompletedEffect();
        ProgressBar(Bought, First is { } next && next.CurrentUpgrade.IsUnlocked() ? next : null, instant: false);
    }

    private void ProgressBar(int indexToGo, SkillTreeUpgradeUI? upgradeTarget, bool instant)
    {
        Tweens.Kill(this);
        if (instant)
        {
            _reached = indexToGo * Step;
            return;
        }
        Tweens.To(this, () => _reached, width => _reached = width, indexToGo * Step, BarSeconds)
            .OnComplete(() => upgradeTarget?.DrawAttention());
    }

    private void PaintLine(Painter paint, Rect area)
    {
        // The line ends behind the last card.
        var line = new Rect(area.X, area.Centre.Y - 10, area.Width - PaddingLeft, 20);
        paint.Fill(line, 0, Theme.Trough);
        paint.Fill(line.Inset(0, 4, 0, 4) with { Width = Math.Max(_reached, _lineEnd) }, 0, new Ramp(Theme.Own.Lighter(.28f), Theme.Own));
    }
}
