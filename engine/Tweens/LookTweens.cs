using System.Numerics;

namespace Draskel.Engine;

/// Tweens of rectangles, pictures, texts, lights and materials. A rectangle is one target with its pose; the others are their own.
public static class LookTweens
{
    public static Tween Anchored(this UiRect rect, Vector2 to, float seconds) => new();
    public static Tween Size(this UiRect rect, Vector2 to, float seconds) => new();
    public static Tween Fade(this Group group, float to, float seconds) => new();
    public static Tween Tint(this Graphic graphic, Color to, float seconds) => new();
    public static Tween Fade(this Graphic graphic, float to, float seconds) => new();
    public static Tween Fill(this Image image, float to, float seconds) => new();
    public static Tween Value(this Slider slider, float to, float seconds) => new();

    /// Letter by letter over what stood there.
    public static Tween Write(this Text text, string to, float seconds) => new();
    public static Tween Intensity(this Light light, float to, float seconds) => new();
    public static Tween Fade(this Material material, float to, float seconds) => new();
}
