using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The health of one entity, armour included: what is left, what was just lost, and what a running cure will still bring.</summary>
public sealed class HealthDisplayer : EntityDisplayer
{
    private const float FullPunch = .375f, FullPunchChange = 25, PunchSeconds = .25f;

    private readonly FadeGroup _canvasGroup = new() { Alpha = 0 };
    private Text? _text;
    private Color _fillColor = Theme.Danger;
    private float _fill = 1, _delayedFill = 1;
    private int _current, _max;
    private bool _hasArmor;

    /// <summary>False: the bar hides at full health.</summary>
    public bool AlwaysVisible
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Show();
        }
    }

    public string Suffix { get; init; } = "";

    /// <summary>How fast lost health vanishes from the bar, in whole bars per second.</summary>
    public float DelayedFillSpeed { get; init; } = .5f;

    /// <summary>Where the bar will end when the running cure is over. 0: there is none.</summary>
    public float HealPreview { get; private set; }
    public bool IsShown => _canvasGroup.Alpha > 0;

    /// <summary>Builds the local player's own health bar, with his armour on it.</summary>
    public static UiRect BuildOwn(At at)
    {
        var bar = new HealthDisplayer { IsLocal = true, AlwaysVisible = true, _text = HudParts.Label(Theme.Label) };
        return new("Health", at)
        {
            bar, bar._canvasGroup, HudParts.Drawing(bar.PaintOwn), ArmorDisplayer.Build(bar),
            new UiRect("Number", At.Left(0, 0, 64, 32)) { bar._text },
        };
    }

    /// <summary>A small health bar for the view of an enemy, turret or shield. <c>height</c>: above the view's foot.</summary>
    public static HealthDisplayer BuildAbove(float height, float width = 64)
    {
        var bar = new HealthDisplayer();
        var canvas = HudParts.Above("Health", height, new(width, 8));
        canvas.Add(bar);
        canvas.Add(bar._canvasGroup);
        canvas.Add(HudParts.Drawing((paint, area) =>
        {
            if (!WorldText.IsKeptClear(canvas.Position)) OverheadHealthBar.Draw(paint, area, bar._fill, bar._fillColor, bar._delayedFill);
        }));
        return bar;
    }

    public float GetFillAmount() => _fill;
    public float GetDelayedFillAmount() => _delayedFill;
    public string GetHealthValueString() => _text?.Value ?? "";
    public void SetFillColor(Color color) => _fillColor = color;
    public void SetHPTextVisibility(bool visible) => _text?.Enabled = visible;

    public void OnHealthValueChanged(int currentHealth, int maxHealth, int delta)
    {
        (_current, _max) = (currentHealth, maxHealth);
        _fill = maxHealth > 0 ? Math.Clamp(currentHealth / (float)maxHealth, 0, 1) : 0;
        Show();
        if (_text == null) return;
        _text.Value = $"{currentHealth}{Suffix}";
        _text.Node.Punch(FullPunch * Math.Min(1, Math.Abs(delta) / FullPunchChange), PunchSeconds, 1, 1);
    }

    protected override void OnCreated()
    {
        if (IsLocal) SimulationEvents.SubscribeTrue<EventUpdateMaxHealth>(this, static changed =>
        {
            if (Q.IsMe(changed.Character)) Tracking.SetUserProperty("PLAY_HP_max", MaxHealthIn(Q.FP, changed.Character));
        });
        base.OnCreated();
    }

    protected override void OnBound()
    {
        _hasArmor = Q.FP.Has<ArmorSlot>(EntityRef);
        if (!Q.FP.TryGet(EntityRef, out Health health)) return;
        OnHealthValueChanged(health.CurrentValue, MaxHealthIn(Q.FP, EntityRef), 0);
        _delayedFill = _fill;
    }

    /// <summary>Reads the frame, not events: hits and cures are predicted at first, and a bar that added them up would stay wrong.</summary>
    protected override void OnLateFrame()
    {
        if (Q.IsRunning && Q.FP.TryGet(EntityRef, out Health health)) Follow(health);
        var step = DelayedFillSpeed * Clock.Delta;
        _delayedFill = MathF.Abs(_fill - _delayedFill) <= step ? _fill : _delayedFill + MathF.CopySign(step, _fill - _delayedFill);
        if (_text == null) return;

        // While the bar is short, the number stands to the right of it: it has no room inside.
        var isLow = _fill <= HealthBar.Low;
        var left = isLow ? MathF.Max(44, ((UiRect)Node).Size.X * MathF.Max(_fill, _delayedFill) + 8) : 40;
        _text.Rectangle.Anchored = new(left + _text.Rectangle.Size.X / 2, 0);
        _text.Color = isLow ? Theme.White : Theme.OnOwn;
    }

    private static int MaxHealthIn(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out Health health) ? health.GetMaxHealth(frame, entity) : 0;

    private void Show() => _canvasGroup.Alpha = _current > 0 && (AlwaysVisible || _current < _max) ? 1 : 0;

    private void Follow(in Health health)
    {
        // Reads the maximum again only if it can have changed: with the armour, or together with the health. There are hundreds of enemies, and theirs never
        // changes by itself.
        var nowMax = _hasArmor || health.CurrentValue != _current ? health.GetMaxHealth(Q.FP, EntityRef) : _max;
        if ((health.CurrentValue, nowMax) != (_current, _max))
            OnHealthValueChanged(health.CurrentValue, nowMax, delta: health.CurrentValue - _current);
        HealPreview = _text != null && Q.FP.TryGet(EntityRef, out HealingOverTime cure) && cure.IsPlaying ? Preview(cure) : 0;
    }

    private float Preview(in HealingOverTime cure)
    {
        var left = cure.Duration - cure.TotalElapsedTime + cure.ElapsedTimeSinceLastTick;
        var portions = HealingOverTime.PortionsWithin(left, cure.TickRate);
        return _max > 0 ? Math.Clamp(_fill + Math.Max(0, portions) * cure.ValuePerTick / (float)_max, 0, 1) : 0;
    }

    private void PaintOwn(Painter paint, Rect area) => HealthBar.DrawHealth(paint, area, area, _fill, _delayedFill, HealPreview, Clock.Time);
}
