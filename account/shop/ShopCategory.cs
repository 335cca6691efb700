namespace Draskel.Accounts;

/// <summary>A shelf of the shop, or a group of items from which a daily deal is drawn. <c>FreeItem</c> is only such a group. <c>Outfit</c> isn't used yet: the
/// shop sells no outfits.</summary>
public enum ShopCategory { Weapon = 0, Gear = 1, Armor = 2, Items = 3, DailyDeal = 4, Outfit = 5, FreeItem = 6 }
