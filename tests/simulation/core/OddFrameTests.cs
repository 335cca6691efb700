using Draskel.Generation;
using Draskel.Trials.Frames;

namespace Draskel.Simulation.Tests;

public sealed class OddFrameTests
{
    /// <summary>Tries some odd values, chosen at random. <c>headless -- cheat</c> tries many more, and also measures how long the raid's ticks take with
    /// them.</summary>
    [Fact]
    public void A_frame_with_an_odd_value_is_refused_or_harmless()
    {
        var assets = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;
        var raid = CrowdedRaid.Start(assets, seed: 3, assets.Find<PlayData>("mode_desert"));
        var trial = new FrameTamperingTrial(raid.Game!.Verified, assets, seed: 3);
        trial.Run(outOf: 20, hasClock: false);
        Assert.Empty(trial.Harm);
        Assert.InRange(trial.Refused, 1, trial.Played / 4);
    }

    /// <summary>A shot with too many parts would break up without end, and a dead player with too much gold would cover the ground with coins.</summary>
    [Fact]
    public void A_frame_with_a_number_that_would_hold_up_the_raid_is_refused()
    {
        using var raid = new Arena().Join("ann").Play();
        Assert.True(IsFineWith(new Projectile { SubEntityCount = 5 }));
        Assert.False(IsFineWith(new Projectile { SubEntityCount = int.MaxValue }));
        Assert.False(IsFineWith(new PlayerLink { Gold = int.MaxValue }));
        Assert.False(IsFineWith(new Pickable { InventoryItem = new() { StackSize = ushort.MaxValue } }));

        bool IsFineWith<T>(T odd) where T : unmanaged, IComponent<T>
        {
            var thing = raid.Frame.Create();
            raid.Frame.Set(thing, odd);
            var isFine = FrameValidator.Of(raid.Frame).IsFine;
            raid.Frame.Destroy(thing);
            return isFine;
        }
    }

    /// <summary><c>parts</c>: how many parts of the raid's content have been created, as the frame says. The content has two parts.</summary>
    [Theory]
    [InlineData(-1, false)]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void A_frame_is_made_of_its_own_raids_parts(int parts, bool isFine)
    {
        using var raid = new Arena().Join("ann").Play();
        raid.Global.PartsMade = parts;
        Assert.Equal(isFine, FrameValidator.Of(raid.Frame).IsFine);
    }
}
