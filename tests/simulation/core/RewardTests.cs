/*
 * Tests what a team gets when its score reaches a mark: an exit, a supply pod, or a perk such as
 * orbs, a dog or a drone. Scoring makes the usual raid, with ann in team 0 and bob in team 1, and
 * ties one reward to the given marks. Collect then raises the score of bob's team, Choose takes up
 * a perk, and Board takes bob out of the raid. The order of these calls matters, since a choice
 * counts only after Collect has passed a mark. The results are read from the raised events and
 * from the entities in the frame.
 */
namespace Draskel.Simulation.Tests;

public sealed class RewardTests
{
    /// <summary>
    /// The second pickup lifts the score from 2 to 6, past the marks 3 and 5 at once, and the third
    /// lifts it to 7, short of 9. So both rewards must come before the 6, and none between the 6
    /// and the 7.
    /// </summary>
    [Fact]
    public void Every_mark_that_a_score_passes_is_rewarded_once_and_first()
    {
        using var raid = Scoring("streak_extract", 3, 5, 9);
        Assert.Equal([ExtractionState.Hidden, ExtractionState.Hidden], Exits(raid));

        Collect(raid, 2);
        Collect(raid, 4);
        Collect(raid, 1);
        // One string keeps the order in which the events were raised, which mere counts would
        // lose. Events of other kinds, and rewards of another team, become null and drop out with
        // OfType.
        Assert.Equal("2 Extract Extract 6 7", string.Join(' ', raid.Events.Select(raised => raised switch
        {
            EventOnTeamScoreUpdated updated => $"{updated.Score}",
            EventScoreReach { TeamId: 1 } reached => $"{reached.Type}",
            _ => null,
        }).OfType<string>()));
        // Two rewards still open just one exit. The team of ann has scored nothing, so hers stays
        // hidden.
        Assert.Equal([ExtractionState.Hidden, ExtractionState.Waiting], Exits(raid));
    }

    /// <summary>
    /// The mark of 1 is passed on a frame that is not verified. The score update shows that the
    /// pickup was counted, so the missing offer is not due to a missing score.
    /// </summary>
    [Fact]
    public void A_guessed_tick_counts_the_score_but_gives_nothing()
    {
        using var raid = Arena.WithDesignersData(config => Configure(config, "streak_perk", 1), verified: false);
        Collect(raid.Join("ann").Join("bob").Step(), 1);
        Assert.Single(raid.Raised<EventOnTeamScoreUpdated>());
        Assert.Empty(raid.Raised<EventScorePerkReach>());
    }

    [Fact]
    public void A_pod_comes_down_with_its_item_and_its_gold()
    {
        using var raid = Scoring("streak_key", 25);
        Collect(raid, 30);

        var pod = Assert.Single(raid.Raised<EventContainerSpawned>());
        // The pod's text names the mark, 25, and not the score of 30 that passed it.
        Assert.Equal((LootPointType.DropKeyCard, "25 kills reward"), (pod.Type, pod.Context.ToString()));
        Assert.Equal(
            [("keycard", 1), ("coin", 50)],
            raid.ItemsOf(pod.Container).Select(item => (item.Config.Find(raid.Frame)!.Name, (int)item.StackSize)));
        Assert.True(raid.Frame.Ref<Container>(pod.Container).IsSolo);
        // The length is measured from the world's origin, so the pod must land within 40 units of
        // it.
        Assert.True(raid.PositionOf(pod.Container).Length <= 40);
    }

