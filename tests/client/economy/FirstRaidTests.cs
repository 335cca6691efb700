namespace Draskel.Client.Tests;

public sealed class FirstRaidTests : PlayedTest
{
    [Fact]
    public void Whoever_falls_in_his_first_raid_still_reaches_the_second_level()
    {
        StartRaid();
        Until(() =>
        {
            if (Clock.Frame % 60 == 0) MultiplayerManager.Send(new UnaliveCommand { entity = Q.Me });
            return UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen;
        }, "The end");

        Assert.InRange(LevelManager.Instance!.GetTotalXpBonus(), 100, 249);
    }
}
