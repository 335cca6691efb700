/*
 * Offers cheats as properties and methods that DebugOptionRow reads by reflection: a property
 * becomes an editor, a method a button. Money, experience, rating and skills go straight to their
 * managers, while killing, reviving and immortality are sent as commands for the player's entity,
 * Q.Me. The managers must exist before a row is built, because it reads its property at once.
 */
using System.ComponentModel;

namespace Draskel.Client;

// Cheats: immortality, killing, reviving, money, experience, rating, skills and items.
public sealed partial class DebugOptions
{
    private const int MostMoney = 999_999_999, MostXP = 10_000_000;

    /// <summary>
    /// Amounts typed in, kept until their button is pressed. Being static, they outlast a
    /// DebugOptions object.
    /// </summary>
    private static int _playerXPToAdd, _playerXPToSet, _eloToAddOrRemove;

    [Category(CheatCategory)]
    public bool Immortal
    {
        get => GameManager.Instance!.IsImmortalPlayer;
        set
        {
            // The manager's flag is what the getter shows, and the command carries the same value
            // to the session. Setting only one would let them differ.
            GameManager.Instance!.IsImmortalPlayer = value;
            Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = value });
        }
    }

    /// <summary>
    /// Sets the balance instead of adding to it. The range holds for steps too: 999,999,950 plus
    /// 100 ends at 999,999,999.
    /// </summary>
    [Category(CheatCategory), Increment(100), NumberRange(0, MostMoney)]
    public int Gold { get => Money.Gold.Amount; set => Money.Gold.Set(value); }

    [Category(CheatCategory), DisplayName("HC"), Increment(100), NumberRange(0, MostMoney)]
    public int HardCurrency { get => Money.HardCurrency.Amount; set => Money.HardCurrency.Set(value); }

    [Category(CheatCategory), Increment(100), NumberRange(0, MostMoney)]
    public int Scraps { get => Money.Scraps.Amount; set => Money.Scraps.Set(value); }

    [Category(CheatCategory), Sort(100), Increment(100), NumberRange(0, MostXP)]
    public int XpToAdd { get => _playerXPToAdd; set => _playerXPToAdd = value; }

    [Category(CheatCategory), Sort(200), Increment(100), NumberRange(0, MostXP)]
    public int XpToSet { get => _playerXPToSet; set => _playerXPToSet = value; }

    /// <summary>
    /// Has no NumberRange, so the row allows the whole range of int. A negative number takes rating
    /// away.
    /// </summary>
    [Category(CheatCategory), Sort(300), Increment(100)]
    public int EloToAdd { get => _eloToAddOrRemove; set => _eloToAddOrRemove = value; }

    /// <summary>
    /// Without a setter, the row only shows it.
    /// </summary>
    [Category(CheatCategory), Sort(302)] public int Elo => SocialManager.Instance!.Rating.Elo;

    private static ResourceManager Money => ResourceManager.Instance!;

    [Category(CheatCategory), DisplayName("/Kill")] public void KillAllEnemies() => Send(new KillAllEnemiesCommand { Killer = Q.Me });
    [Category(CheatCategory)] public void Unalive() => Send(new UnaliveCommand { Entity = Q.Me });
    [Category(CheatCategory), Sort(101)] public void AddXP() => LevelManager.Instance!.AddXPDirect(_playerXPToAdd);
    [Category(CheatCategory), Sort(201)] public void SetLevelXP() => LevelManager.Instance!.SetLevelWithXP(_playerXPToSet);

    /// <summary>
    /// The button doesn't wait for the change to end, so Elo may still show the old rating just
    /// afterwards.
    /// </summary>
    [Category(CheatCategory), Sort(301)]
    public void AddElo() => MainThread.Forget(SocialManager.Instance!.Rating.AddOrRemoveELO(_eloToAddOrRemove), "Changing the rating");

    [Category(CheatCategory)] public void UnlockAllSkillTreePlayer() => SkillTreeManager.Instance!.Skills.UnlockAllPlayer();
    [Category(CheatCategory)] public void CleanAllSkillTree() => SkillTreeManager.Instance!.Skills.CleanAll();

    /// <summary>Copies the backpack's items into the stash. The session keeps its own.</summary>
    [Category(CheatCategory)]
    public void TransferItemsFromBagToStash()
    {
        // Does nothing without a running session or while the player's entity doesn't exist.
        // Q.IsRunning is asked first, so that Q.FP is read only during a session.
        if (!Q.IsRunning || !Q.FP.Exists(Q.Me)) return;
        var items = new LoadoutInfo(Q.Me, Q.FP).Backpack;
        foreach (var item in items) Log.Info($"Extracting {ItemConfigs.ConfigOf(item)?.ItemId} x{item.StackSize}");
        PlayerDataManager.Instance!.Stash.AddInventoryItems(items);
    }

    /// <summary>Adds ten random weapons, armours and quick items.</summary>
    [Category(CheatCategory)]
    public void AddItems() => PlayerDataManager.Instance!.Stash.AddInventoryItems(Enumerable.Range(0, 10)
        .Select(static _ => GameAssets.Rules.Catalogue.GetRandomItemOfType(ItemType.Weapon, ItemType.Armor, ItemType.QuickActionItem)));

    [Alone] public void Revive() => Send(new CommandRevive { EntityRef = Q.Me });
}
