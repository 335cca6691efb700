namespace Draskel.Client;

/// <summary>A stick that jumps to where the thumb lands, follows the thumb beyond the rim, and goes back to its corner afterwards.</summary>
public sealed class DynamicJoystick : Joystick
{
    public enum Side { Left = 0, Right = 1 }

    public const float FromEdge = 256;

    private Vector2 _baseAnchoredPosition;

    /// <summary>The corner in which the stick lies. The left stick walks, the right one aims.</summary>
    public Side Anchor { get; init; } = Side.Right;
    public float MoveThreshold { get; set => field = Math.Abs(value); } = 1;

    public override void OnPointerDown(PointerEvent e)
    {
        Background.Anchored = ScreenPointToAnchoredPosition(e.Position);
        base.OnPointerDown(e);
        if (Anchor == Side.Right) PlayerControlsManager.Instance?.DisplayTutorialAim(false);
        else PlayerControlsManager.Instance?.DisplayTutorialMove(false);
    }

    public override void OnPointerUp(PointerEvent? e = null)
    {
        base.OnPointerUp(e);
        Background.Anchored = _baseAnchoredPosition;
    }

    public override void HardReset()
    {
        Background.Anchored = _baseAnchoredPosition;
        base.HardReset();
    }

    protected override void OnCreated()
    {
        BaseRect.AnchorMin = BaseRect.AnchorMax = Anchor == Side.Right ? Corner.BottomRight : Corner.BottomLeft;
        BaseRect.Anchored = BaseRect.Anchored with { X = Anchor == Side.Right ? -FromEdge : FromEdge };
        _baseAnchoredPosition = Background.Anchored;
    }

    protected override void HandleInput(float magnitude, Vector2 normalised)
    {
        Follow(magnitude, normalised, MoveThreshold);
        base.HandleInput(magnitude, normalised);
    }
}
