using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The words over a thing: they rise and fade in when the player comes, and sink away when he goes.</summary>
public sealed class InspectHint : Component
{
    const float Seconds = .25f;

    public required WorldText _text { get; init; }
    public float _verticalOffset { get; init; } = .5f;
    public bool IsShowing { get; private set; }

    public static Node Build(out InspectHint hint)
    {
        hint = new() { _text = new() { Style = Theme.Label with { Size = 3.6f } }, _verticalOffset = 1.3f };
        hint._text.Color = hint._text.Color with { A = 0 };
        return new Node("Hint") { Active = false, Components = { hint, hint._text } };
    }

    public void Setup(InspectableData data)
    {
        _text.Value = data.description;
        _text.GradientOn = true;
        _text.Gradient = data.colorGradient;
    }

    public void Show()
    {
        if (IsShowing) return;
        IsShowing = Node.Active = true;
        Move(alpha: 1, _verticalOffset).Ease(Ease.OutExpo);
    }

    public void Hide()
    {
        if (!IsShowing) return;
        IsShowing = false;
        Move(alpha: 0, 0).Ease(Ease.InQuad).OnComplete(() => Node.Active = false);
    }

    /// <summary>Moves the words to a fixed height, in place of the last move: they must neither shift nor vanish when a player comes and goes
    /// quickly.</summary>
    Tween Move(float alpha, float height)
    {
        Tweens.Kill(_text);
        Tweens.Kill(Node);
        _text.Fade(alpha, Seconds);
        return Node.LocalMove(new(0, height, 0), Seconds);
    }
}
