namespace Draskel.Client.Tests;

public sealed class LooksTests : PlayedTest
{
    private static PlayerCosmeticManager Looks => PlayerCosmeticManager.Instance!;

    [Fact]
    public void A_new_look_is_worn_at_once_and_after_a_restart_and_lists_have_no_end()
    {
        StartAtHome();
        var told = 0;
        PlayerCosmeticManager.OnPlayerCustomized.Subscribe(null, () => told++);

        Looks.SetGender(true);
        Looks.DecrementHairStyleIndex();     // from the first to the last
        Looks.SetSkinTone(3);
        Looks.IncrementSkinToneIndex();      // and back
        Looks.IncrementHairColorIndex();
        Looks.SetHelmetVisibility();
        Assert.Equal(6, told);
        Frame(10);
        Assert.Equal((true, 6, 0, 1, true), Worn);

        SaveManager.Instance!.Save();
        Engine.Engine.Reset();
        StartAtHome();
        Assert.Equal((true, 6, 0, 1, true), Worn);
        Assert.Equal((6, true), (Looks.CurrentlySelectedHairStyleIndex, Looks.CurrentlySelectedHelmetVisibility));
    }

    [Fact]
    public void What_a_newcomer_wears_is_marked_among_his_outfits()
    {
        StartAtHome();
        UIManager.Instance!.ShowPopup<PlayerCustomizationScreen>();
        Frame(10);
        Assert.Single(Words(), static words => words == "Worn");
    }

    [Fact]
    public void Clothes_that_are_newer_than_a_players_save_are_his_too()
    {
        StartAtHome();
        var all = Clothes.InventoryItems.Count;
        foreach (var outfit in Clothes.InventoryItems[^2..]) Clothes.RemoveItem(outfit);

        // He has laid another one into his backpack.
        var carried = Clothes.InventoryItems[1];
        var move = new MovingRules(GameAssets.Rules, Q.FP, Q.Me, default).Send(carried, ItemPlace.In(Clothes, carried.X, carried.Y), [ItemPlace.In(Q.Me)]);
        Assert.True(PlayerDataManager.Instance!.Belongings.Execute(move));
        Frame(10);
        for (var starts = 0; starts < 2; starts++)
        {
            SaveManager.Instance!.Save();
            Engine.Engine.Reset();
            StartAtHome();
            InventoryItem[] own = [.. Clothes.InventoryItems, .. PlayerDataManager.Instance!.LoadoutInfo.Backpack];
            Assert.Equal((all, all), (own.DistinctBy(static outfit => outfit.Config).Count(), own.Length));
        }

        // The game ends during a raid, into which he has taken that outfit. It comes home afterwards.
        StartRaid();
        Engine.Engine.Reset();
        StartAtHome();
        Frame(60);
        Assert.Single(PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items), item => item.Config == carried.Config);
    }

    private static ClientInventory Clothes => PlayerDataManager.Instance!.Stash.OutfitInventory;

    private static (bool, int, int, int, bool) Worn
    {
        get
        {
            var me = Q.FV.Ref<PlayerCharacter>(Q.Me);
            return (me.Gender, me.HairStyleIndex, me.SkinToneIndex, me.HairColorIndex, me.HideHelmet);
        }
    }
}
