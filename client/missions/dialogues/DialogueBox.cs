using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A line of the story: face, name, and words that type themselves. Pressing it goes on.
public sealed class DialogueBox : Component
{
    public const float Width = 640, Height = 140;
    const float NextDelay = .1f, Gap = 20;

    readonly UiRect speaker = new("Speaker"), words = new("Words"), next = new("Next");
    string face = "";
    float typedFor;

    /// What is said may be so wide, and take so many lines.
    public static float Room => Width - Tray(Height).Right - 2 * Gap;
    public const int Lines = 2;

    public Text DialogueTitle { get; } = HudParts.Label(Theme.Label);
    public Text DialogueMessage { get; } = new() { Style = Theme.Body, Align = Corner.Left, HitTarget = false };
    public TypeWritingEffect WritingEffect { get; } = new();
    public Button Pressed { get; } = new() { TakesRing = false };

    /// Off: it is in nobody's way, and goes by itself.
    public bool CanBePressed { get => Pressed.Node.Active; set => Pressed.Node.Active = value; }

    public UiRect Dress(At at)
    {
        (DialogueTitle.Align, DialogueTitle.Color) = (Corner.Left, Theme.Own.Lighter(.2f));
        speaker.Add(DialogueTitle);
        words.Add(DialogueMessage);
        words.Add(WritingEffect);
        next.Add(HudParts.Drawing(PaintNext));
        var box = new UiRect("Dialogue", at)
        {
            this, HudParts.Drawing(PaintGround), new UiRect("Press", At.Full()) { Pressed },
            speaker, words, next,
        };
        Fit();
        return box;
    }

    /// It may be less high than usual, where it stands now.
    public void Fit()
    {
        var height = ((UiRect)Node).Size.Y;
        var (left, row) = (Tray(height).Right + Gap, height < Height ? 25 : 32);
        speaker.Place(new(Corner.TopLeft, Corner.TopRight, new((left - 240) / 2, -row), new(-left - 240, 40)));
        words.Place(At.Full(left, row + 14, Gap, height < Height ? 6 : 18));
        next.Place(At.TopRight(-120, -row, 200, 32));
    }

    /// Hats stand out of it.
    static Rect Tray(float height) => height < Height ? new(12, 20, 84, height - 30) : new(12, 12, 128, height - 24);

    /// Face: the picture of a figure's, such as "face/jess".
    public void Say(string face, string speaker, string words)
    {
        (this.face, DialogueTitle.Value, typedFor) = (face, speaker, 0);

        // Anew, also if it says the same again.
        DialogueMessage.Node.Active = false;
        DialogueMessage.Value = words;
        DialogueMessage.Node.Active = true;
    }

    protected override void OnFrame() => typedFor = WritingEffect.IsDone ? typedFor + Clock.Delta : 0;

    void PaintGround(Painter paint, Rect area)
    {
        paint.HighShadow(area, Theme.Wide);
        paint.Glass(area, Theme.Wide);
        if (face != "") Portrait.Draw(paint, Tray(area.Height).Moved(area.X, area.Y), face);
    }

    void PaintNext(Painter paint, Rect area)
    {
        var there = Easing.Share(typedFor, NextDelay, Motion.Panel);
        if (there == 0 || !CanBePressed) return;
        using var faded = paint.Faded(there);
        var nudge = 4 * MathF.Sin(Clock.Time * MathF.Tau / 1.2f);
        paint.Text(Theme.Caption, "Press to go on", new(area.Right - 28, area.Centre.Y), Theme.Muted.Lighter(.2f), Align.Right);
        paint.Icon(Icon.ChevronRight, Theme.SmallIcon, new(area.Right - 8 + nudge, area.Centre.Y), Theme.Accent);
    }
}
