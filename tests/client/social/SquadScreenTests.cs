using Draskel.Online;

namespace Draskel.Client.Tests;

/// The player at this machine in the squad of somebody else.
public sealed class SquadScreenTests : PlayedTest
{
    static bool IsShown => UIManager.Instance!.GetScreen<MatchmakingScreen>()!.IsOpen;
    static string Offered => string.Join(' ', Scenes.FindAll<JuicyButton>().Select(static button => button.Caption).Where(static caption => caption is "Play" or "Ready"));

    [Fact]
    public void It_closes_when_the_raid_is_called_off_and_whoever_leads_then_can_play()
    {
        var lin = Join();
        Assert.Equal((true, "Ready"), (IsShown, Offered));

        lin.SendPartyData(SocialManager.Instance!.CurrentSquad!.Id, SocialManager.OPCODE_SENT_CANCEL_RAID, "");
        Frame(8);
        Assert.Equal((false, "Ready"), (IsShown, Offered));

        lin.LeaveParty(SocialManager.Instance.CurrentSquad.Id);
        Frame(8);
        Assert.Equal((false, "Play"), (IsShown, Offered));
    }

    [Fact]
    public void It_closes_when_the_player_leaves_the_squad()
    {
        Join();
        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.LeaveSquad(false), "Leaving"));
        Frame(8);
        Assert.Equal((false, "Play"), (IsShown, Offered));
    }

    FakeClient Join()
    {
        StartAtHome();
        var lin = Backend.Enter("Lin");
        var squad = lin.CreateParty(true, SocialManager.SQUAD_SIZE).Result;
        MainThread.Post(() => MainThread.Forget(SocialManager.Instance!.JoinSquad(squad.Id), "Joining"));
        Until(static () => SocialManager.Instance!.SquadMembers.Count > 1, "The squad");
        Frame(8);
        return lin;
    }
}
