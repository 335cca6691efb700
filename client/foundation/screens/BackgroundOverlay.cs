using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Darkens what lies behind a screen, and takes the taps beside its panel.</summary>
public sealed class BackgroundOverlay : Component
{
    private readonly Button _button = new() { OtherKey = Key.Escape, TakesRing = false };
    private readonly Plate _dim = new(PlateStyle.Dim);

    /// <summary>False: what lies behind stays as bright as it is.</summary>
    public bool Darkens { get; init; } = true;

    /// <summary>How dark it gets.</summary>
    public PlateStyle Ground { init => _dim.Ground = value; }

    public UiRect Build() => new("Ground", At.Full()) { _dim, _button, this };

    /// <summary><c>fades</c> is false where one screen replaces another. Otherwise, the world would flash up between them.</summary>
    public void Show(bool fades)
    {
        Tweens.Kill(_dim);
        _dim.Color = Color.White.WithOpacity(fades || !Darkens ? 0 : 1);
        if (fades && Darkens) _dim.Fade(1, MotionTimes.Hover);
    }

    public void Hide()
    {
        Tweens.Kill(_dim);
        _dim.Fade(0, MotionTimes.Hover);
    }

    public void SetClosing(Action close)
    {
        _button.Clicked.Clear();
        _button.Clicked.Subscribe(this, close);
    }
}
