namespace Draskel.Lockstep.Tests;

public sealed class RaisingTests
{
    [Fact]
    public void A_signal_runs_every_handler_with_its_own_copy_and_shares_references()
    {
        using var test = SmallGame.Frame(new Roof(), new Roof());
        var litres = 10;
        test.Frame.Signals.OnRain(new Seeding { Depth = 1 }, ref litres);
        Assert.Equal(12, litres);

        test.Frame.SetEnabled(test.Frame.Context.Systems[0], false);
        test.Frame.Signals.OnRain(new Seeding { Depth = 1 }, ref litres);
        Assert.Equal(13, litres);
    }

    [Fact]
    public void Events_carry_all_their_values_and_synced_ones_wait_for_the_truth()
    {
        using var test = SmallGame.Frame();
        test.Frame.Events.Harvested(new Seeding { Rows = 4 }, true, "Hey");
        var raised = Assert.Single(test.Raised<EventHarvested>());
        Assert.Equal((4, true, "Hey"), (raised.Seeding.Rows, raised.IsDry, raised.Song));
        Assert.NotNull(test.Frame.Events.SeasonChanged(2));

        using var guessed = new TestFrame(new SmallGame(), new SmallConfig(), verified: false);
        Assert.Null(guessed.Frame.Events.SeasonChanged(2));
        Assert.Empty(guessed.Events);
    }

    [Fact]
    public void A_command_arrives_as_it_was_sent()
    {
        var sent = new PlantCommand
        {
            Crop = Crop.Corn, Seeding = new Seeding { Depth = 5, Rows = 6 }, Song = "Hey", Config = AssetGuid.Of("north"),
        };
        var read = Assert.IsType<PlantCommand>(GameSchema.Commands.Decode(GameSchema.Commands.Encode(sent)));
        Assert.Equal((sent.Crop, sent.Seeding, sent.Song, sent.Config), (read.Crop, read.Seeding, read.Song, read.Config));
    }

    private sealed class Roof : SignalSystem, ISignalOnRain
    {
        public void OnRain(Frame frame, Seeding seeding, ref int litres) => litres += seeding.Depth++;
    }
}
