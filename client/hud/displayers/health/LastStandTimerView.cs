using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>A ring over a character who is down.</summary>
public abstract class LastStandTimerView : EntityDisplayer
{
    public const float PopSeconds = .25f, Size = 84;

    /// <summary>Where the ring stands, seen from the character: farther up in the picture, not higher above the ground. A higher one would stand beside him
    /// near the picture's edges.</summary>
    public static readonly Vector3 OverFallen = new(0, 0, 1.2f);

    private bool _isShown;

    public bool IsVisible { get; private set; }
    public float FillAmount { get; private set; }

    /// <summary>The part that pops in and out. The view itself stays active, so that it notices the next fall.</summary>
    protected UiRect Ring { get; } = new UiRect("Ring", At.Full()).Inactive();

    /// <summary>The two rings over a character who is down: how far his revival has come, and the seconds until he dies. They don't turn with him.</summary>
    public static Node BuildBoth()
    {
        var recovery = new LastStandRecoveryTimerView();
        var canvas = HudParts.Above("Rings", 0, new(Size));
        canvas.LocalPosition = OverFallen;
        canvas.Add(recovery.Dress(At.Full()));
        canvas.Add(new LastStandDeathCountdownView().Dress(At.Full(10)));
        return new("Last stand") { new KeepUpright(), canvas, new Node { recovery.HealEffect }, new Node { recovery.RecoverEffect } };
    }

    public void SetFillAmount(float value) => FillAmount = Math.Clamp(value, 0, 1);

    public void Show()
    {
        IsVisible = true;
        Ring.PopIn(PopSeconds);
    }

    /// <summary>Whether this ring is shown. Asked only for characters who are down.</summary>
    protected abstract bool IsDue(in LastStand fallen);
    protected abstract void Read(in LastStand state);
    protected abstract void Paint(Painter paint, Rect area);

    protected virtual UiRect Dress(At at)
    {
        Ring.Add(HudParts.Drawing(Paint));
        return new(GetType().Name, at) { this, Ring };
    }

    protected virtual void OnFollowed(in LastStand state, bool isDown) { }

    protected void Shrink(float duration)
    {
        Tweens.Kill(Ring);
        Ring.Scale(0, duration).Ease(Ease.InBack).OnComplete(() => IsVisible = Ring.Active = false);
    }

    protected static float Share(float part, float whole) => whole == 0 ? 0 : part / whole;

    /// <summary>Whether the character's pin at the edge of the screen shows how many seconds he has left. The ring is hidden then.</summary>
    private bool IsShownAtEdge => GameManager.Instance?.GetPlayerView(EntityRef) is { } fallen
        && ScreenPinsManager.Instance?.GetSquadPin(fallen.EntityView) is { IsLocal: false, State: PinState.Close };

    protected override void OnBound() => _isShown = false;

    protected override void OnLateFrame()
    {
        if (!Q.IsRunning || !Q.FV.TryGet(EntityRef, out LastStand state)) return;
        var isDown = state.IsActive && !state.IsGettingUp && !Q.FV.IsDead(EntityRef);
        var isDue = isDown && !IsShownAtEdge && IsDue(state);
        if (isDue && !_isShown) Show();
        else if (!isDue && _isShown) Shrink(IsShownAtEdge ? 0 : PopSeconds);
        _isShown = isDue;
        OnFollowed(state, isDown);
        if (IsVisible) Read(state);
    }

    private sealed class KeepUpright : Component
    {
        protected override void OnLateFrame() => Node.Rotation = Quaternion.Identity;
    }
}
