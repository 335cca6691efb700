using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>The sounds of players who fall, are revived, die or leave the raid.</summary>
public sealed class DownedSounds : SoundFamily
{
    public override IEnumerable<SoundRecipe> Recipes =>
    [
        Once("player.down", Loudness.Moment, Down),
        Once("player.revive", Loudness.Moment, Revive),
        Once("player.death", Loudness.Moment, Death),
        Once("extraction.horn", Loudness.Moment, ExtractionHorn),
    ];

    private static SampleBuffer Down(SeededRandom random) => new SampleBuffer
    {
        { 0, Drums.Tom(random) },
        { 0, Tone.Sine(AutomationCurve.Settle(440, 110, .5), .8).Strike(.01), .5 },
        { 0, Noise.White(random, .8).LowPass(AutomationCurve.Settle(3000, 150, .4)).Strike(.01), .35 },
        { .55, InterfaceSounds.Heartbeat(random), .9 },
    }.InRoom(.6, .06);

    private static SampleBuffer Revive(SeededRandom random) => new SampleBuffer
    {
        { 0, Noise.White(random, .45).BandPass(AutomationCurve.Through(.45, 500, 1700), 1.2).Swell(.4, .04), .35 },
        { .40, Drums.Kick(random), .8 },
        { .40, MusicInstruments.Brass(random, Note.Pitch("F4"), .5), .7 },
        { .40, MusicInstruments.Brass(random, Note.Pitch("A4"), .5), .7 },
        { .55, MusicInstruments.Brass(random, Note.Pitch("C5"), .7), .8 },
    }.InRoom(.6, .06);

    private static SampleBuffer Death(SeededRandom random) => new SampleBuffer
    {
        { 0, Drums.Taiko(random) },
        { .05, MusicInstruments.Brass(random, Note.Pitch("D4"), .35), .6 },
        { .38, MusicInstruments.Brass(random, Note.Pitch("C4"), .35), .6 },
        { .71, MusicInstruments.Brass(random, Note.Pitch("A3"), 1.1), .7 },
        { .71, Drums.Taiko(random) },
    }.InRoom(1, .08);

    private static SampleBuffer ExtractionHorn(SeededRandom random) => new SampleBuffer
    {
        { 0, HornNote(random, "D3", .55) },
        { .60, HornNote(random, "A3", 1.3) },
    }.InRoom(1, .07);

    private static SampleBuffer HornNote(SeededRandom random, string note, double seconds) => new()
    {
        { 0, MusicInstruments.Brass(random, Note.Pitch(note), seconds) },
        { 0, MusicInstruments.Brass(random, Note.Pitch(note) * 2, seconds), .6 },
        { 0, Tone.Sine(Note.Pitch(note), seconds).Swell(.05, .2), .3 },
    };
}
