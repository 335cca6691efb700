using System.Numerics;
using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Tweens of rectangles, pictures, texts, lights and materials. <c>Tweens.Kill</c> finds each by the object that it changes. For a rectangle, it also
/// finds the tweens of its pose.</summary>
public static class AppearanceTweens
{
    public static Tween Anchored(this UiRect rect, Vector2 to, float seconds) =>
        Tweens.To(rect, () => rect.Anchored, value => rect.Anchored = value, to, seconds);

    public static Tween Fade(this FadeGroup group, float to, float seconds) =>
        Tweens.To(group, () => group.Alpha, value => group.Alpha = value, to, seconds);

    public static Tween Fade(this Graphic graphic, float to, float seconds) =>
        Tweens.To(graphic, () => graphic.Color.A / 255f,
            value => graphic.Color = graphic.Color with { A = Colors.ToByte(value) }, to, seconds);

    public static Tween Value(this Slider slider, float to, float seconds) =>
        Tweens.To(slider, () => slider.Value, value => slider.Value = value, to, seconds);

    public static Tween Intensity(this Light light, float to, float seconds) =>
        Tweens.To(light, () => light.Intensity, value => light.Intensity = value, to, seconds);

    public static Tween Fade(this Material material, float to, float seconds) =>
        Tweens.To(material, () => material.Alpha, value => material.Alpha = value, to, seconds);
}
