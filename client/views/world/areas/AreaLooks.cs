namespace Draskel.Client;

/// <summary>The effects of areas, such as a healing field, and of devices, such as mines and wrecks. Those that fill an area are made for a radius of 1, and
/// are scaled with the area's radius.</summary>
public static class AreaLooks
{
    public const int Green = 0x12B86A;

    /// <summary>The ground that bursts where something heavy lands.</summary>
    public static readonly EffectLook Quake = ((Emitter)EffectLooks.Landing) with
    {
        Burst = 44, Duration = .1f, Radius = .75f, Speed = 1.2f, Size = .14f, EndSize = .02f,
    };

    public static readonly EffectLook HealingField = ((Emitter)EffectLooks.Healing) with
    {
        Rate = 20, Radius = .92f, Height = .1f, Speed = .6f, Size = .1f, EndSize = .04f,
    };

    public static readonly EffectLook Healed = ((Emitter)EffectLooks.Healing) with { Burst = 6, Rate = 0, Duration = .1f };

    public static readonly EffectLook Pulse = new Emitter
    {
        Burst = 1, Duration = .1f, Lifetime = .7f, Uneven = 0, Shape = ParticleShape.FlatRing, Size = .4f, EndSize = 1.1f, Color = Green,
        Alpha = .6f,
    };

    /// <summary>The smoke of a wreck.</summary>
    public static readonly EffectLook Smoulder = new Emitter
    {
        Rate = 7, Lifetime = 1.2f, Radius = .15f, Spread = 15, Speed = .9f, Shape = ParticleShape.Ball, Size = .24f, EndSize = .05f,
        Color = 0x5A5058, EndColor = 0xA89C94,
    };

    /// <summary>A ring that runs over the ground once a second. It marks things that the player can use by standing there, and mines.</summary>
    public static EffectLook Ripples(int color, float from, float to) => new Emitter
    {
        Rate = 1, Lifetime = 1.4f, Uneven = 0, Shape = ParticleShape.FlatRing, Size = from, EndSize = to, Color = color, Alpha = .8f,
    };
}