    /// <summary>Each player has his own maps to open, so a team's supply pod holds a keycard only if a player of this team seeks one. A team of bots gets a
    /// card if any player seeks one, since he may take it from the bots.</summary>
    [Theory]
    [InlineData(false, true, LootPointType.DropKeyCard, LootPointType.DropKeyCard)]
    [InlineData(true, false, LootPointType.Drop, LootPointType.DropKeyCard)]
    [InlineData(false, false, LootPointType.Drop, LootPointType.Drop)]
    public void Who_seeks_a_key_card_gets_one_whoever_else_is_there(
        bool annSeeks, bool bobSeeks, LootPointType pods, LootPointType botsPods)
    {
        using var raid = Arena.WithDesignersData(config =>
        {
            Configure(config, "streak_key", 25);
            // Both lists have a reward at the same mark of 25, so the score cannot decide between
            // them. Only the players' wishes choose between streak_key and streak_gold.
            config.KillStreaksWithoutKeyCard.Add(new() { Score = 25, Action = AssetGuid.Of("streak_gold") });
        }).Join("ann", player => player.SeeksKeyCard = annSeeks).Join("bob", player => player.SeeksKeyCard = bobSeeks).Play(slots: 2);
        Collect(raid, 30);
        // Team 2 has no players. It is added after Collect, which hands the best perks to the last
        // team in the list.
        raid.Frame.Heap.List(raid.Global.Teams).Add(new() { Id = 2 });
        ScoreSystem.AddScore(raid.Frame, team: 2, 30);
        Assert.Equal([pods, botsPods], raid.Raised<EventContainerSpawned>().Select(raised => raised.Type));
    }

