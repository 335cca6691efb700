namespace Draskel.Client.Subjects;

/// <summary>Builds the managers and screens for all that the player earns, buys and learns.</summary>
public static class Economy
{
    public static Node[] Managers() =>
    [
        new("Currencies") { new ResourceManager() },
        new("Level") { new LevelManager(), new KillXp() },
        new("Skills") { new SkillTreeManager() },
        new("Shop") { new ShopManager() },
        new("Rewards") { new RewardManager(), new BattlePassManager() },
    ];

    public static UiRect[] Screens() =>
        [SkillTreeScreen.Build(), ShopUI.Build(), CurrencyShopScreen.Build(), BattlePassScreen.Build(), LevelUpScreen.Build(), DynamicCurrencyDisplayer.Build()];
}
