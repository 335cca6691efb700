using Draskel.Engine.Audio.Mastering;

namespace Draskel.Engine;

/// <summary>One sound that is playing. The game moves it, and the sound card's thread reads it.</summary>
public sealed class PlayingSound(SoundClip clip)
{
    /// <summary>Volumes go to their goals within a few milliseconds: a jump would click.</summary>
    private const float Glide = 1f / 200;

    /// <summary>A stopped sound has faded out when it is quieter than this.</summary>
    private const float Silence = .001f;

    private double _place;
    private float _left = -1, _right;

    /// <summary>From 0 to 1.</summary>
    public volatile float Volume = 1;

    /// <summary>From -1, which is all left, to 1, all right.</summary>
    public volatile float Side;
    public volatile float Pitch = 1;
    public volatile bool Loops;

    /// <summary>The game also sets it, to stop the sound.</summary>
    public volatile bool HasEnded;

    /// <summary>Whether nothing is left to be heard. A sound that the game stops still fades out within a few milliseconds, as it would click otherwise.</summary>
    public bool IsSilent { get; private set; }

    public bool IsMusic { get; init; }

    /// <summary>Adds the sound's next samples to <c>sum</c>, in which left and right take turns.</summary>
    public void AddTo(Span<float> sum, float level)
    {
        if (IsSilent) return;
        var volume = HasEnded ? 0 : Volume * level;
        var side = Side;
        var (toLeft, toRight) = (volume * Math.Min(1, 1 - side), volume * Math.Min(1, 1 + side));
        if (_left < 0) (_left, _right) = (toLeft, toRight);

        var samples = clip.Samples;
        var channels = clip.Channels;
        var count = clip.FrameCount;
        for (var i = 0; i < sum.Length; i += 2)
        {
            if (_place >= count)
            {
                if (!Loops)
                {
                    HasEnded = IsSilent = true;
                    return;
                }
                _place -= count;
            }

            var first = (int)_place;
            var next = first + 1 < count ? first + 1 : Loops ? 0 : first;
            var between = (float)(_place - first);
            _left += (toLeft - _left) * Glide;
            _right += (toRight - _right) * Glide;
            sum[i] += _left * float.Lerp(samples[first * channels], samples[next * channels], between);
            sum[i + 1] += _right * float.Lerp(samples[first * channels + channels - 1], samples[next * channels + channels - 1], between);
            _place += Pitch;
        }
        IsSilent = HasEnded && Math.Max(_left, _right) < Silence;
    }
}
