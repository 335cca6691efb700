namespace Draskel.Client.Tests;

/// <summary>The perks that a team earns: each of its players chooses one of two.</summary>
public sealed class PerkTests : SquadTest
{
    private static PerkScoreStreakPickable[] Crates => Scenes.FindAll<PerkScoreStreakPickable>();

    [Fact]
    public void Every_perk_has_a_name_and_an_icon()
    {
        var perks = GameAssets.All.All.OfType<PerkConfig>().Select(perk => perk.Name).Order();
        Assert.Equal(perks, Content.Asset<Dictionary<string, PerkLook>>("perks").Keys.Order());
    }

    [Theory]
    [InlineData(TierPerk.Tier2, TierPerk.Tier2)]
    [InlineData(TierPerk.Tier5, TierPerk.Tier3)]   // the next lower one that leaves a choice
    public void Two_perks_of_the_tier_lie_beside_the_player_and_taking_one_removes_both(TierPerk earned, TierPerk offered)
    {
        LandWithSquad();
        SimulationEvents.Raise(new EventScorePerkReach { TeamId = -1, SelectTierPeak = earned });
        Assert.Empty(Crates);
        SimulationEvents.Raise(new EventScorePerkReach { TeamId = Q.FP.Ref<PlayerLink>(Q.Me).TeamId, SelectTierPeak = earned });
        Frame(40);
        Assert.Equal(2, Crates.Select(crate => crate.Perk).Distinct().Count());
        Assert.All(Crates, crate => Assert.Equal(offered, crate.Perk.Tier));
        Assert.Contains("perk", HUDManager.Instance!.AnnouncementDisplayer.Notification, StringComparison.Ordinal);

        var place = Crates[0].Node.Position.ToFixed();
        Send(new TeleportEntityCommand { Entity = Q.Me, Position = place, Rotation = FixedQuaternion.Identity });
        Assert.StartsWith("Pick Up ", InteractionPrompts.Instance!.ContextualActionButton.ActionText);
        Strike(Key.F);
        Frame(3);
        var taken = TestRaidSetup.All<Dog>().Count + TestRaidSetup.All<Drone>().Count + TestRaidSetup.All<EntityMotionReplicator>().Count;
        Assert.Empty(Crates);
        Assert.True(taken > 0);
        Assert.False(InteractionPrompts.Instance.ContextualActionButton.IsShown);
    }

    [Theory]
    [InlineData(true)]    // the raid gives a player who is down nothing
    [InlineData(false)]
    public void Who_is_struck_down_as_he_takes_a_perk_may_choose_again(bool isStruck)
    {
        LandWithSquad("rome");
        Assert.True(Q.FV.TryGetTeam(Q.Me, out var team));
        Q.FV.Heap.List(Q.FV.Global.Teams)[team].Score = 41;
        SimulationEvents.Raise(new EventScorePerkReach { TeamId = team, SelectTierPeak = TierPerk.Tier1 });
        var offered = Crates.Select(crate => crate.Perk).ToArray();

        PerksManager.Instance!.CollectPerk(Crates[0]);
        if (isStruck) StrikeDown(Q.Me);
        Pass(2);
        Assert.Equal(isStruck ? 0 : 1, Q.FV.Heap.List(Q.FV.Ref<PlayerLink>(Q.Me).ListPerks).Count);
        Assert.Equal(isStruck ? offered : [], Crates.Select(crate => crate.Perk));
    }

    /// <summary>The box or perk that the player reaches last covers the other's offer, which has to come back.</summary>
    [Theory]
    [InlineData(0, "Open", "Pick Up ")]
    [InlineData(2, "Pick Up ", "Open")]
    public void Beside_a_box_a_perk_is_offered_only_while_the_player_stands_at_it(int start, string first, string then)
    {
        LandWithSquad();
        SimulationEvents.Raise(new EventScorePerkReach { TeamId = Q.FP.Ref<PlayerLink>(Q.Me).TeamId, SelectTierPeak = TierPerk.Tier2 });
        Frame(40);
        var perk = Crates[0].Node.Position.ToFixed();
        Send(new SpawnEntityCommand
        {
            EntityPrototype = AssetGuid.Of("box_crate"), Position = perk + (FixedVector3.Forward * 3), Rotation = FixedQuaternion.Identity,
        });

        foreach (var (place, offer) in new (Fixed, string)[] { (2 - start, first), (Fixed.Ratio(3, 2), then), (2 - start, first) })
        {
            Send(new TeleportEntityCommand
            {
                Entity = Q.Me, Position = perk + (FixedVector3.Forward * place), Rotation = FixedQuaternion.Identity,
            });
            Frame(10);
            Assert.StartsWith(offer, InteractionPrompts.Instance!.ContextualActionButton.ActionText);
            Assert.True(InteractionPrompts.Instance.ContextualActionButton.IsShown);
        }
    }

    /// <summary>A player who comes back to a raid gets all his offers together, so several of them lie at one place.</summary>
    [Fact]
    public void Of_two_offers_at_one_place_the_second_is_offered_when_the_first_is_taken()
    {
        LandWithSquad();
        for (var i = 0; i < 2; i++)
            SimulationEvents.Raise(new EventScorePerkReach { TeamId = Q.FP.Ref<PlayerLink>(Q.Me).TeamId, SelectTierPeak = TierPerk.Tier2 });
        Frame(40);
        Send(new TeleportEntityCommand { Entity = Q.Me, Position = Crates[0].Node.Position.ToFixed(), Rotation = FixedQuaternion.Identity });
        foreach (var left in (int[])[2, 0])
        {
            Assert.StartsWith("Pick Up ", InteractionPrompts.Instance!.ContextualActionButton.ActionText);
            Assert.True(InteractionPrompts.Instance.ContextualActionButton.IsShown);
            Strike(Key.F);
            Frame(5);
            Assert.Equal(left, Crates.Length);
        }
    }

    /// <summary>The player comes back to his raid after a broken connection or a restart of the game.</summary>
    [Theory]
    [InlineData(40, 0, 0)]
    [InlineData(41, 0, 2)]
    [InlineData(41, 1, 0)]
    public void Who_comes_back_may_choose_what_his_squad_has_earned_and_he_has_not_taken(int score, int taken, int crates)
    {
        StartRaid("rome");
        Assert.True(Q.FV.TryGetTeam(Q.Me, out var team));
        Q.FV.Heap.List(Q.FV.Global.Teams)[team].Score = score;
        for (var i = 0; i < taken; i++) Q.FV.Heap.List(Q.FV.Ref<PlayerLink>(Q.Me).ListPerks).Add(default);
        PerksManager.Instance!.OfferAgain(Q.FV);
        Assert.Equal(crates, Crates.Length);
    }
}
