using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;

namespace Draskel.Engine;

/// <summary>Notes for developers, over everything else. They last for one frame: show them in each <c>OnLateFrame</c>.</summary>
public static class DebugLabels
{
    private static readonly TextStyle Style = new(FontFace.Medium, 24);
    private static readonly Color Background = new(200, 200, 200, 210);
    private static readonly List<(Rect Area, string Text)> Shown = [];

    /// <summary><c>area</c>: in pixels from the top left. The text may have tags.</summary>
    public static void Show(Rect area, string text) => Shown.Add((area, text));

    internal static void Clear() => Shown.Clear();

    internal static void Draw(Painter paint)
    {
        if (Shown.Count == 0) return;
        paint.Place(Matrix3x2.Identity, isCrisp: true, alpha: 1, clip: null);
        foreach (var (area, text) in Shown)
        {
            paint.Fill(area, 0, Background);
            paint.Paragraph(Style, text, area, Color.Black);
        }
        paint.Unplace();
    }
}
