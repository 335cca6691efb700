namespace Draskel.Client;

/// <summary>A dark layer that dims what lies behind it. <c>Show</c> fades the layer in, and <c>Hide</c> fades it out.</summary>
public sealed class Overlay : Component
{
    private const float Seconds = .15f;

    public Graphic TranslucentImage { get; } = new Plate(PlateStyle.Dim) { Color = Color.White with { A = 0 }, HitTarget = false };

    public UiRect Dress(At at) => new("Overlay", at) { this, TranslucentImage };

    public void Show() => Fade(from: 0, to: 1);
    public void Hide() => Fade(from: 1, to: 0);

    private void Fade(float from, float to)
    {
        Tweens.Kill(TranslucentImage);
        TranslucentImage.Fade(to, Seconds).From(from);
    }
}
