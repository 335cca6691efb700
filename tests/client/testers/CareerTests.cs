namespace Draskel.Client.Tests;

/// <summary>A robot plays some evenings like a player who knows the game: raids, skills, shop, battle pass, and what he has lost. The game's command
/// <c>career</c> plays on until the last map.</summary>
public sealed class CareerTests : PlayedTest
{
    private const int Raids = 2, MostMinutes = 20;
    private const float Step = 1f / 20;

    [Fact]
    public void What_a_player_wins_and_buys_is_his_once_and_what_he_pays_and_loses_is_gone()
    {
        var book = new OwnershipAudit.AuditRecord();
        var faults = new List<string>();
        var raids = 0;
        var ledger = new OwnershipAudit(book);
        ledger.Faulty.Subscribe(this, faults.Add);
        MultiplayerManager.OnGameStarted.Subscribe(this, () => raids++);
        Robot.SkipLessons();
        StartAtHome();
        BattlePassManager.Instance!.BattlePassTutorialDone = true;
        ResourceManager.Instance!.Gold.Set(20_000);
        var player = new BeginnerRobot(Input) { Evening = new HeadquartersRobot(Input, ledger).Evening };
        for (var left = MostMinutes * 60f; left > 0 && (raids < Raids || !IsAtHome || !ledger.IsRight()); left -= Step)
        {
            player.Step();
            Frame(seconds: Step);
            ledger.Step();
        }
        Assert.Equal((Raids, true), (raids, IsAtHome));
        Assert.Empty(faults);
        Assert.Contains("shop", book.Spent.Keys);
        Assert.Contains("skills", book.Spent.Keys);

        // Restarts the game, and checks for three seconds that the player still owns what he should.
        SaveManager.Instance!.Save();
        Scenes.Load(GameScenes.Start);
        Frame(3);
        Until(() => IsAtHome, "The headquarters");
        for (var i = 0; i < 3 / Step; i++)
        {
            Frame(seconds: Step);
            ledger.Step();
        }
        Assert.Empty(faults);
    }
}
