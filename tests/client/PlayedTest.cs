using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>The whole client without a window, from the program's start.</summary>
public abstract class PlayedTest : ClientTest
{
    protected static bool IsAtHome => GameManager.IsAtHome && Q.IsRunning && Q.FP.Exists(Q.Me);

    /// <summary>Presses the only button with this caption, wherever it is and whatever covers it.</summary>
    protected static void Press(string caption) => Assert.Single(Scenes.FindAll<Button>(), button => button.Caption == caption).Clicked.Raise();

    protected void Until(Func<bool> condition, string what)
    {
        for (var i = 0; i < 4000; i++)
        {
            if (condition()) return;
            Frame();
        }
        Assert.Fail($"{what} never came. {string.Join('\n', Faults())}");
    }

    protected void StartAtHome()
    {
        Scenes.Load(GameScenes.Start);
        Until(() => IsAtHome, "The headquarters");
    }

    protected Party OpenSquad(FakeClient player) => Await(player.CreateParty(true, SocialManager.SquadSize));

    /// <summary>Starts a raid, and returns in the frame in which it has begun.</summary>
    protected void StartRaid(string mode = "desert_FTUE")
    {
        if (!IsAtHome) StartAtHome();
        LearnMoves();
        Robot.Arm();
        Frame(4);
        SocialManager.Instance!.Choice.SelectRaid(mode);
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me), "The raid");
    }

    /// <summary>Unlocks the dash and all equipment slots, so that a raid shows more.</summary>
    protected static void LearnMoves()
    {
        foreach (var upgrade in SkillTreeManager.Instance!.Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!.Upgrades)
        {
            if (upgrade.UpgradeLink is SkillTreeUpgradeDashUnlock or SkillTreeUpgradeGearUnlock or SkillTreeUpgradeQuickItemActionUnlock)
                upgrade.UpgradeLink.SetLevelUpgrade(1);
        }
    }
}
