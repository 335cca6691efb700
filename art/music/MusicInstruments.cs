/*
 * Synthesizes single notes. Each method takes a source of chance, a pitch and a length, layers
 * sounds in a SampleBuffer (start, sound and, optionally, loudness) or plucks a string, and shapes
 * the result with filters and swells. The methods share no state, and MusicStingers hands some of
 * them to the parts of a song.
 */
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>The instruments that play notes.</summary>
public static class MusicInstruments
{
    /// <summary>
    /// The length is only a minimum: even a very short note rings for half a second. The burst of
    /// noise, 6 milliseconds around three times the pitch, is the click of the finger.
    /// </summary>
    public static SampleBuffer Kalimba(SeededRandom random, double pitch, double seconds) => new()
    {
        { 0, ResonantBody.Marimba.Hit(pitch, Math.Max(.5, seconds)) },
        { 0, Noise.White(random, .006).BandPass(pitch * 3, 1).Strike(), .15 },
    };

    /// <summary>
    /// Rings for one and a half times the note, but at least .7 seconds, so it sounds on into the
    /// notes that follow. A note of .2 seconds lasts .7, one of 1 second lasts 1.5.
    /// </summary>
    public static SampleBuffer Lute(SeededRandom random, double pitch, double seconds) =>
        PluckedString.String(random, pitch, Math.Max(.7, seconds * 1.5), .45).Gain(5);

    /// <summary>A string of the lute, dampened by the musician's palm.</summary>
    public static SampleBuffer MutedLute(SeededRandom random, double pitch, double seconds) =>
        PluckedString.String(random, pitch, Math.Max(.22, seconds), .3).Gain(5);

    public static SampleBuffer Bass(SeededRandom random, double pitch, double seconds) => new()
    {
        { 0, Tone.Sine(pitch, seconds).Swell(.006, .05) },
        { 0, Tone.Saw(pitch, seconds).LowPass(AutomationCurve.Settle(900, 240, .15)).Swell(.003, .05), random.Near(.4) },
    };

    /// <summary>A distorted bass for fights. It has no low frequencies, since <c>Bass</c> plays them at the same time.</summary>
    public static SampleBuffer DrivenBass(SeededRandom random, double pitch, double seconds) => new SampleBuffer
    {
        { 0, Tone.Saw(pitch, seconds) },
        { 0, Tone.Saw(pitch * 1.006, seconds), .8 },
    }.LowPass(AutomationCurve.Settle(random.Near(1900, .1), 320, .12), 1.4).HighPass(110).Drive(1.5).Swell(.003, .03);

    /// <summary>
    /// Two saws, one slightly too low and one equally too high, drift against each other. At 220
    /// and a chorus of .004 they are at 219.12 and 220.88.
    /// </summary>
    public static SampleBuffer Pad(SeededRandom random, double pitch, double seconds)
    {
        var chorus = random.Between(.003, .005);
        var buffer = new SampleBuffer
        {
            { 0, Tone.Saw(pitch * (1 - chorus), seconds) },
            { 0, Tone.Saw(pitch * (1 + chorus), seconds) },
        };
        // The swells take at most 35% and 40% of the note, so they never overlap in a short one.
        return buffer
            .LowPass(AutomationCurve.Through(seconds, 500, 1100, 650))
            .Swell(Math.Min(.7, seconds * .35), Math.Min(.9, seconds * .4));
    }

    public static SampleBuffer Flute(SeededRandom random, double pitch, double seconds)
    {
        // The wave swings around 0 and the pitch is added only afterwards. Otherwise the second
        // curve, which starts at 0 and reaches 1 after half a second, would scale the pitch itself
        // and not just the vibrato.
        var vibrato = AutomationCurve.Wave(0, pitch * .007, 5.2) * AutomationCurve.Through(.5, 0, 0, 1);
        return new SampleBuffer
        {
            { 0, Tone.Fm(vibrato + pitch, 1, .35, seconds) },
            { 0, Noise.White(random, seconds).BandPass(pitch * 2, 4), .09 },
        }.Swell(.05, Math.Min(.14, seconds * .4));
    }

    /// <summary>A brass instrument. What makes it sound like one is a filter that opens just after the note begins.</summary>
    public static SampleBuffer Brass(SeededRandom random, double pitch, double seconds)
    {
        // Each note starts 2.5% flat and slides up: for 440, from 429.
        var lips = AutomationCurve.Settle(pitch * .975, pitch, .05);
        return new SampleBuffer
        {
            { 0, Tone.Saw(lips, seconds) },
            { 0, Tone.Saw(lips * random.Near(1.005, .001), seconds), .7 },
        }.LowPass(AutomationCurve.Settle(pitch * 1.5, pitch * 5, .09), .9).Swell(.018, Math.Min(.12, seconds * .4));
    }

    public static SampleBuffer Choir(SeededRandom random, double pitch, double seconds)
    {
        var breath = AutomationCurve.Wave(pitch, pitch * .006, random.Between(4.5, 5.5), random.Between(0, 1));
        var cords = new SampleBuffer
        {
            { 0, Tone.Saw(breath, seconds) },
            { 0, Tone.Saw(breath * 1.004, seconds) },
        };
        // The first band is filtered from a buffer of its own, so that cords is still unfiltered
        // when the second band is taken from it. Keep this if BandPass is to work on the buffer it
        // is called on.
        return new SampleBuffer
        {
            { 0, new SampleBuffer { { 0, cords } }.BandPass(480, 3) },
            { 0, cords.BandPass(860, 4), .6 },
        }.Swell(Math.Min(.35, seconds * .3), Math.Min(.5, seconds * .4));
    }
}
