using System.Text;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>A player's game is older or newer than the server, so the relay refuses him. He and his squad read why.</summary>
public sealed class OtherRulesTests : CableTest
{
    private const string WhyNot = "This server plays by other rules than";

    /// <summary>Lin's game is the one that is refused. Her leader has a raid without her, but without her as the leader there is none.</summary>
    [Theory]
    [InlineData(true, $"{WhyNot} Lin's game: one of the two is older")]
    [InlineData(false, $"{WhyNot} their game: one of the two is older")]
    public void Whose_mate_is_refused_reads_why(bool isMateLeader, string words)
    {
        StartAtHome();
        var (squad, lin) = (SocialManager.Instance!.Squad, Backend.Enter("Lin"));
        if (isMateLeader)
        {
            var party = OpenSquad(lin);
            MainThread.Post(() => MainThread.Forget(squad.JoinSquad(party.Id), "Joining"));
        }
        else lin.JoinParty(squad.Current!.Id);
        Until(() => squad.Members.Count > 1, "The squad");
        var room = squad.LeaderId!;
        EndRelay();
        StartRelay((_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true, Leader: room, Plan: new("desert", 2))));
        MeetAt(Port);
        MultiplayerManager.Instance!.ConnectToSessionGame(room, "", 2, MultiplayerManager.SessionMode.Networked);
        Pass(2);
        lin.SendPartyData(squad.Current!.Id, PartyMessage.OpcodeSetReadyStatus,
            PartyBody.Write(new { userID = lin.Session!.UserId, ready = false, staysHome = true, otherRules = true }));
        if (isMateLeader) Pass(1);
        else UntilTheRelay(() => HasBegun && Words().Contains("Lin isn't here"));
        Assert.Contains(Words(), text => text.StartsWith(words, StringComparison.Ordinal));
        Assert.Equal(isMateLeader, IsAtHome);
    }

    [Fact]
    public void Who_is_refused_tells_his_squad_why()
    {
        StartAtHome();
        var (squad, lin) = (SocialManager.Instance!.Squad, Backend.Enter("Lin"));
        lin.JoinParty(squad.Current!.Id);
        Until(() => squad.Members.Count > 1, "The squad");
        var last = "";
        lin.PartyData += message => last = message.OpCode == PartyMessage.OpcodeSetReadyStatus ? Encoding.UTF8.GetString(message.Data) : last;
        UpdateGame();
        Join(players: 2);
        UntilToldAtHome(Relay.OtherRules);
        Pass(2);
        Assert.Contains("\"otherRules\":true", last);
    }

    /// <summary>The raid's server still has the old rules, so there is no way back. What becomes of the kit is the same as for all who don't come back.</summary>
    [Fact]
    public void Whose_game_is_updated_during_his_raid_reads_once_that_he_cant_go_back()
    {
        StartAtHome();
        TakeUp("smg");
        BeginBesideStranger();
        BreakConnection();
        UpdateGame();
        Answer("Back to your raid");
        UntilToldAtHome("Your raid goes on without you");
        Assert.Contains(Relay.OtherRules, Words());
        Press("OK!");
        UntilTheRelay(static () => Asks("Back to your raid") || Words().Contains("Your raid is over"));
        Assert.Contains(Words(), static text => text.Contains(RaidEndManager.KitIsLost, StringComparison.Ordinal));
        Assert.Single(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// <summary>From now on, the player's game has other rules than the relay.</summary>
    private static void UpdateGame()
    {
        var last = MultiplayerManager.NewClient;
        MultiplayerManager.NewClient = () =>
        {
            var client = last();
            client.Rules++;
            return client;
        };
    }
}
