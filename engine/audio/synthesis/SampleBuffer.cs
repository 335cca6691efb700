using System.Collections;

namespace Draskel.Engine.Audio.Synthesis;

/// <summary>Mono samples at 44.1 kHz. Methods that shape a buffer change it in place and return it, so that a sound reads as one sentence.
/// A mix of several buffers is written as a list of <c>{ at, buffer, gain }</c>.</summary>
public sealed class SampleBuffer : IEnumerable
{
    public const int Rate = 44_100;

    private float[] _samples;

    public SampleBuffer(double seconds = 0) => _samples = new float[ToSamples(seconds)];

    public Span<float> Samples => _samples;

    public double Seconds => (double)_samples.Length / Rate;

    public static int ToSamples(double seconds) => (int)Math.Round(seconds * Rate);

    /// <summary>Mixes another buffer into this one, which grows to hold it.</summary>
    public void Add(double at, SampleBuffer other, double gain = 1)
    {
        var start = ToSamples(at);
        Lengthen(start + other._samples.Length);

        var source = other._samples;
        var target = _samples.AsSpan(start, source.Length);
        var factor = (float)gain;
        for (var i = 0; i < source.Length; i++) target[i] += source[i] * factor;
    }

    public SampleBuffer Gain(double gain)
    {
        foreach (ref var sample in Samples) sample *= (float)gain;
        return this;
    }

    /// <summary>Adds silence at the end, so that there is room for an echo.</summary>
    public SampleBuffer Extend(double seconds)
    {
        Lengthen(_samples.Length + ToSamples(seconds));
        return this;
    }

    public SampleBuffer Cut(int length)
    {
        Array.Resize(ref _samples, length);
        return this;
    }

    /// <summary>Removes the start of the sound, during which its filters are still settling. A steady tone can then be looped without a click.</summary>
    public SampleBuffer Skip(double seconds)
    {
        _samples = _samples[ToSamples(seconds)..];
        return this;
    }

    /// <summary>Makes the end of a noise run into its start: the last part fades out over the first one.</summary>
    public SampleBuffer Loop(double overlap)
    {
        var fade = ToSamples(overlap);
        var length = _samples.Length - fade;
        for (var i = 0; i < fade; i++)
        {
            // The squares of the two levels always add up to 1. With straight fades, the noise would get quieter halfway, because its two parts don't add up in
            // phase.
            var angle = MathF.PI / 2 * i / fade;
            _samples[i] = _samples[i] * MathF.Sin(angle) + _samples[length + i] * MathF.Cos(angle);
        }
        Array.Resize(ref _samples, length);
        return this;
    }

    /// <summary>Cuts off everything after <c>length</c>, and adds it to the start. So notes that still ring at the end of a loop ring on in its next
    /// round.</summary>
    public SampleBuffer Fold(int length)
    {
        for (var i = length; i < _samples.Length; i++) _samples[i % length] += _samples[i];
        Array.Resize(ref _samples, length);
        return this;
    }

    IEnumerator IEnumerable.GetEnumerator() => _samples.GetEnumerator();

    private void Lengthen(int length)
    {
        if (length > _samples.Length) Array.Resize(ref _samples, length);
    }
}
