namespace Draskel.Engine.Audio.Synthesis;

/// <summary>The sound of a plucked string: a burst of noise that runs round a loop and loses its high frequencies on the way.</summary>
public static class PluckedString
{
    public static SampleBuffer String(SeededRandom random, double pitch, double seconds, double brightness = .5)
    {
        var buffer = new SampleBuffer(seconds);
        var samples = buffer.Samples;
        var period = SampleBuffer.Rate / pitch - .5;
        var whole = (int)(period - .2);
        var loop = Noise.White(random, (double)whole / SampleBuffer.Rate).LowPass(800 + 9000 * brightness).Samples;

        var keep = (float)Math.Pow(.001, 1 / (seconds * pitch));
        // The loop has a whole number of samples. This all-pass filter adds the missing fraction: otherwise, high notes would be out of tune.
        var rest = (float)((1 - (period - whole)) / (1 + (period - whole)));
        float last = 0, passed = 0, fed = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            ref var cell = ref loop[i % loop.Length];
            var average = (cell + last) / 2;
            last = cell;
            passed = rest * average + fed - rest * passed;
            fed = average;
            samples[i] = cell;
            cell = passed * keep;
        }
        return buffer.Swell(0, .01);
    }
}
