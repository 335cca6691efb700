namespace Draskel.Engine;

/// <summary>How a tween gains and loses speed. Back goes too far and returns.</summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
}

public static class Eases
{
    private const float Overshoot = 1.70158f, ElasticPeriod = .3f;

    /// <summary>From 0 to 1, and exact at both ends.</summary>
    public static float At(this Ease ease, float share)
    {
        if (ease == Ease.Linear || share is <= 0 or >= 1) return Math.Clamp(share, 0, 1);
        var family = ((int)ease - 1) / 3;
        return (((int)ease - 1) % 3) switch
        {
            0 => In(family, share),
            1 => 1 - In(family, 1 - share),
            _ when share < .5f => In(family, 2 * share) / 2,
            _ => 1 - In(family, 2 - 2 * share) / 2,
        };
    }

    /// <summary>The <c>In</c> curve of each family, such as <c>InSine</c>, in the order of the names. <c>At</c> makes the <c>Out</c> and <c>InOut</c> curves
    /// from it by mirroring.</summary>
    private static float In(int family, float t) => family switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => MathF.Pow(2, 10 * (t - 1)),
        4 => 1 - MathF.Sqrt(1 - t * t),
        5 => t * t * ((Overshoot + 1) * t - Overshoot),
        6 => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1 - ElasticPeriod / 4) * MathF.Tau / ElasticPeriod),
        _ => 1 - Bounce(1 - t),
    };

    private static float Bounce(float t)
    {
        const float steep = 7.5625f, width = 2.75f;
        return t switch
        {
            < 1 / width => steep * t * t,
            < 2 / width => steep * (t -= 1.5f / width) * t + .75f,
            < 2.5f / width => steep * (t -= 2.25f / width) * t + .9375f,
            _ => steep * (t -= 2.625f / width) * t + .984375f,
        };
    }
}
