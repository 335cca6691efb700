using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// A ring over somebody who is down.
public abstract class LastStandTimerView : EntityDisplayer
{
    protected const float PopSeconds = .25f;

    public bool IsVisible { get; private set; }
    public float FillAmount { get; private set; }

    /// What pops in and out. The view itself stays awake: it has to hear of the next fall.
    protected UiRect Ring { get; } = new UiRect("Ring", At.Full()).Inactive();

    /// Both rings and their effects, to be put into a character's view.
    public static Node BuildBoth(float height = 2.2f)
    {
        var recovery = new LastStandRecoveryTimerView();
        var canvas = HudParts.Above("Rings", height, new(84));
        canvas.Add(recovery.Dress(At.Full()));
        canvas.Add(new LastStandDeathCountdownView().Dress(At.Full(10)));
        return new("Last stand") { canvas, new Node { recovery._healEffect }, new Node { recovery._recoverEffect } };
    }

    public void SetFillAmount(float value) => FillAmount = Math.Clamp(value, 0, 1);

    public void Show()
    {
        IsVisible = true;
        Ring.PopIn(PopSeconds);
    }

    protected abstract void Read(in LastStand state);
    protected abstract void Paint(Painter paint, Rect area);

    protected virtual UiRect Dress(At at)
    {
        Ring.Add(HudParts.Drawing(Paint));
        return new(GetType().Name, at) { this, Ring };
    }

    protected void Shrink(float duration)
    {
        Tweens.Kill(Ring);
        Ring.Scale(0, duration).Ease(Ease.InBack).OnComplete(() => IsVisible = Ring.Active = false);
    }

    protected static float Share(Fixed part, Fixed whole) => whole == 0 ? 0 : part.ToFloat() / whole.ToFloat();

    protected override void OnLateFrame()
    {
        if (IsVisible && Q.IsRunning && Q.FV.TryGet(_entityRef, out LastStand state)) Read(state);
    }
}
