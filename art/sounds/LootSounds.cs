using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>The sounds of loot, healing and containers.</summary>
public sealed class LootSounds : SoundFamily
{
    // Five notes that fit the key of the music. The rarer the find, the more of them are played.
    private static readonly string[] Run = ["F5", "A5", "C6", "D6", "F6"];
    private static readonly string[] Rarities = ["common", "uncommon", "rare", "epic", "legendary"];

    public override IEnumerable<SoundRecipe> Recipes =>
    [
        .. Rarities.Select((rarity, rank) => Once($"pickup.{rarity}", Loudness.Find, random => PickUp(random, rank))),
        Varied("coins", Loudness.Find, random => Coins(random, 5)),
        Once("heal", Loudness.Find, Heal),
        Varied("bandage", Loudness.Handling, Bandage),
        Once("defibrillator", Loudness.Moment, Defibrillator),
        Varied("crate", Loudness.Find, Crate),
        Once("safe", Loudness.Find, Safe),
        Once("drop_pod", Loudness.Moment, DropPod),
    ];

    private static SampleBuffer PickUp(SeededRandom random, int rank)
    {
        var buffer = new SampleBuffer { { 0, Tone.Sine(AutomationCurve.Settle(320, 720, .03), .06).Strike(.002), .6 } };
        for (var i = 0; i <= rank; i++)
            buffer.Add(.03 + i * .065, ResonantBody.Marimba.Hit(Note.Pitch(Run[i]), .3 + .12 * rank), .6);
        if (rank >= 3)
            buffer.Add(.1 + rank * .065, Noise.Crackle(random, AutomationCurve.Settle(90, 15, .4), .6).BandPass(6500, 3).Strike(.05), 2.5);
        return buffer.InRoom(.2 + .15 * rank, .05);
    }

    public static SampleBuffer Coins(SeededRandom random, int count)
    {
        var buffer = new SampleBuffer();
        var at = 0.0;
        for (var i = 0; i < count; i++)
        {
            buffer.Add(at, ResonantBody.Coin.Hit(random.Near(3100, .18), random.Between(.12, .28)), random.Between(.4, 1));
            at += random.Between(.03, .08);
        }
        return buffer;
    }

    private static SampleBuffer Heal(SeededRandom random) => new SampleBuffer
    {
        { 0, MusicInstruments.Kalimba(random, Note.Pitch("F4"), .6) },
        { .09, MusicInstruments.Kalimba(random, Note.Pitch("A4"), .6) },
        { .18, MusicInstruments.Kalimba(random, Note.Pitch("C5"), .8) },
        { 0, Noise.White(random, .5).BandPass(AutomationCurve.Through(.5, 900, 3200), 3).Swell(.25, .25), .12 },
    }.InRoom(.5, .06);

    // Cloth that is pulled round three times, then torn off.
    private static SampleBuffer Bandage(SeededRandom random)
    {
        var buffer = new SampleBuffer();
        for (var i = 0; i < 3; i++)
        {
            var pull = Noise.Crackle(random, AutomationCurve.Through(.2, 2500, 6000), .2);
            buffer.Add(i * .26, pull.BandPass(random.Near(1500, .15), .9).Swell(.07, .1), 2);
        }
        var tear = Noise.Crackle(random, AutomationCurve.Through(.12, 1500, 9000), .12);
        buffer.Add(.82, tear.BandPass(2800, .6).Swell(.02, .01));
        return buffer;
    }

    private static SampleBuffer Defibrillator(SeededRandom random) => new()
    {
        { 0, Tone.Fm(AutomationCurve.Through(.7, 320, 1750), 1, .6, .7).Swell(.2, .02), .2 },
        { .76, Tone.Sine(AutomationCurve.Settle(210, 60, .07), .3).Strike(.001), 1.2 },
        { .76, Noise.Crackle(random, AutomationCurve.Settle(4000, 100, .15), .25).BandPass(2900, .7).Strike(.001), 2 },
    };

    private static SampleBuffer Crate(SeededRandom random) => new SampleBuffer
    {
        { 0, Tone.Sine(AutomationCurve.Settle(200, 85, .05), .14).Strike(.001), .7 },
        { 0, ResonantBody.Wood.Hit(random.Near(240), .16), .7 },
        { 0, Noise.White(random, .09).BandPass(1100, .6).Strike(.001), 1.6 },
        { .012, Noise.Crackle(random, AutomationCurve.Settle(2600, 80, .12), .3).BandPass(random.Near(1700, .1), .7).Strike(.002), 7 },
        { random.Near(.16, .1), ResonantBody.Wood.Hit(random.Near(420, .1), .08), .3 },
        { random.Near(.23, .1), ResonantBody.Wood.Hit(random.Near(360, .1), .08), .25 },
    }.InRoom(.25, .06);

    private static SampleBuffer Safe(SeededRandom random)
    {
        var buffer = new SampleBuffer();
        for (var i = 0; i < 4; i++) buffer.Add(i * .075, ResonantBody.Plate.Hit(random.Near(2500, .04), .03), .25);
        buffer.Add(.40, ResonantBody.Plate.Hit(520, .3), .35);
        buffer.Add(.40, ResonantBody.Wood.Hit(130, .18));
        buffer.Add(.55, Creak(), .3);
        buffer.Add(.95, Coins(random, 4), .3);
        return buffer.InRoom(.4, .06);
    }

    private static SampleBuffer Creak() => Tone.Saw(AutomationCurve.Through(.5, 62, 88, 74), .5)
        .BandPass(AutomationCurve.Through(.5, 700, 1100, 850), 8)
        .Swell(.1, .2);

    private static SampleBuffer DropPod(SeededRandom random)
    {
        const double fall = .9;
        return new SampleBuffer
        {
            { 0, Tone.Sine(AutomationCurve.Through(fall, 1900, 1500, 600), fall).Swell(.5, .02), .22 },
            { 0, Noise.White(random, fall).BandPass(AutomationCurve.Through(fall, 1400, 500), 1.5).Swell(.8, .02), .5 },
            { fall, Tone.Sine(AutomationCurve.Settle(150, 42, .12), .6).Strike(.001), 1.5 },
            { fall, Noise.White(random, .5).LowPass(AutomationCurve.Settle(4500, 250, .2)).Strike(.001), 1.2 },
            { fall, ResonantBody.Plate.Hit(285, .8), .3 },
            { fall + .55, Noise.White(random, .6).BandPass(4200, .8).Swell(.04, .5), .28 },
        }.Drive(1.4).InRoom(.5, .06);
    }
}
