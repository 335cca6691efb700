using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// One line that tells a new player what his hands can do. It is as wide as its words.
public sealed class TipLine : Component
{
    public const float Height = 64;

    public Text Words { get; } = HudParts.Label(Theme.Label);

    public UiRect Dress(At at)
    {
        // Most of the padding lies on the left, under the lamp.
        Words.Align = new(.68f, .5f);
        return new("Tip", at)
        {
            this, new Plate(Ground.Glass) { Radius = Height / 2, HitTarget = false }, Words,
            new Fitter { Padding = new(56, (Height - Theme.Label.Size) / 2) },
            new UiRect("Lamp", At.Left(Height / 2, 0, Height, Height)) { HudParts.Drawing(PaintLamp) },
        };
    }

    public void Show(string words)
    {
        Words.Value = words;
        Node.PopIn();
    }

    static void PaintLamp(Painter paint, Rect area)
    {
        paint.Disc(area.Centre, 24, new Ramp(Theme.Accent.Lighter(.2f), Theme.Accent));
        paint.Icon(Icon.Skill, Theme.SmallIcon, area.Centre, Theme.OnAccent);
    }
}
