namespace Draskel.Engine.Audio.Synthesis;

/// <summary>Generates a toy-like voice: a buzz behind three resonances that move from vowel to vowel. Words are written as syllables of consonants and one
/// vowel: "dra-ske-le".</summary>
public sealed record SpeechVoice(double Pitch, double Throat)
{
    public static readonly SpeechVoice Man = new(150, 1.08);
    public static readonly SpeechVoice Woman = new(262, 1.28);

    private const string Stops = "bdgkpt";
    private const string Hisses = "fhs";

    public SampleBuffer Say(SeededRandom random, string words, double secondsEach, params int[] melody)
    {
        var speech = new SampleBuffer();
        var at = 0.0;
        var syllables = words.Split('-');
        for (var i = 0; i < syllables.Length; i++)
        {
            var last = i == syllables.Length - 1;
            var seconds = random.Near(secondsEach, .08) * (last ? 1.5 : 1);
            var pitch = random.Near(Pitch, .015) * Math.Pow(2, melody[i] / 12.0);
            speech.Add(at, Syllable(random, syllables[i], pitch, seconds));
            at += seconds * .92;
        }
        return speech;
    }

    private SampleBuffer Syllable(SeededRandom random, string text, double pitch, double seconds)
    {
        var consonant = Consonant(random, text[0]);
        var vowelAt = consonant.Seconds * .8;
        return new SampleBuffer
        {
            { 0, consonant },
            { vowelAt, Vowel(random, text[^1], text.Length > 1, pitch, seconds - vowelAt) },
        };
    }

    /// <summary>The noise of air in a consonant. For m, n, l and r it is silent: <c>Vowel</c> makes them by opening the mouth.</summary>
    private static SampleBuffer Consonant(SeededRandom random, char letter)
    {
        var middle = letter is 's' or 't' or 'd' ? 4200 : 1500;
        if (Hisses.Contains(letter)) return Noise.White(random, .07).BandPass(middle, .8).Swell(.02, .01).Gain(.25);
        if (Stops.Contains(letter)) return Noise.White(random, .018).BandPass(middle, .8).Swell(.001, .01).Gain(.4);
        return new SampleBuffer();
    }

    private SampleBuffer Vowel(SeededRandom random, char vowel, bool opens, double pitch, double seconds)
    {
        var melody = AutomationCurve.Through(seconds, pitch * .94, pitch * 1.04, pitch, pitch * .93);
        var cords = Tone.Saw(melody + AutomationCurve.Wave(0, pitch * .012, 6.5), seconds);
        cords.Add(0, Noise.White(random, seconds), .06);

        var (first, second, third) = Resonances(vowel);
        var mouth = new SampleBuffer
        {
            // If the syllable has a consonant, its resonances start as in a closed mouth. This alone turns "a" into "ma".
            { 0, Copy(cords).BandPass(AutomationCurve.Settle(opens ? 260 : first, first, .07) * Throat, 6) },
            { 0, Copy(cords).BandPass(AutomationCurve.Settle(opens ? 1400 : second, second, .07) * Throat, 9), .6 },
            { 0, cords.BandPass(third * Throat, 9), .35 },
        };
        return mouth.Swell(opens ? .035 : .015, seconds * .35);
    }

    private static (double First, double Second, double Third) Resonances(char vowel) => vowel switch
    {
        'a' => (730, 1090, 2440),
        'e' => (530, 1840, 2480),
        'i' => (290, 2290, 3010),
        'o' => (500, 840, 2410),
        'u' => (320, 870, 2240),
        _ => throw new ArgumentException($"A syllable must end in a vowel, not in '{vowel}'."),
    };

    private static SampleBuffer Copy(SampleBuffer buffer) => new() { { 0, buffer } };
}
