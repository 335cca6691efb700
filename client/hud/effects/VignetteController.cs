using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Coloured edges of the screen that show the local player his own state.</summary>
public abstract class VignetteController(Color color) : Component
{
    protected const float Seconds = .5f;

    private Tween? _flashTween, _yoyoTween;

    public FadeGroup CanvasGroup { get; } = new() { Alpha = 0 };
    public bool IsPulsing => _yoyoTween is { Alive: true };

    public UiRect Dress() => new(GetType().Name, At.Full())
    {
        this, CanvasGroup, HudParts.Drawing((paint, area) => Vignette.Draw(paint, area, color)),
    };

    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, FadeOut);

    protected Tween Flash(float from, float to)
    {
        _flashTween?.Kill();
        return _flashTween = CanvasGroup.Fade(to, Seconds).From(from);
    }

    protected void Pulse(float from, float to, float seconds)
    {
        _yoyoTween?.Kill();
        _yoyoTween = CanvasGroup.Fade(to, seconds).From(from).Loops(-1, LoopKind.BackAndForth);
    }

    /// <summary>Fades the edges out, and stops a flash that is still running: at its end it would start a pulse that nothing stops.</summary>
    protected void FadeOut()
    {
        _yoyoTween?.Kill();
        Flash(CanvasGroup.Alpha, 0);
    }
}

/// <summary>The screen turns red: for a moment at each hit, and again and again on low health.</summary>
public sealed class DamageVignetteController() : VignetteController(Theme.DeepDanger.Fade(.7f))
{
    private const float Faint = .3f, Strong = .75f;
    private const int LowShare = 3;   // of full health: a third

    private bool _beats;

    public void OnHit(bool isLow)
    {
        _beats = isLow;

        // Fades late: under steady fire the edges then stay red. Otherwise, they would flash with each hit, which can cause a seizure.
        var flash = Flash(1, isLow ? Faint : 0).Ease(Ease.InCubic);
        if (isLow) flash.OnComplete(() => Pulse(Faint, Strong, Seconds));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventDamaged>(this, damaged =>
        {
            if (IsLow(damaged.DamageInfo.Target) is { } isLow) OnHit(isLow);
        });
        SimulationEvents.SubscribeTrue<EventRecoveredFromLastStand>(this, recovered => CalmDown(recovered.Source));
        SimulationEvents.SubscribeTrue<EventRevived>(this, revived => CalmDown(revived.Character));
        SimulationEvents.SubscribeTrue<EventKilled>(this, killed => CalmDown(killed.Character));
        this.LogLife("Damage Vignette Controller");
    }

    /// <summary>Ends the pulse when health is no longer low. There isn't always an event for this: the hit may have been only predicted, and some cures raise
    /// none.</summary>
    protected override void OnLateFrame()
    {
        if (_beats && Q.IsRunning && IsLow(Q.Me) == false) CalmDown(Q.Me);
    }

    private void CalmDown(EntityHandle character)
    {
        if (!Q.IsMe(character)) return;
        _beats = false;
        FadeOut();
    }

    /// <summary>Whether the local player's health is low. Null: this is another character. It reads the predicted frame, because the verified one doesn't
    /// contain the last hit or cure yet.</summary>
    private static bool? IsLow(EntityHandle character) => Q.IsMe(character) && Q.FP.TryGet(character, out Health health)
        ? LowShare * health.CurrentValue <= health.GetMaxHealth(Q.FP, character)
        : null;
}

/// <summary>Pulses slowly while the player is invisible.</summary>
public sealed class InvisibilityVignetteController() : VignetteController(Theme.Gems.Fade(.7f))
{
    private const float Faint = .75f, Strong = .875f;

    private InvisibilityType? _shown;

    protected override void OnCreated()
    {
        base.OnCreated();
        this.LogLife("Invisible Vignette COntroller");
    }

    protected override void OnLateFrame()
    {
        var hidden = Q.IsRunning && Q.FV.TryGet(Q.Me, out Target own) ? own.HiddenBy(Q.FV) : null;
        if (hidden == _shown) return;
        _shown = hidden;
        if (hidden == null) FadeOut();
        else Flash(0, Faint).OnComplete(() => Pulse(Faint, Strong, 1));
    }
}
