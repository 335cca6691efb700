using System.ComponentModel;

namespace Draskel.Client;

// Cheats: immortality, killing, reviving, money, experience, rating, skills and items.
public sealed partial class DebugOptions
{
    const int MostMoney = 999_999_999, MostXP = 10_000_000;

    static int playerXPToAdd, playerXPToSet, eloToAddOrRemove;

    [Category(CheatCategory)]
    public bool _immortal
    {
        get => GameManager.Instance!.IsImmortalPlayer;
        set
        {
            GameManager.Instance!.IsImmortalPlayer = value;
            Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = value });
        }
    }

    [Category(CheatCategory), Increment(100), NumberRange(0, MostMoney)]
    public int gold { get => Money.gold.amount; set => Money.gold.Set(value); }

    [Category(CheatCategory), DisplayName("HC"), Increment(100), NumberRange(0, MostMoney)]
    public int hardCurrency { get => Money.hardCurrency.amount; set => Money.hardCurrency.Set(value); }

    [Category(CheatCategory), Increment(100), NumberRange(0, MostMoney)]
    public int scraps { get => Money.scraps.amount; set => Money.scraps.Set(value); }

    [Category(CheatCategory), Sort(100), Increment(100), NumberRange(0, MostXP)]
    public int xpToAdd { get => playerXPToAdd; set => playerXPToAdd = value; }

    [Category(CheatCategory), Sort(200), Increment(100), NumberRange(0, MostXP)]
    public int xpToSet { get => playerXPToSet; set => playerXPToSet = value; }

    [Category(CheatCategory), Sort(300), Increment(100)]
    public int eloToAdd { get => eloToAddOrRemove; set => eloToAddOrRemove = value; }

    [Category(CheatCategory), Sort(302)] public int elo => SocialManager.Instance!.Rating.Elo;

    static ResourceManager Money => ResourceManager.Instance!;

    [Category(CheatCategory), DisplayName("/Kill")] public void KillAllEnemies() => Send(new KillAllEnemiesCommand { killer = Q.Me });
    [Category(CheatCategory)] public void Unalive() => Send(new UnaliveCommand { entity = Q.Me });
    [Category(CheatCategory), Sort(101)] public void AddXP() => LevelManager.Instance!.AddXPDirect(playerXPToAdd);
    [Category(CheatCategory), Sort(201)] public void SetLevelXP() => LevelManager.Instance!.SetLevelWithXP(playerXPToSet);

    [Category(CheatCategory), Sort(301)]
    public void AddElo() => MainThread.Forget(SocialManager.Instance!.Rating.AddOrRemoveELO(eloToAddOrRemove), "Changing the rating");

    [Category(CheatCategory)] public void UnlockAllSkilltree_Player() => SkillTreeManager.Instance!.Skills.UnlockAll_Player();
    [Category(CheatCategory)] public void CleanAllSkilltree() => SkillTreeManager.Instance!.Skills.CleanAll();

    /// <summary>Copies the backpack's items into the stash. The session keeps its own.</summary>
    [Category(CheatCategory)]
    public void TransferItemsFromBagToStash()
    {
        if (!Q.IsRunning || !Q.FP.Exists(Q.Me)) return;
        var items = new LoadoutInfo(Q.Me, Q.FP).backpack;
        foreach (var item in items) Log.Info($"Extracting {ItemConfigs.ConfigOf(item)?.ID} x{item.StackSize}");
        PlayerDataManager.Instance!.Stash.AddInventoryItems(items);
    }

    /// <summary>Adds ten random weapons, armours and quick items.</summary>
    [Category(CheatCategory)]
    public void AddItems() => PlayerDataManager.Instance!.Stash.AddInventoryItems(Enumerable.Range(0, 10)
        .Select(static _ => GameAssets.Rules.Catalogue.GetRandomItemOfType(ItemType.Weapon, ItemType.Armor, ItemType.QuickActionItem)));

    [Alone] public void Revive() => Send(new CommandRevive { entityRef = Q.Me });
}
