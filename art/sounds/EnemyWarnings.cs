using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>Warnings that enemies give before they strike. Each has a frequency band and a rhythm of its own,
/// so that players recognise it at once, through gunfire and without looking.</summary>
public sealed class EnemyWarnings : SoundFamily
{
    public override IEnumerable<SoundRecipe> Recipes =>
    [
        Once("enemy.windup", Loudness.Announcement, WindUp),
        Once("enemy.horn", Loudness.Announcement, Horn),
        Varied("enemy.growl", Loudness.Announcement, Growl),
        Once("enemy.grenade", Loudness.Announcement, Grenade),
        Once("enemy.aim", Loudness.Announcement, Aim),
    ];

    /// <summary>The brute draws breath and pulls back its fists: 180 to 430 Hz, one long rise.</summary>
    private static SampleBuffer WindUp(SeededRandom random)
    {
        const double seconds = .95;
        var pitch = AutomationCurve.Through(seconds, 74, 84, 104, 148);
        return new SampleBuffer
        {
            { 0, Tone.Saw(pitch, seconds).BandPass(AutomationCurve.Through(seconds, 215, 290, 400), 3) },
            { 0, Tone.Saw(pitch * 1.507, seconds).BandPass(AutomationCurve.Through(seconds, 230, 300, 410), 3), .7 },
            { 0, Noise.White(random, seconds).BandPass(AutomationCurve.Through(seconds, 250, 420), 3), .5 },
        }.Shape(AutomationCurve.Wave(.8, .2, 17)).Drive(1.6).Swell(.2, .05);
    }

    /// <summary>The juggernaut's horn: 430 to 750 Hz, two blasts.</summary>
    private static SampleBuffer Horn(SeededRandom random) => new SampleBuffer
    {
        { 0, Blast(.32) },
        { .40, Blast(.75) },
        { 0, Noise.White(random, .05).BandPass(600, 1).Strike(), .3 },
    }.InRoom(.4, .05);

    // One blast of the horn, with two notes a tritone apart. No chord of the raid's music has this interval, so the horn stands out. Most of the sound is in
    // the overtones, which the filter lets through.
    private static SampleBuffer Blast(double seconds) => new SampleBuffer
    {
        { 0, Tone.Saw(AutomationCurve.Settle(226, 233, .06), seconds) },
        { 0, Tone.Saw(AutomationCurve.Settle(320, 330, .06), seconds), .8 },
    }.BandPass(580, 2.2).Drive(2).BandPass(580, 1).Swell(.03, .07);

    /// <summary>Enemies with claws: 800 to 1500 Hz, a rough snarl that opens.</summary>
    private static SampleBuffer Growl(SeededRandom random)
    {
        var seconds = random.Near(.55, .08);
        var throat = Tone.Saw(AutomationCurve.Through(seconds, 78, 104, 88) * random.Near(1, .06), seconds);
        throat.Add(0, Noise.White(random, seconds), .5);
        return throat
            .Shape(AutomationCurve.Wave(.55, .45, random.Near(31)))
            .BandPass(AutomationCurve.Through(seconds, 850, 1300, 1000), 2.2)
            .Drive(4)
            .BandPass(1100, 1.3)
            .Swell(.05, .2);
    }

    /// <summary>A grenade on its way: 1600 to 2100 Hz, a whistle that falls.</summary>
    private static SampleBuffer Grenade(SeededRandom random) => new()
    {
        { 0, Tone.Sine(AutomationCurve.Settle(180, 80, .05), .12).Strike(.002), 1.2 },
        { .08, Tone.Sine(AutomationCurve.Through(.7, 2150, 2050, 1600) + AutomationCurve.Wave(0, 25, 13), .7).Swell(.08, .1), .8 },
        { .08, Noise.White(random, .7).BandPass(1850, 8).Swell(.1, .1), .3 },
    };

    private static SampleBuffer Beep(double hertz, double seconds) => Tone.Fm(hertz, 1, .5, seconds).Swell(.003, .012);

    /// <summary>A sniper takes aim: 2700 to 3300 Hz, beeps that come ever faster.</summary>
    private static SampleBuffer Aim(SeededRandom random)
    {
        var buffer = new SampleBuffer { { 0, ResonantBody.Plate.Hit(random.Near(2900, .01), .03), .2 } };
        var at = 0.0;
        var gap = .19;
        for (var i = 0; i < 5; i++)
        {
            buffer.Add(at, Beep(2794, .05));
            at += gap;
            gap *= .78;
        }
        buffer.Add(at, Beep(3322, .16));
        return buffer;
    }
}
