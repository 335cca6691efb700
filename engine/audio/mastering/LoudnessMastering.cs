using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Engine.Audio.Mastering;

/// <summary>Turns sample buffers into clips of the planned loudness. This changes the buffers, so don't use them afterwards.</summary>
public static class LoudnessMastering
{
    private const double Silence = .0005;

    /// <summary>Finishes a short sound: removes frequencies that are too low to hear and the silence at its end, and fades both ends so that they don't
    /// click.</summary>
    public static SoundClip Finish(SampleBuffer buffer, Loudness loudness)
    {
        CutSilence(buffer.HighPass(28)).Swell(.0003, .004);
        return Press(Gain(loudness, LoudnessMeter.Loudest(buffer)), buffer);
    }

    /// <summary>Finishes a loop or a song. The ends stay as they are, because a loop's end runs into its start.</summary>
    public static SoundClip FinishLong(Loudness loudness, params SampleBuffer[] channels)
    {
        foreach (var channel in channels) Centre(channel.Samples);
        return Press(Gain(loudness, LoudnessMeter.Mean(channels)), channels);
    }

    private static SampleBuffer CutSilence(SampleBuffer buffer)
    {
        var samples = buffer.Samples;
        var loudest = 0f;
        foreach (var sample in samples) loudest = Math.Max(loudest, Math.Abs(sample));

        var length = samples.Length;
        while (length > 1 && Math.Abs(samples[length - 1]) < loudest * Silence) length--;
        return buffer.Cut(length);
    }

    private static void Centre(Span<float> samples)
    {
        var sum = 0.0;
        foreach (var sample in samples) sum += sample;

        var offset = (float)(sum / samples.Length);
        foreach (ref var sample in samples) sample -= offset;
    }

    private static float Gain(Loudness wanted, double measured) =>
        (float)Math.Pow(10, ((int)wanted - measured) / 20);

    private static SoundClip Press(float gain, params SampleBuffer[] channels)
    {
        var samples = new short[channels[0].Samples.Length * channels.Length];
        for (var channel = 0; channel < channels.Length; channel++)
        {
            var place = channel;
            foreach (var sample in channels[channel].Samples)
            {
                samples[place] = (short)(Round(sample * gain) * short.MaxValue);
                place += channels.Length;
            }
        }
        return new SoundClip(samples, channels.Length);
    }

    /// <summary>Limits a sample to .95. Samples up to .6 stay as they are, and louder ones are compressed smoothly, so that peaks don't crackle.</summary>
    private static float Round(float sample)
    {
        const float straight = .6f, bend = .35f;
        var size = Math.Abs(sample);
        return size <= straight
            ? sample
            : MathF.CopySign(straight + bend * MathF.Tanh((size - straight) / bend), sample);
    }
}
