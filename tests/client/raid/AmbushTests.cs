namespace Draskel.Client.Tests;

/// Enemies who come for a noise. The leader's client sends them, whoever has made it.
public sealed class AmbushTests : SquadTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]   // bots have enough to do
    public void Enemies_come_to_the_helicopter_that_another_player_calls(bool isPerson)
    {
        LandWithSquad();
        if (isPerson) Q.FP.Ref<PlayerLink>(Mate).Player = PlayerHandle.OfSlot(1);
        SimulationEvents.Raise(new EventExtractionTriggered { PlayerEntity = Mate, ExtractionEntity = Stagehand.All<Extraction>()[0] });
        Frame(2 * 64);
        Assert.Equal(isPerson, Stagehand.All<Enemy>().Count > 0);
    }

    [Fact]
    public void Whom_a_noise_has_called_does_not_gather_while_the_raid_stands_still()
    {
        LandWithSquad();
        SimulationEvents.Raise(new EventContainerStartOpening { opener = Q.Me, container = Stagehand.All<Extraction>()[0] });
        UIManager.Instance!.ShowPopup<SettingsScreen>();
        Frame(10 * 64);
        Assert.Empty(Stagehand.All<Enemy>());

        UIManager.Instance.HidePopup<SettingsScreen>();
        Frame(2 * 64);
        Assert.NotEmpty(Stagehand.All<Enemy>());
    }
}
