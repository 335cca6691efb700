namespace Draskel.Accounts;

/// <summary>Something that the player has done, or that has happened to him. Each deed is reported once, when it is certain.</summary>
public abstract record Deed;

// These deeds are done at home, some of them also in raids.
public sealed record FriendAdded : Deed;
public sealed record BuildingOpened(string Building) : Deed;
public sealed record ItemBought(ItemType Type) : Deed;
public sealed record ItemScrapped : Deed;
public sealed record ItemUpgraded(ItemType Type) : Deed;
public sealed record ItemAutoTransferred : Deed;
public sealed record ItemEquipped(EquipmentSlotType Slot) : Deed;
public sealed record TabChosen(ItemType Type) : Deed;
public sealed record ScreenOpened(ScreenType Screen) : Deed;
public sealed record ScreenClosed(ScreenType Screen) : Deed;
public sealed record RewardCollected(string Id) : Deed;
public sealed record PassBegun : Deed;
public sealed record AppearanceChanged : Deed;
public sealed record LevelGained : Deed;
public sealed record SkillUpgraded(string Id) : Deed;
public sealed record MoneySpent(ResourceType Currency, int Amount) : Deed;
public sealed record RaidSelected(string Id) : Deed;

// These deeds are done in raids, some of them also at home.
public sealed record RaidStarted(int SquadSize) : Deed;
public sealed record EnemyKilled(AssetGuid Enemy) : Deed;
public sealed record EnemyKilledByBarrel : Deed;
public sealed record TargetDestroyed(EntityHandle Target) : Deed;
public sealed record PlayerDefeated : Deed;
public sealed record AllyRevived : Deed;
public sealed record Dashed : Deed;
public sealed record QuickItemUsed(AssetGuid Item) : Deed;
public sealed record CrateOpened(CrateType Crate) : Deed;
public sealed record GoldPickedUp(int Amount) : Deed;

/// <summary><c>WasOwn</c>: the player had dropped the item himself.</summary>
public sealed record ItemPickedUp(AssetGuid Item, ItemType Type, bool WasOwn) : Deed;
public sealed record ScoreReached : Deed;
public sealed record HelicopterCalled : Deed;
public sealed record TimeRanOut : Deed;
public sealed record Extracted : Deed;
public sealed record Died : Deed;

/// <summary>The player has left a raid that was still running.</summary>
public sealed record Deserted : Deed;

public enum CrateType { All = 0, Big = 1, Solo = 2, DropPod = 3 }

/// <summary>The kinds of screens that missions and other code can name.</summary>
public enum ScreenType { Other = 0, StashScreen = 1, BattlePassScreen = 2, SkillTreeScreen = 3, ShopScreen = 4, SelectRaid = 5 }
