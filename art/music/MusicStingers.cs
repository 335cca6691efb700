/*
 * Composes four short pieces. Recipes ties each name to a method, which creates a Song with a
 * tempo and one chord per bar, adds instruments and drums as parts, and finishes it to play once.
 * A bar has 16 steps: the lengths in a melody must add up to 16 per chord, and each pattern of a
 * beat, run or chord is 16 characters long.
 */
using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>Short pieces for the start and the end of a raid. Some begin with the game's motif.</summary>
public sealed class MusicStingers : SoundFamily
{
    public override IEnumerable<SoundRecipe> Recipes =>
    [
        new("music.found", 1, (random, _) => Found(random)),
        new("music.start", 1, (random, _) => Start(random)),
        new("music.win", 1, (random, _) => Win(random)),
        new("music.loss", 1, (random, _) => Loss(random)),
    ];

    /// <summary>A run upwards for a match that was found. It fits the brass of <c>Start</c>, which may play at the same time.</summary>
    private static SoundClip Found(SeededRandom random)
    {
        // Tempo, key and length match those of Start, so change them in both.
        var song = new Song(random, 105, "Dm");
        song.Part(MusicInstruments.Kalimba, .40, pan: .3, room: .3).Melody(0, "D5:1 F5:1 A5:1 D6:5 -:8");
        return song.FinishOnce(Loudness.Moment);
    }

    private static SoundClip Start(SeededRandom random)
    {
        var song = new Song(random, 105, "Dm");
        song.Part(MusicInstruments.Brass, .40, room: .2).Melody(0, "A3:2 D4:2 E4:2 F4:10");
        song.Part(Drums.Taiko, .65, room: .3).Beat(..1, "X.....X.........");
        return song.FinishOnce(Loudness.Moment);
    }

    private static SoundClip Win(SeededRandom random)
    {
        var song = new Song(random, 105, "F Bb F");
        // The lengths add up to 48, for three bars. The last C6 begins at step 24, halfway through
        // the second bar, and is held over the final chord.
        song.Part(MusicInstruments.Brass, .40, room: .2).Melody(0, "C5:2 F5:2 G5:2 A5:6 G5:4 Bb5:4 A5:2 Bb5:2 C6:20 -:4");
        // Brass again, but much quieter than the melody, with a different rhythm in each bar. The
        // end of a range is exclusive, so 2..3 is the third bar alone.
        song.Part(MusicInstruments.Brass, .145, room: .2)
            .Chords(..1, "F4", "......o-----o---")
            .Chords(1..2, "F4", "o---o---o---o---")
            .Chords(2..3, "F4", "o---------------");
        song.Part(MusicInstruments.Bass, .50).Run(..2, 2, "0-....0-----0---").Run(2..3, 2, "0---------------");
        song.Part(MusicInstruments.Kalimba, .40, pan: .3, room: .3).Run(2..3, 5, "0123456.........");
        song.Part(Drums.Kick, 1.5).Beat(..2, "X.....X.....X...").Beat(2..3, "X...............");
        song.Part(Drums.Snare, .60, room: .2).Beat(..2, "x.x.x.X.xxxxX.xx").Beat(2..3, "X...............");
        return song.FinishOnce(Loudness.Moment);
    }

    private static SoundClip Loss(SeededRandom random)
    {
        var song = new Song(random, 105, "Dm Bb Dm");
        // The final D4 falls on step 32, just where the harmony returns to Dm.
        song.Part(MusicInstruments.Lute, .29, room: .3).Melody(0, "A4:2 F5:2 E5:2 D5:6 C5:4 Bb4:6 A4:2 F4:8 D4:14 -:2");
        song.Part(MusicInstruments.Pad, .056, room: .3).Chords(..3, "A3", "o---------------");
        song.Part(MusicInstruments.Bass, .30).Run(..3, 2, "0---------------");
        song.Part(Drums.Taiko, .65, room: .3).Beat(..3, "X...............");
        return song.FinishOnce(Loudness.Moment);
    }
}
