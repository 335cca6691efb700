using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The words over a thing: they rise and fade in when the player comes, and sink away when he goes.</summary>
public sealed class InspectHint : Component
{
    private const float Seconds = .25f;

    public required WorldText Text { get; init; }
    public float VerticalOffset { get; init; } = .5f;
    public bool IsShowing { get; private set; }

    public static Node Build(out InspectHint hint)
    {
        hint = new() { Text = new() { Style = Theme.Label with { Size = 3.6f } }, VerticalOffset = 1.3f };
        hint.Text.Color = hint.Text.Color with { A = 0 };
        return new Node("Hint") { Active = false, Components = { hint, hint.Text } };
    }

    public void Setup(InspectableData data)
    {
        Text.Value = data.Description;
        Text.GradientOn = true;
        Text.Gradient = data.ColorGradient;
    }

    public void Show()
    {
        if (IsShowing) return;
        IsShowing = Node.Active = true;
        Move(alpha: 1, VerticalOffset).Ease(Ease.OutExpo);
    }

    public void Hide()
    {
        if (!IsShowing) return;
        IsShowing = false;
        Move(alpha: 0, 0).Ease(Ease.InQuad).OnComplete(() => Node.Active = false);
    }

    /// <summary>Moves the words to a fixed height, in place of the last move: they must neither shift nor vanish when a player comes and goes
    /// quickly.</summary>
    private Tween Move(float alpha, float height)
    {
        Tweens.Kill(Text);
        Tweens.Kill(Node);
        Text.Fade(alpha, Seconds);
        return Node.LocalMove(new(0, height, 0), Seconds);
    }
}
