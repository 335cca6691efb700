/*
 * Makes changed copies of a colour, one channel at a time, and measures its brightness; the colour
 * passed in stays as it was.
 */
namespace Draskel.Client;

public static class ExtenderColor
{
    /// <summary>
    /// Clamped before scaling so that the byte can't overflow: .5 becomes 128, 1.2 becomes 255.
    /// </summary>
    public static Color WithOpacity(this Color color, float opacity) => color.SetA((byte)MathF.Round(Math.Clamp(opacity, 0, 1) * 255));
    public static Color SetR(this Color color, byte value) => color with { R = value };
    public static Color SetG(this Color color, byte value) => color with { G = value };
    public static Color SetB(this Color color, byte value) => color with { B = value };
    public static Color SetA(this Color color, byte value) => color with { A = value };

    /// <summary>How bright the colour seems, from 0 to 1.</summary>
    public static float Luminance(this Color color) => (.375f * color.R + .5f * color.G + .125f * color.B) / 255;
}
