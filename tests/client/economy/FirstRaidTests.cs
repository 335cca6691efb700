namespace Draskel.Client.Tests;

public sealed class FirstRaidTests : PlayedTest
{
    [Fact]
    public void Whoever_falls_in_his_first_raid_still_reaches_the_second_level()
    {
        StartRaid();
        Until(() =>
        {
            if (Clock.Frame % 60 == 0) MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
            return UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen;
        }, "The end");

        Assert.InRange(LevelManager.Instance!.GetTotalXpBonus(), 100, 249);
    }

    /// <summary>A player leaves a raid in which he has earned experience points. They are paid at home: otherwise, the end of his next raid would count them as
    /// its own.</summary>
    [Fact]
    public void What_a_raid_has_brought_whoever_leaves_it_is_paid_at_home()
    {
        StartRaid();
        LevelManager.Instance!.AddXpBonus("KillEnemy", XPType.Kills, xp: 30);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome && LevelManager.Instance.CurrentXP > 0, "His experience");
        Assert.Equal((30, 0), (LevelManager.Instance.CurrentXP, LevelManager.Instance.GetXPBonus().Count));
    }
}
