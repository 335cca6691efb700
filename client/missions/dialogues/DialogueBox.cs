using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A box with a line of the story: face, name, and words that type themselves. A press on it leads to the next line.</summary>
public sealed class DialogueBox : Component
{
    public const float Width = 640, Height = 140;
    private const float NextDelay = .1f, Gap = 20;

    private readonly UiRect _speaker = new("Speaker"), _words = new("Words"), _next = new("Next");
    private string _face = "";
    private float _typedFor;

    /// <summary>How wide the text may be, and how many lines it may take.</summary>
    public static float Room => Width - Tray(Height).Right - 2 * Gap;
    public const int Lines = 2;

    public Text DialogueTitle { get; } = HudParts.Label(Theme.Label);
    public Text DialogueMessage { get; } = new() { Style = Theme.Body, Align = Corner.Left, HitTarget = false };
    public TypeWritingEffect WritingEffect { get; } = new();
    public Button Pressed { get; } = new() { TakesRing = false };

    /// <summary>False: presses go through the box, and it closes by itself.</summary>
    public bool CanBePressed { get => Pressed.Node.Active; set => Pressed.Node.Active = value; }

    public UiRect Dress(At at)
    {
        DialogueTitle.Align = Corner.Left;
        DialogueTitle.Color = Theme.Own.Lighter(.2f);
        _speaker.Add(DialogueTitle);
        _words.Add(DialogueMessage);
        _words.Add(WritingEffect);
        _next.Add(HudParts.Drawing(PaintNext));
        var box = new UiRect("Dialogue", at)
        {
            this, HudParts.Drawing(PaintGround), new UiRect("Press", At.Full()) { Pressed },
            _speaker, _words, _next,
        };
        Fit();
        return box;
    }

    /// <summary>Arranges the box's content for its present height: beside some screens, the box is lower than usual.</summary>
    public void Fit()
    {
        var height = ((UiRect)Node).Size.Y;
        var isLow = height < Height;
        var left = Tray(height).Right + Gap;
        var row = isLow ? 25 : 32;
        _speaker.Place(new(Corner.TopLeft, Corner.TopRight, new((left - 240) / 2, -row), new(-left - 240, 40)));
        _words.Place(At.Full(left, row + 14, Gap, isLow ? 6 : 18));
        _next.Place(At.TopRight(-120, -row, 200, 32));
    }

    /// <summary>The area behind the face. Hats reach beyond it.</summary>
    private static Rect Tray(float height) => height < Height ? new(12, 20, 84, height - 30) : new(12, 12, 128, height - 24);

    /// <summary><c>face</c>: the name of the speaker's picture, such as "face/jess".</summary>
    public void Say(string face, string speaker, string words)
    {
        _face = face;
        DialogueTitle.Value = speaker;
        _typedFor = 0;

        // Switches the text off and on again, so that the typing restarts even if the words are the same.
        DialogueMessage.Node.Active = false;
        DialogueMessage.Value = words;
        DialogueMessage.Node.Active = true;
    }

    protected override void OnFrame() => _typedFor = WritingEffect.IsDone ? _typedFor + Clock.Delta : 0;

    private void PaintGround(Painter paint, Rect area)
    {
        paint.HighShadow(area, Theme.Wide);
        paint.Glass(area, Theme.Wide);
        if (_face != "") Portrait.Draw(paint, Tray(area.Height).Moved(area.X, area.Y), _face);
    }

    private void PaintNext(Painter paint, Rect area)
    {
        var there = Easing.Share(_typedFor, NextDelay, MotionTimes.Panel);
        if (there == 0 || !CanBePressed) return;
        using var faded = paint.Faded(there);
        var nudge = 4 * MathF.Sin(Clock.Time * MathF.Tau / 1.2f);
        paint.Text(Theme.Caption, "Press to go on", new(area.Right - 28, area.Centre.Y), Theme.Muted.Lighter(.2f), Align.Right);
        paint.Icon(Icon.ChevronRight, Theme.SmallIcon, new(area.Right - 8 + nudge, area.Centre.Y), Theme.Accent);
    }
}
