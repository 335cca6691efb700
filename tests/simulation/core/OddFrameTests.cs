using Draskel.Generation;
using Draskel.Trials.Frames;

namespace Draskel.Simulation.Tests;

public sealed class OddFrameTests
{
    /// `headless -- cheat` tries all values in all fields, and looks at the clock too.
    [Fact]
    public void A_frame_with_an_odd_value_is_refused_or_harmless()
    {
        var assets = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;
        var raid = CrowdedRaid.Start(assets, seed: 3, assets.Find<PlayData>("mode_desert"));
        var trial = new FrameTrial(raid.Game!.Verified, assets, seed: 3);
        trial.Run(outOf: 20, hasClock: false);
        Assert.Empty(trial.Harm);
        Assert.InRange(trial.Refused, 1, trial.Played / 4);
    }

    /// Parts that the raid hasn't, or those that it has had.
    [Theory]
    [InlineData(-1, false)]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void A_frame_is_made_of_its_own_raids_parts(int parts, bool isFine)
    {
        using var raid = new Arena().Join("ann").Play();
        raid.Global.PartsMade = parts;
        Assert.Equal(isFine, FrameCheck.Of(raid.Frame).IsFine);
    }
}
