namespace Draskel.Engine.Audio.Synthesis;

/// <summary>A body that rings when it is hit. <c>Ratios</c>: its tones, as multiples of the pitch at which it is hit. <c>Levels</c>: how loud each tone is.
/// <c>Deadness</c>: how much sooner high tones die away.</summary>
public sealed record ResonantBody(double[] Ratios, double[] Levels, double Deadness)
{
    public static readonly ResonantBody Wood = new([1, 2.57, 4.11, 6.3], [1, .55, .3, .2], 1.1);
    public static readonly ResonantBody Marimba = new([1, 4, 10], [1, .22, .07], 1.2);
    public static readonly ResonantBody Plate = new([1, 1.47, 2.09, 2.56, 3.39, 4.24, 5.66], [1, .8, .7, .6, .5, .4, .3], .5);
    public static readonly ResonantBody Bell = new([.5, 1, 1.19, 1.5, 2, 2.74, 3.76], [.3, 1, .35, .25, .6, .3, .2], .7);
    public static readonly ResonantBody Coin = new([1, 1.53, 2.31, 2.93], [1, .7, .6, .35], .4);
    public static readonly ResonantBody Skin = new([1, 1.59, 2.14, 2.65], [1, .5, .3, .2], 1);

    /// <summary>One hit that takes <c>seconds</c> to die away.</summary>
    public SampleBuffer Hit(double pitch, double seconds)
    {
        var buffer = new SampleBuffer(seconds);
        for (var i = 0; i < Ratios.Length; i++)
            Ring(buffer.Samples, pitch * Ratios[i], Levels[i], seconds / Math.Pow(Math.Max(1, Ratios[i]), Deadness));
        return buffer;
    }

    private static void Ring(Span<float> samples, double hertz, double level, double seconds)
    {
        if (hertz > SampleBuffer.Rate * .45) return;

        // Computes each sample of a fading sine from the last two, which takes only two multiplications a sample.
        var shrink = Math.Pow(.001, 1 / (seconds * SampleBuffer.Rate));
        var turn = 2 * shrink * Math.Cos(Math.Tau * hertz / SampleBuffer.Rate);
        var square = shrink * shrink;
        double before = 0, now = level * shrink * Math.Sin(Math.Tau * hertz / SampleBuffer.Rate);
        for (var i = 1; i < samples.Length; i++)
        {
            samples[i] += (float)now;
            (before, now) = (now, turn * now - square * before);
        }
    }
}
