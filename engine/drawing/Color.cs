namespace Draskel.Engine;

/// <summary>Red, green, blue and alpha, each from 0 to 255. Alpha 0 is invisible.</summary>
public record struct Color(byte R, byte G, byte B, byte A = 255)
{
    public static readonly Color White = new(255, 255, 255);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Blank = new(0, 0, 0, 0);

    public static implicit operator Raylib_cs.Color(Color color) => new(color.R, color.G, color.B, color.A);
    public static implicit operator Color(Raylib_cs.Color color) => new(color.R, color.G, color.B, color.A);
}
