using Draskel.Lockstep;

namespace Draskel.Simulation.Tests;

public sealed class SpawningTests
{
    [Fact]
    public void A_player_comes_as_he_left_home_and_nobody_hears_him_dress()
    {
        using var raid = Arena.WithDesignersData();
        raid.Join("ann", player =>
        {
            (player.weapon, player.armor, player.quickAction_2) = (Arena.Item("rifle"), Arena.Item("vest"), Arena.Item("bandage"));
            player.backpack.Add(Arena.Item("pistol"));
            (player.HairStyleIndex, player.statsUpgrade.HealthModifier) = (4, 10);
        }).Step();

        var (frame, ann) = (raid.Frame, raid.Character("ann"));
        var worn = raid.Raised<EventInventoryItemAddedToSlot>().ToArray();
        Assert.Equal([EquipmentSlotType.Weapon, EquipmentSlotType.Armor, EquipmentSlotType.Action2], worn.Select(told => told.slot));
        Assert.Equal([1, 2, 3, 4], worn.Select(told => told.inventoryItem).Concat(raid.ItemsOf(ann)).Select(item => item.InstanceID));
        Assert.Empty(raid.Raised<EventWeaponEquipped>());
        Assert.Equal(4, frame.Ref<PlayerCharacter>(ann).HairStyleIndex);
        Assert.Equal(110 + frame.FindAsset<ArmorConfig>("vest")!.BonusHealthPoints, frame.Ref<Health>(ann).CurrentValue);
    }

    [Fact]
    public void Players_without_an_id_or_with_endless_names_get_seats_of_their_own()
    {
        using var raid = new Arena(config => config.PlayerCount = 3);
        raid.Join("").Join("").Join("cleo", player => player.Username = new string('c', 30) + "🙂").Step();
        Assert.Equal([0, 0, 1], raid.All<PlayerLink>().Select(raid.TeamOf));
        Assert.Equal(new string('c', 30), raid.Frame.Ref<PlayerLink>(raid.Character("cleo")).Username.ToString());
    }

    [Theory]
    [InlineData(1, false, 3)]
    [InlineData(2, false, 4)]   // one more for the player who never comes
    [InlineData(1, true, 0)]
    public void Bots_take_the_places_that_are_left(int expected, bool solo, int bots)
    {
        using var raid = new Arena(config => (config.PlayerCount, config.MaxBots, config.SoloMode) = (expected, 3, solo));
        raid.Join("ann").TicksUntil<EventRequestGenerationCommandRequired>();

        var links = raid.Step().All<PlayerLink>()[1..].Select(bot => raid.Frame.Ref<PlayerLink>(bot)).ToArray();
        Assert.Equal(Enumerable.Range(0, bots).Select(bot => $"Bot_{bot}"), links.Select(link => link.UserID.ToString()));
        Assert.Equal(Enumerable.Range(1, bots).Select(seat => seat / 2), links.Select(link => (int)link.TeamID));
        Assert.All(links, link => Assert.Contains(link.Username.ToString(), (string[])["Ada", "Ben"]));
    }

    [Fact]
    public void Bots_are_dressed_at_the_start_as_their_kind_allows()
    {
        using var raid = Arena.WithDesignersData(config => (config.MaxBots, config.SoloMode) = (1, false));
        var (frame, bot) = (raid.Frame, raid.Join("ann").Play().Character("Bot_0"));

        Assert.Equal(bot, Assert.Single(raid.Raised<EventCosmeticsChanged>()).Character);
        Assert.Equal(
            [EquipmentSlotType.Outfit, EquipmentSlotType.Weapon, EquipmentSlotType.Action1, EquipmentSlotType.Armor],
            raid.Raised<EventInventoryItemAddedToSlot>().Select(told => told.slot));
        Assert.Equal(Rarity.Common, Assert.Single(raid.Raised<EventWeaponEquipped>()).Weapon.Config.Find(frame)!.Rarity);
        Assert.True(frame.Ref<Health>(bot).CurrentValue > 100);
    }

    [Theory]
    [InlineData(40, false)]   // only new armour fills health up
    [InlineData(0, true)]     // and not that of the fallen
    public void A_bot_who_comes_late_is_armed_and_heals_nobody(int health, bool mayWearArmor)
    {
        using var raid = Arena.WithDesignersData(config => (config.MaxBots, config.SoloMode) = (1, false));
        var (frame, early) = (raid.Frame, raid.Join("ann").Play().Character("Bot_0"));
        frame.Ref<Health>(early).CurrentValue = health;
        frame.Ref<PlayerCharacter>(early).UpgradeStats_data.ArmorSlotUnlock = mayWearArmor;

        SpawnData<AssetGuid> late = new() { Data = AssetGuid.Of("bot_easy"), Positions = [new(20, 0, 0)] };
        raid.Send(0, new SpawnEnemiesAtRuntimeCommand { EnemySpawnData = [late] }).Step();
        Assert.False(frame.Ref<WeaponSlot>(raid.All<HFSMAgent>()[^1]).WeaponInventoryItem.IsNull());
        Assert.Equal(health, frame.Ref<Health>(early).CurrentValue);
    }

    [Fact]
    public void Whoever_falls_out_of_the_world_stands_on_it_again()
    {
        using var raid = new Arena();
        var ann = raid.Join("ann").Step().Character("ann");
        raid.Frame.Ref<Transform3D>(ann).Position = new(3, -11, 4);
        Assert.Equal(new FixedVector3(3, 0, 4), raid.Step(120).PositionOf(ann));
    }

    [Fact]
    public void Whoever_leaves_takes_his_pocket_along()
    {
        using var raid = Arena.WithDesignersData();
        Assert.Equal(2, raid.Join("ann", player => player.statsUpgrade.PocketSlotUnlock = 3).Step().All<Inventory>().Length);
        Assert.Empty(raid.Leave(0).Step().All<Inventory>());
    }
}
