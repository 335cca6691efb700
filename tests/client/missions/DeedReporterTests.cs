namespace Draskel.Client.Tests;

public class DeedReporterTests : PlayedTest
{
    private readonly List<Deed> _told = [];

    /// <summary>A prediction may be wrong, and a mission's progress is never taken back.</summary>
    [Fact]
    public void What_the_player_does_in_a_raid_is_told_once_and_only_when_it_is_true()
    {
        StartRaid();
        MissionManager.Instance!.Missions.OnDeed += _told.Add;
        var other = EntityHandle.None;
        foreach (var enemy in Q.FV.Each<Enemy>()) other = enemy;
        var (coin, rifle) = (ItemOf("coin") with { StackSize = 40 }, ItemOf("rifle"));
        var cloak = AssetGuid.Of("cloak");
        (Func<EntityHandle, object> Happened, Deed Deed)[] table =
        [
            (me => new EventDashStarted { Source = me }, new Dashed()),
            (me => new EventQuickActionItemUsed { Owner = me, Config = AssetGuid.Of("bandage") }, new QuickItemUsed(AssetGuid.Of("bandage"))),
            (me => new EventQuickActionItemActivated { Owner = me, Config = cloak, QuickActionItem = new() { Config = cloak } }, new QuickItemUsed(cloak)),
            (me => new EventExtractionTriggered { PlayerEntity = me }, new HelicopterCalled()),
            (me => new EventOnPickablePickedUp { Picker = me, Pickable = new() { InventoryItem = rifle } },
                new ItemPickedUp(rifle.Config.Id, ItemType.Weapon, WasOwn: false)),
            (me => new EventOnPickablePickedUp { Picker = me, Pickable = new() { InventoryItem = coin } }, new GoldPickedUp(40)),
            (me => new EventScoreReach { TeamId = TeamOf(me), Type = TypeScoreStreak.Extract }, new ScoreReached()),
        ];
        foreach (var (happened, deed) in table)
        {
            SimulationEvents.Show(happened(Q.Me));
            SimulationEvents.Raise(happened(other));
            Assert.Empty(_told);
            SimulationEvents.Raise(happened(Q.Me));
            Assert.Equal(deed, _told[0]);
            _told.Clear();
        }
    }

    /// <summary>A mission that counts a deed which is never reported would never end.</summary>
    [Fact]
    public void Each_deed_is_told_by_somebody()
    {
        Type[] deeds = [.. typeof(Deed).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(Deed)))];

        // Leaves out the code of the deeds themselves. They are records, and a record's own code calls a constructor to copy it.
        var made = Code.UsedIn([typeof(DeedReporter), typeof(Deed)], except: deeds).Select(static member => member.DeclaringType).ToHashSet();
        Assert.All(deeds, deed => Assert.True(made.Contains(deed), $"Nobody tells {deed.Name}. Let DeedReporter do it, in client/missions."));
    }

    /// <summary>A new friend counts for a mission, and this is saved at once: after a crash, the player couldn't make the same friend again.</summary>
    [Fact]
    public void A_friend_who_was_won_is_saved_at_once()
    {
        StartAtHome();
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingMissionBoardId, Building.BuildingState.Open);
        Frame();
        SocialManager.Notices.OnRemoteFriendRequestAccepted.Raise("somebody");
        var saved = SaveManager.SaveObject.Save["CurrentMission"]!.AsArray().SelectMany(static list => list!["CurrentMission"]!.AsArray());
        Assert.Equal("Completed", (string?)saved.Single(static mission => (string?)mission!["ID"] == "season_new_friend")!["State"]);
    }

    private static int TeamOf(EntityHandle entity) => Q.FV.TryGet(entity, out PlayerLink link) ? link.TeamId : -1;
    private static InventoryItem ItemOf(string name) => ItemDatabase.Make(GameAssets.Find<ItemConfig>(name));
}
