using Draskel.Engine.Audio.Mastering;

namespace Draskel.Engine.Tests;

public sealed class PlayingSoundTests
{
    private static readonly SoundClip Step = new([.. Enumerable.Repeat((short)1000, 100)], 1);

    private static float[] Heard(PlayingSound sound, int frames)
    {
        var sum = new float[frames * 2];
        sound.AddTo(sum, 1);
        return sum;
    }

    [Fact]
    public void What_is_on_the_right_is_quieter_on_the_left()
    {
        var heard = Heard(new(Step) { Side = .7f, Volume = .5f }, 50);
        Assert.Equal((150, 500), (heard[0], heard[1]), (a, b) => Math.Abs(a.Item1 - b.Item1) < 1 && Math.Abs(a.Item2 - b.Item2) < 1);
    }

    [Fact]
    public void It_ends_with_its_last_sample_unless_it_loops()
    {
        var (once, loop) = (new PlayingSound(Step), new PlayingSound(Step) { Loops = true });
        var (first, second) = (Heard(once, 150), Heard(loop, 150));
        Assert.Equal((true, false), (once.HasEnded, loop.HasEnded));
        Assert.Equal((0, 1000), ((int)first[^1], (int)second[^1]));
    }

    [Fact]
    public void It_fades_out_when_it_is_stopped_instead_of_breaking_off()
    {
        var loop = new PlayingSound(Step) { Loops = true };
        Heard(loop, 50);
        loop.HasEnded = true;
        var heard = Heard(loop, 4000);
        Assert.Equal((true, true, true), (heard[0] > 900, heard[^1] < 1, loop.IsSilent));
    }

    [Fact]
    public void Twice_as_high_it_takes_half_the_time()
    {
        var high = new PlayingSound(Step) { Pitch = 2 };
        Assert.Equal(50, Heard(high, 100).Count(sample => sample > 0) / 2);
    }
}
