namespace Draskel.Client;

/// <summary>A stick that jumps to where the thumb lands, follows the thumb beyond the rim, and goes back to its corner afterwards.</summary>
public sealed class DynamicJoystick : Joystick
{
    public enum Anchor { Left = 0, Right = 1 }

    public const float FromEdge = 256;

    Vector2 baseAnchoredPosition;

    /// <summary>The corner in which the stick lies. The left stick walks, the right one aims.</summary>
    public Anchor anchor { get; init; } = Anchor.Right;
    public float MoveThreshold { get; set => field = Math.Abs(value); } = 1;

    public override void OnPointerDown(PointerEvent e)
    {
        background.Anchored = ScreenPointToAnchoredPosition(e.Position);
        base.OnPointerDown(e);
        if (anchor == Anchor.Right) PlayerControlsManager.Instance?.DisplayTutoAim(false);
        else PlayerControlsManager.Instance?.DisplayTutoMove(false);
    }

    public override void OnPointerUp(PointerEvent? e = null)
    {
        base.OnPointerUp(e);
        background.Anchored = baseAnchoredPosition;
    }

    public override void HardReset()
    {
        background.Anchored = baseAnchoredPosition;
        base.HardReset();
    }

    protected override void OnCreated()
    {
        baseRect.AnchorMin = baseRect.AnchorMax = anchor == Anchor.Right ? Corner.BottomRight : Corner.BottomLeft;
        baseRect.Anchored = baseRect.Anchored with { X = anchor == Anchor.Right ? -FromEdge : FromEdge };
        baseAnchoredPosition = background.Anchored;
    }

    protected override void HandleInput(float magnitude, Vector2 normalised)
    {
        Follow(magnitude, normalised, MoveThreshold);
        base.HandleInput(magnitude, normalised);
    }
}
