using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Trials.Frames;

namespace Draskel.Simulation.Tests;

public sealed class OddFrameTests
{
    /// `headless -- cheat` tries all values in all fields, and looks at the clock too.
    [Fact]
    public void A_frame_with_an_odd_value_is_refused_or_harmless()
    {
        var assets = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;
        var raid = CrowdedRaid.Start(assets, seed: 3);
        var trial = new FrameTrial(raid.Game!.Verified, assets, seed: 3);
        trial.Run(outOf: 20, hasClock: false);
        Assert.Empty(trial.Harm);
        Assert.InRange(trial.Refused, 1, trial.Played / 4);
    }
}