    /// <summary>Both friends have a map to open, unless one of them has come only to help.</summary>
    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 1)]
    public void Friends_who_both_seek_a_key_card_find_two(bool bothSeek, int cards)
    {
        using var raid = Arena.WithDesignersData(config =>
        {
            Configure(config, "streak_key", 25);
            // This has to follow Configure, which sets the team size to 1 and would part the
            // friends.
            config.TeamSize = 2;
        }).Join("ann", player => (player.SeeksKeyCard, player.Teammates) = (bothSeek, ["bob"]))
            .Join("bob", player => (player.SeeksKeyCard, player.Teammates) = (true, ["ann"])).Play(slots: 2);
        Collect(raid, 30);
        var pod = Assert.Single(raid.Raised<EventContainerSpawned>()).Container;
        // Bob seeks a card in both cases, so the wish of ann alone decides between one card and
        // two.
        Assert.Equal(cards, raid.ItemsOf(pod).Count(item => item.Config.Find(raid.Frame) is KeyCardConfig));
    }

    /// <summary>
    /// A quiet reward raises only the announcement, a perk raises only the offer, and an unknown
    /// reward raises neither and must not break the pickup.
    /// </summary>
    [Theory]
    [InlineData("streak_quiet", 1, 0)]
    [InlineData("streak_perk", 0, 1)]
    [InlineData("no such reward", 0, 0)]
    public void Some_rewards_are_only_told(string reward, int announcements, int offers)
    {
        using var raid = Scoring(reward, 1);
        Collect(raid, 1);
        Assert.Equal((announcements, offers), (raid.Raised<EventScoreReach>().Count(), raid.Raised<EventScorePerkReach>().Count()));
        Assert.Empty(raid.All<Container>());
    }

    /// <summary>
    /// Two of the three choices must come to nothing: one is made before a mark is passed, and one
    /// names an unknown perk. So the list of bob's perks ends up with a single entry.
    /// </summary>
    [Fact]
    public void Orbs_circle_their_owner_for_as_long_as_he_is_there()
    {
        using var raid = Scoring("streak_perk", 1);
        var bob = raid.Character("bob");
        Choose(raid, "perk_orbs_3"); // too early
        Collect(raid, 1);
        Choose(raid, "perk_orbs_3");
        Choose(raid, "no such perk");

        // XOZ drops the height, so distance and angle are measured on the ground plane. A distance
        // of 1.25 becomes 125, which keeps two decimals through the rounding. The second and third
        // orbs each stand 120 degrees from the first.
        var orbs = raid.All<Projectile>().Select(orb => (raid.PositionOf(orb) - raid.PositionOf(bob)).XOZ).ToArray();
        Assert.Equal([125, 125, 125], orbs.Select(way => (way.Length * 100).RoundToInt()));
        Assert.Equal([120, 120], orbs[1..].Select(way => FixedVector3.Angle(orbs[0], way).RoundToInt()));
        Assert.Equal([AssetGuid.Of("perk_orbs_3")], raid.Frame.Heap.List(raid.Frame.Ref<PlayerLink>(bob).ListPerks).Span.ToArray());
        Assert.Empty(raid.Leave(1).Step().All<Projectile>());
    }

    [Theory]
    [InlineData(true, 3)]
    [InlineData(false, 0)]
    public void Orbs_wait_for_an_owner_whom_a_defibrillator_brings_back(bool hasDefibrillator, int orbs)
    {
        using var raid = Scoring("streak_perk", 1);
        var bob = raid.Character("bob");
        var item = Arena.Item("defibrillator");
        if (hasDefibrillator) raid.Frame.Ref<PassiveItemSlot1>(bob).Set(raid.Frame, ref item, sendEvent: false);
        Collect(raid, 1);
        Choose(raid, "perk_orbs_3");

        // A bullet ends with its shooter in any case.
        var bullet = raid.Frame.SpawnAt(AssetGuid.Of("bullet"), new(0, 1, 0), 0);
        // With bob as its emitter, the bullet has to vanish with him. If it stayed, the count
        // would be 4 or 1 instead of 3 or 0.
        raid.Frame.Ref<Projectile>(bullet).Emitter = bob;
        raid.Strike(bob).Step(2);
        Assert.True(raid.Frame.IsDead(bob));
        Assert.Equal(orbs, raid.All<Projectile>().Length);
    }

    /// <summary>
    /// One mark gives one choice. The refused drone must not use it up, since the dog is then taken
    /// with the same choice.
    /// </summary>
    [Fact]
    public void Nobody_takes_a_better_perk_than_his_team_has_earned()
    {
        using var raid = Scoring("streak_perk", 1);
        Collect(raid, 1);
        // This has to follow Collect, which sets Tier3 each time. Index 1 is bob's team.
        raid.Frame.Heap.List(raid.Global.Teams)[1].BestPerk = TierPerk.Tier2;
        Choose(raid, "perk_drone");
        Assert.Empty(raid.All<Drone>());
        Choose(raid, "perk_dog");
        Assert.Single(raid.All<Dog>());
    }

    /// <summary>
    /// The perk is earned while bob is still alive and in the raid, so only his later state can be
    /// the reason why no dog appears.
    /// </summary>
    [Theory]
    [InlineData("dead")]
    [InlineData("aboard")]
    public void Who_is_out_of_the_raid_sends_no_dog_into_it(string state)
    {
        using var raid = Scoring("streak_perk", 1);
        Collect(raid, 1);
        if (state == "aboard") Board(raid);
        else raid.Frame.Ref<Health>(raid.Character("bob")).IsDead = true;
        Choose(raid, "perk_dog");
        Assert.Empty(raid.All<Dog>());
    }

    [Fact]
    public void Dog_and_drone_are_of_their_owners_team()
    {
        using var raid = Scoring("streak_perk", 1, 2);
        // A score of 2 passes both marks in one pickup, which gives two choices: one for the dog
        // and one for the first drone.
        Collect(raid, 2);
        Choose(raid, "perk_dog");
        Choose(raid, "perk_drone");
        Choose(raid, "perk_drone"); // a third one wasn't earned

        var dog = raid.Frame.Ref<Dog>(Assert.Single(raid.All<Dog>()));
        var drone = raid.Frame.Ref<Drone>(Assert.Single(raid.All<Drone>()));
        Assert.Equal((raid.Character("bob"), 1), (dog.Owner, dog.TeamId));
        Assert.Equal((raid.Character("bob"), 1), (drone.Owner, drone.TeamId));
    }

    /// <summary>
    /// Orbs whose owner disconnects have no row here, as the test of the circling orbs ends with
    /// that case.
    /// </summary>
    [Theory]
    [InlineData("perk_orbs_3", "boards")]
    [InlineData("perk_dog", "boards")]
    [InlineData("perk_drone", "boards")]
    [InlineData("perk_dog", "disconnects")]
    [InlineData("perk_drone", "disconnects")]
    public void A_companion_leaves_the_raid_with_its_owner(string perk, string what)
    {
        using var raid = Scoring("streak_perk", 1);
        Collect(raid, 1);
        Choose(raid, perk);
        // Without this check, a perk that made no companion at all would pass the test.
        Assert.NotEmpty(Companions());

        if (what == "boards") Board(raid);
        else raid.Leave(1);
        raid.Step(2);
        Assert.Empty(Companions());

        // Each call looks at the frame anew, so the same question can be asked before and after
        // the owner goes.
        IEnumerable<EntityHandle> Companions() => [.. raid.All<Projectile>(), .. raid.All<Dog>(), .. raid.All<Drone>()];
    }

    /// <summary>Ann and bob are teams of their own, who score with gold.</summary>
    private static Arena Scoring(string reward, params int[] marks) =>
        Arena.WithDesignersData(config => Configure(config, reward, marks)).Join("ann").Join("bob").Play(slots: 2);

    /// <summary>
    /// The gold mode makes the pickups in Collect count as score, and a team size of 1 parts ann
    /// from bob. Each mark becomes an entry of its own: 3, 5 and 9 give three entries with the same
    /// reward.
    /// </summary>
    private static void Configure(RuntimeConfig config, string reward, params int[] marks)
    {
        config.ScoreModeCode = ScoreMode.Gold;
        config.PlayerCount = 2;
        config.TeamSize = 1;
        foreach (var mark in marks) config.KillStreakConfigs.Add(new() { Score = mark, Action = AssetGuid.Of(reward) });
    }

    /// <summary>Bob picks up gold. From then on his team may choose the best perks.</summary>
    private static void Collect(Arena raid, ushort gold)
    {
        // The signal takes effect within this call, so a test can read the events without a step.
        raid.Frame.Signals.OnGoldPickup(raid.Character("bob"), gold);
        var teams = raid.Frame.Heap.List(raid.Global.Teams);
        // The last team is bob's: team 1 when the two play apart, or the only team when they are
        // friends. A test that wants a lower tier has to set it after this call.
        teams[teams.Count - 1].BestPerk = TierPerk.Tier3;
    }

    /// <summary>
    /// The command comes from slot 1, which is bob's, and is carried out in the step.
    /// </summary>
    private static void Choose(Arena raid, string perk) => raid
        .Send(1, new CollectPerkScoreStreakCommand { PlayerEntity = raid.Character("bob"), PerkScoreStreakRef = AssetGuid.Of(perk) })
        .Step();

    /// <summary>
    /// Bob is first moved to his team's exit, and a step lets the raid notice it. The exit is then
    /// forced to Ready, because the perk rewards in these raids do not open it, and only then does
    /// the command take him aboard.
    /// </summary>
    private static void Board(Arena raid)
    {
        var (frame, exit) = (raid.Frame, raid.All<Extraction>().Single(exit => raid.Frame.Ref<Extraction>(exit).TeamId == 1));
        var place = raid.PositionOf(exit);
        raid.Place(raid.Character("bob"), place.X, place.Z).Step();
        frame.Ref<Extraction>(exit).SetState(frame, exit, ExtractionState.Ready);
        raid.Send(1, new TriggerExtractionCommand { ExtractionEntity = exit }).Step();
        // The callers go on to check that something is absent, which would prove little if he had
        // not boarded.
        Assert.True(frame.IsAboard(raid.Character("bob")));
    }

    private static IEnumerable<ExtractionState> Exits(Arena raid) =>
        raid.All<Extraction>().Select(exit => raid.Frame.Ref<Extraction>(exit).State);
}
