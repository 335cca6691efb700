namespace Draskel.Accounts;

/// <summary>A shelf of the shop, or what a daily deal is taken from. <c>FreeItem</c> is only the latter, and nothing is sold as an outfit yet.</summary>
public enum ShopCategorie { Weapon = 0, Gear = 1, Armor = 2, Items = 3, DailyDeal = 4, Outfit = 5, FreeItem = 6 }
