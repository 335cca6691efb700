using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Darkens what lies behind a screen, and takes the taps beside its panel.</summary>
public sealed class BackgroundOverlay : Component
{
    readonly Button button = new() { OtherKey = Key.Escape, TakesRing = false };
    readonly Plate dim = new(Ground.Dim);

    /// <summary>False: what lies behind stays as bright as it is.</summary>
    public bool Darkens { get; init; } = true;

    public UiRect Build() => new("Ground", At.Full()) { dim, button, this };

    /// <summary><c>fades</c> is false where one screen replaces another. Otherwise, the world would flash up between them.</summary>
    public void Show(bool fades)
    {
        Tweens.Kill(dim);
        dim.Color = Color.White.WithOpacity(fades || !Darkens ? 0 : 1);
        if (fades && Darkens) dim.Fade(1, MotionTimes.Hover);
    }

    public void Hide()
    {
        Tweens.Kill(dim);
        dim.Fade(0, MotionTimes.Hover);
    }

    public void SetClosing(Action close)
    {
        button.Clicked.Clear();
        button.Clicked.Subscribe(this, close);
    }
}
