using System.Numerics;

namespace Draskel.Engine.Rendering;

/// <summary>The light of a place. Light colours are linear and may exceed 1.</summary>
public sealed record Lighting
{
    /// <summary>For models alone, over whatever lies behind the picture. The camera looks along -z.</summary>
    public static readonly Lighting Portrait = new()
    {
        TowardsSun = Vector3.Normalize(new(-.45f, .70f, .75f)), FogStrength = 0, Exposure = .41f,
        Sun = new(2.7f, 1.62f, 1.10f), Sky = new(.85f, .82f, 1.35f), Bounce = new(.62f, .50f, .52f), SkyLow = Color.Blank,
    };

    /// <summary>For figures in a dark room. They are brighter, and cool edges set them off from the background.</summary>
    public static readonly Lighting Wardrobe = Portrait with
    {
        TowardsSun = Vector3.Normalize(new(-.50f, .62f, .72f)), Exposure = .47f,
        Sun = new(2.5f, 1.95f, 1.35f), Sky = new(.70f, .85f, 1.55f), Bounce = new(.50f, .46f, .60f), Rim = new(.6f, 1.1f, 1.2f),
    };

    public Vector3 TowardsSun { get; init; } = Vector3.Normalize(new(-.68f, .72f, .40f));
    public Vector3 Sun { get; init; } = new(2.65f, 1.70f, .90f);

    /// <summary>The light in the sun's shadows, from above and from the ground: the more of it, the paler they are.</summary>
    public Vector3 Sky { get; init; } = new(.66f, .78f, 1.60f);
    public Vector3 Bounce { get; init; } = new(.80f, .46f, .34f);

    /// <summary>Bright edge of figures.</summary>
    public Vector3 Rim { get; init; } = new(.9f, .8f, .7f);
    public float Exposure { get; init; } = .42f;

    public Vector3 Fog { get; init; } = new(.20f, .10f, .16f);
    public float FogStrength { get; init; } = .38f;

    /// <summary>Distance from the character at which fog begins, and at which it is strongest.</summary>
    public Vector2 FogRange { get; init; } = new(8, 17);

    /// <summary>The colour behind everything else.</summary>
    public Color SkyLow { get; init; } = new(220, 170, 110, 255);

    /// <summary>The sky's colour at the top of the picture. From there down to <c>Horizon</c>, it changes to <c>SkyLow</c>. <c>Horizon</c> is a share of the
    /// picture's height. 0: the whole sky has the colour <c>SkyLow</c>.</summary>
    public Color SkyTop { get; init; }
    public float Horizon { get; init; }
}
