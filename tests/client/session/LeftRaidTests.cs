namespace Draskel.Client.Tests;

/// <summary>A player leaves a raid before it is over for him, and reads at home what it has left him.</summary>
public sealed class LeftRaidTests : CableTest
{
    private static LostLoadouts Lost => PlayerDataManager.Instance!.Belongings.LostLoadouts;

    /// <summary>After the raid, the player's gun is in exactly one place: he has it, or he can buy it back. This holds no matter which players were in the
    /// raid, and when his game asks the relay what the raid has left him.</summary>
    [Theory]
    [InlineData("gives it up", "others", "at once", false)]
    [InlineData("gives it up", "nobody", "at once", true)]
    [InlineData("gives it up", "the dead", "at once", true)]         // spectators can take nothing
    [InlineData("gives it up", "others", "after the next raid", false)]
    [InlineData("gives it up", "nobody", "after the next raid", true)]
    [InlineData("is killed", "others", "after a minute", false)]
    [InlineData("is killed", "nobody", "after a minute", true)]
    [InlineData("gives it up", "others", "when the server has begun anew", true)]
    [InlineData("is killed", "others", "when the server has begun anew", true)]
    public void Who_was_away_at_his_end_hears_what_it_has_left_him(string left, string company, string when, bool isBack)
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        if (company == "nobody") BeginAlone();
        else BeginBesideStranger();
        if (company == "the dead") Truth.Ref<Health>(Rival) = Truth.Ref<Health>(Rival) with { CurrentValue = 0, IsDead = true };
        Pass(3);
        if (left == "is killed") Kill(Save);
        else BreakConnection();
        UntilTheRelay(static () => IsAtHome);
        if (left == "gives it up") PlayerDataManager.Instance!.Belongings.Raids.Single().IsGivenUp = true;
        Frame(5);
        Assert.DoesNotContain("smg", Things());
        if (when == "after a minute") Pass(75);
        if (when == "when the server has begun anew")
        {
            EndRelay();
            StartRelay();
            Cable.Relay = Port;
        }

        if (when == "after the next raid")
        {
            MultiplayerManager.Instance!.ConnectToSessionGame("alone", 1);
            UntilTheRelay(static () => HasBegun);
            Cable.IsOut = false;
            Pass(5);
            MultiplayerManager.Instance.DisconnectAndReturnToLobby();
        }

        Cable.IsOut = false;
        UntilToldAtHome("Your raid is over");
        Frame(5);
        Assert.Equal((isBack, isBack ? 0 : 1), (Things().Contains("smg"), Lost.All.Count(static lost => ItemConfigs.ConfigOf(lost.LoadoutInfoSave.Weapon)!.ItemId == "smg")));
        if (isBack && when != "after the next raid") Assert.Equal(things, Things());

        // The raid is settled for good: after the next start nothing more comes.
        Kill(Save);
        UntilTheRelay(static () => IsAtHome);
        Cable.IsOut = false;
        Pass(5);
        Assert.DoesNotContain("Your raid is over", Words());
        Assert.Equal(isBack, Things().Contains("smg"));
    }

    /// <summary>The connection is dead when the player boards the helicopter, and stays dead for more than a minute.</summary>
    [Fact]
    public void Who_was_flown_out_without_seeing_it_has_all_that_he_had_there()
    {
        StartAtHome();
        TakeUp("smg");
        BeginBesideStranger();
        var me = Q.Me;
        Pass(3);
        BreakConnection();
        Truth.Heap.List(Truth.Ref<Inventory>(me).InventoryItems).Add(ItemConfigs.Make(GameAssets.Find<ItemConfig>("rifle")));
        Truth.Ref<PlayerLink>(me).Gold = 70;
        Truth.Ref<PlayerCharacter>(me).Extracted = true;
        var gold = ResourceManager.Instance!.Gold.Amount;
        Pass(75);
        Cable.IsOut = false;
        UntilTheRelay(static () => IsAtHome && UIManager.Instance!.GetScreen<ExploreSuccessPopup>() is { IsOpen: true });
        Frame(5);
        Assert.Equal((gold + 70, 1), (ResourceManager.Instance.Gold.Amount, PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidCompleted));
        Assert.Contains("rifle", Things());
        Assert.Contains("smg", Things());
        Assert.Empty(Lost.All);
    }

    /// <summary>The game may just be asking the relay about the last raid when the player sets out again. It has to stop that first: otherwise, the relay would
    /// end the new connection.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    [InlineData(150)]
    public void Who_has_given_up_a_raid_gets_into_the_next_one_as_soon_as_his_line_is_there(int framesAtHome)
    {
        StartAtHome();
        BeginAlone();
        BreakConnection();
        PlayerDataManager.Instance!.Belongings.Raids.Single().IsGivenUp = true;
        UntilTheRelay(() => framesAtHome-- <= 0);
        Cable.IsOut = false;
        MultiplayerManager.Instance!.ConnectToSessionGame("next", "", 1, MultiplayerManager.SessionMode.Networked);
        UntilTheRelay(static () => HasBegun || Asks("OK!"));
        Pass(2);
        Assert.True(HasBegun && MultiplayerManager.Instance.IsOnline());
    }

    private EntityHandle Rival => Q.Players.Single(static player => GameManager.Instance!.GetName(player) == "Wim_");
}
