using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>The sounds of grenades, pills and other items that players use, and of weapons that overheat.</summary>
public sealed class ItemUseSounds : SoundFamily
{
    public override IEnumerable<SoundRecipe> Recipes =>
    [
        Varied("gadget.pin", Loudness.Handling, Pin),
        Varied("gadget.throw", Loudness.Handling, random => Whoosh(random, .26, 500, 1400, 600)),
        Varied("pickup.lift", Loudness.Step, random => Whoosh(random, .16, 700, 1500, 2600)),
        Once("gadget.button", Loudness.Device, Button),
        Once("gadget.smoke", Loudness.Device, random => Steam(random, 1.1, 2400)),
        Once("gadget.flare", Loudness.Device, Flare),
        Once("gadget.cancel", Loudness.Interface, _ => Tone.Sine(AutomationCurve.Settle(520, 260, .15), .18).Strike(.004)),
        Once("gadget.ping", Loudness.Handling, _ => ResonantBody.Marimba.Hit(1397, .25).InRoom(.4, .06)),
        Varied("pills", Loudness.Handling, Pills),
        Once("cloak.on", Loudness.Device, random => Shimmer(random, 1400, 350)),
        Once("cloak.off", Loudness.Device, random => Shimmer(random, 350, 1400)),
        Once("rocket.fly", Loudness.Device, random => Whoosh(random, 1.2, 900, 600, 380)),
        Varied("weapon.ready", Loudness.Step, random => ResonantBody.Plate.Hit(random.Near(1700, .05), .05)),
        Loop("laser.beam", Loudness.Engine, _ => Tone.Fm(220, 2, AutomationCurve.Wave(1.6, .5, 8), 1)),
        Once("laser.overheat", Loudness.Device, random => Steam(random, .9, 3600)),
        Loop("laser.cooling", Loudness.Step, random => Noise.White(random, 1.2).BandPass(1900, .8).Loop(.2)),
    ];

    private static SampleBuffer Whoosh(SeededRandom random, double seconds, params double[] hertz) =>
        Noise.White(random, seconds).BandPass(AutomationCurve.Through(seconds, hertz) * random.Near(1, .08), 1.6).Swell(seconds * .35, seconds * .6);

    private static SampleBuffer Pin(SeededRandom random) => new()
    {
        { 0, ResonantBody.Wood.Hit(random.Near(900), .03), .6 },
        { .05, ResonantBody.Coin.Hit(random.Near(2500, .08), .2), .5 },
    };

    private static SampleBuffer Button(SeededRandom random) => new()
    {
        { 0, ResonantBody.Wood.Hit(random.Near(700), .04) },
        { .05, Tone.Sine(1047, .07).Swell(.004, .02), .3 },
        { .14, Tone.Sine(1397, .12).Swell(.004, .05), .3 },
    };

    /// <summary>A pop like a cork's, then the steam that escapes.</summary>
    private static SampleBuffer Steam(SeededRandom random, double seconds, double hertz) => new()
    {
        { 0, Tone.Sine(AutomationCurve.Settle(520, 180, .04), .08).Strike(.001), .7 },
        { .02, Noise.White(random, seconds).BandPass(AutomationCurve.Settle(hertz * 1.3, hertz * .7, seconds), .9).Swell(.02, seconds * .8), .6 },
    };

    private static SampleBuffer Flare(SeededRandom random) => new SampleBuffer
    {
        { 0, Tone.Sine(AutomationCurve.Settle(300, 110, .06), .14).Strike(.001) },
        { .02, Whoosh(random, .7, 600, 1500, 2600), .8 },
    }.InRoom(.5, .06);

    /// <summary>The jar is shaken twice; then a gulp.</summary>
    private static SampleBuffer Pills(SeededRandom random)
    {
        var buffer = new SampleBuffer { { .42, Tone.Sine(AutomationCurve.Through(.12, 330, 170, 260), .12).Swell(.02, .05), .5 } };
        for (var i = 0; i < 10; i++)
            buffer.Add(i / 5 * .17 + random.Between(0, .06), ResonantBody.Wood.Hit(random.Near(1900, .2), .025), random.Between(.3, .7));
        return buffer;
    }

    private static SampleBuffer Shimmer(SeededRandom random, double from, double to) => new SampleBuffer
    {
        { 0, Tone.Fm(AutomationCurve.Through(.45, from, to), 1.5, 1.2, .45).Swell(.08, .3), .35 },
        { 0, Whoosh(random, .45, from * 2, to * 2), .6 },
    }.InRoom(.6, .08);
}
