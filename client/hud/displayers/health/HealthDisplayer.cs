using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets.Raid;

namespace Draskel.Client;

/// The health of one entity, armour included: what is left, what was just lost, and what a running cure will still bring.
public sealed class HealthDisplayer : EntityDisplayer
{
    const float FullPunch = .375f, FullPunchChange = 25, PunchSeconds = .25f;

    readonly Group _canvasGroup = new() { Alpha = 0 };
    Text? _text;
    Color fillColor = Theme.Danger;
    float fill = 1, delayedFill = 1;

    /// Off: it hides at full health.
    public bool _alwaysVisible { get; init; }
    public string _suffix { get; init; } = "";

    /// In whole bars a second.
    public float _delayedFillSpeed { get; init; } = .5f;

    /// Where the bar will end when the running cure is over. Zero without one.
    public float HealPreview { get; private set; }
    public bool IsShown => _canvasGroup.Alpha > 0;

    /// The local player's own, with his armour on it.
    public static UiRect BuildOwn(At at)
    {
        var bar = new HealthDisplayer { _isLocal = true, _alwaysVisible = true, _text = HudParts.Label(Theme.Label) };
        return new("Health", at)
        {
            bar, bar._canvasGroup, HudParts.Drawing(bar.PaintOwn), ArmorDisplayer.Build(bar),
            new UiRect("Number", At.Left(0, 0, 64, 32)) { bar._text },
        };
    }

    /// A small one that stands so high over the entity into whose view it is put.
    public static HealthDisplayer BuildAbove(float height, float width = 64)
    {
        var bar = new HealthDisplayer();
        var canvas = HudParts.Above("Health", height, new(width, 8));
        canvas.Add(bar);
        canvas.Add(bar._canvasGroup);
        canvas.Add(HudParts.Drawing((paint, area) => LifeBar.Draw(paint, area, bar.fill, bar.fillColor, bar.delayedFill)));
        return bar;
    }

    public float GetFillAmount() => fill;
    public float GetDelayedFillAmount() => delayedFill;
    public string GetHealthValueString() => _text?.Value ?? "";
    public void SetFillColor(Color color) => fillColor = color;
    public void SetHPTextVisibility(bool visible) => _text?.Enabled = visible;

    public void OnHealthValueChanged(int currentHealth, int maxHealth, int delta)
    {
        fill = maxHealth > 0 ? Math.Clamp(currentHealth / (float)maxHealth, 0, 1) : 0;
        _canvasGroup.Alpha = currentHealth > 0 && (_alwaysVisible || currentHealth < maxHealth) ? 1 : 0;
        if (_text != null)
        {
            _text.Value = $"{currentHealth}{_suffix}";
            _text.Node.Punch(FullPunch * Math.Min(1, Math.Abs(delta) / FullPunchChange), PunchSeconds, 1, 1);
        }
        if (Q.IsRunning && Q.FP.TryGet(_entityRef, out HealingOverTime cure)) Preview(cure, hasBegun: true, maxHealth);
    }

    protected override void OnCreated()
    {
        Hear<EventDamaged>(static e => e.damageInfo.Target, e => Refresh(Q.FP, e.damageInfo.Value));
        Hear<EventHealed>(static e => e.healingInfo.Target, e => Refresh(Q.FP, e.healingInfo.Value));
        Hear<EventRevived>(static e => e.character, RefreshWhole);
        Hear<EventRecoveredFromLastStand>(static e => e.Source, RefreshWhole);
        Hear<EventArmorEquipped>(static e => e.owner, RefreshWhole);
        Hear<EventArmorUnequipped>(static e => e.owner, RefreshWhole);
        Hear<EventItemUpgraded>(static e => e.Owner, RefreshWhole);
        Hear<EventUpdateMaxHealth>(static e => e.character, OnMaxHealth);
        Hear<EventHealingOverTimeStarted>(static e => e.Entity, e => Preview(e.HealingOverTime, e.HealingOverTime.Prewarm, MaxHealth));
        Hear<EventHealingOverTimeEnded>(static e => e.Entity, _ => HealPreview = 0);
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Refresh(Q.FV, 0));
        base.OnCreated();
    }

    protected override void OnBound()
    {
        HealPreview = 0;
        Refresh(Q.FV, 0);
        delayedFill = fill;
    }

    protected override void OnLateFrame()
    {
        var step = _delayedFillSpeed * Clock.Delta;
        delayedFill = MathF.Abs(fill - delayedFill) <= step ? fill : delayedFill + MathF.CopySign(step, fill - delayedFill);
        if (_text == null) return;

        // A short bar has no room for the number: it stands behind it.
        var isLow = fill <= HealthBar.Low;
        var left = isLow ? MathF.Max(44, ((UiRect)Node).Size.X * MathF.Max(fill, delayedFill) + 8) : 40;
        _text.Rectangle.Anchored = new(left + _text.Rectangle.Size.X / 2, 0);
        _text.Color = isLow ? Theme.White : Theme.OnOwn;
    }

    /// Who is only guessed so far isn't in the verified frame yet.
    int MaxHealth => MaxHealthIn(Q.FV.Has<Health>(_entityRef) ? Q.FV : Q.FP);

    int MaxHealthIn(Frame frame) => frame.TryGet(_entityRef, out Health health) ? health.GetMaxHealth(frame, _entityRef) : 0;

    void Refresh(Frame frame, int delta)
    {
        if (frame.TryGet(_entityRef, out Health health)) OnHealthValueChanged(health.CurrentValue, MaxHealth, delta);
    }

    void RefreshWhole(object happened) => Refresh(Q.FP, MaxHealth);

    void OnMaxHealth(EventUpdateMaxHealth changed)
    {
        RefreshWhole(changed);
        if (Q.IsMe(_entityRef)) Tracking.SetUserProperty("PLAY_HP_max", MaxHealth);
    }

    void Preview(in HealingOverTime cure, bool hasBegun, int maxHealth)
    {
        var portions = (cure.Duration - cure.TotalElapsedTime).ToFloat() * cure.TickRate.ToFloat() - (hasBegun ? 1 : 0);
        if (maxHealth > 0) HealPreview = Math.Clamp(fill + portions * cure.ValuePerTick / maxHealth, 0, 1);
    }

    void PaintOwn(Painter paint, Rect area) => HealthBar.DrawHealth(paint, area, area, fill, delayedFill, HealPreview, Clock.Time);
}
