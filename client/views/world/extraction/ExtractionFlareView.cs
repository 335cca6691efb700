namespace Draskel.Client;

/// <summary>The torch with which a player calls the helicopter.</summary>
public sealed class ExtractionFlareView : Component
{
    private static readonly EffectLook Smoke = new Emitter
    {
        Rate = 30, Lifetime = 1.5f, Radius = .04f, Spread = 25, Speed = .7f, Drag = 1.5f, Gravity = -2.2f,
        Shape = ParticleShape.Ball, Size = .2f, EndSize = .08f, Color = 0x2FF0D0, EndColor = 0xD8F5EC, Adds = .3f,
    };

    public required ParticleEffect SmokeEffect { get; init; }
    public required AudioSource AudioSource { get; init; }

    [Template("ExtractionFlare")]
    public static Node Build()
    {
        var root = new Node("Flare");
        root.Model("flare");
        var flare = new ExtractionFlareView { SmokeEffect = root.Looping(Smoke, new(0, .26f, 0)), AudioSource = root.Speaker() };
        flare.SmokeEffect.WorldSpace = true;
        flare.AudioSource.Clip = new("extraction.horn");
        root.Add(flare);
        return root;
    }

    public void Trigger()
    {
        SmokeEffect.Play();
        AudioSource.Play();
    }
}
