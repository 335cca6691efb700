using QZAds.Ads;

namespace Draskel.Client;

/// <summary>Finds out whether the game loses or doubles what a player owns. It adds up what he was promised, subtracts what he has paid and lost, and compares
/// the result with what he has at home. It never uses the game's own sums.</summary>
public sealed class OwnershipAudit
{
    const float LooksEvery = .25f, Patience = 1.5f;
    const int SavesUnderWay = 4;
    const string Gold = "gold", Gems = "gems", Scraps = "scraps";

    static readonly ItemType[] keepable =
        [ItemType.Weapon, ItemType.Armor, ItemType.Passive, ItemType.QuickActionItem, ItemType.Outfit, ItemType.Utility];

    enum Place { Home, Raid, Decided }

    /// <summary>What the audit has noted. It is saved, so that it is still there after a restart.</summary>
    public sealed class AuditRecord
    {
        /// <summary>What the player owns, by the names of items and currencies, without what he has with him in a raid. Null: not counted yet.</summary>
        public Dictionary<string, int>? Safe { get; set; }

        /// <summary>What the player would own after loading one of the last saves. The newest is the last one.</summary>
        public List<Dictionary<string, int>> Saves { get; set; } = [];

        /// <summary>Whether a raid or a purchase is under way. If the program ends now, one of <c>Saves</c> has to be right.</summary>
        public bool IsOpen { get; set; }

        /// <summary>Skills that are paid and not yet learnt.</summary>
        public HashSet<string> Building { get; set; } = [];

        /// <summary>Numbers that may never fall, such as experience.</summary>
        public Dictionary<string, int> Reached { get; set; } = [];
        public Dictionary<string, int> Earned { get; set; } = [];
        public Dictionary<string, int> Spent { get; set; } = [];
        public int Lost { get; set; }
        public int Doubled { get; set; }
    }

    readonly AuditRecord book;
    readonly List<InventoryItem> taken = [], worn = [], waiting = [];
    Place place;
    bool hasBegun, isUnsure;
    int scrapsBefore, entry;
    string lastNote = "the program's start";
    float nextLook, wrongFor;

    public OwnershipAudit(AuditRecord book)
    {
        this.book = book;
        if (book.IsOpen)
        {
            book.Safe = book.Saves.LastOrDefault();
            book.IsOpen = false;
            isUnsure = true;
        }
        SaveManager.OnSave.Subscribe(this, _ =>
        {
            if (book.Safe == null) return;
            var save = place == Place.Raid ? Sum(book.Safe, worn) : new(book.Safe);

            // If the program ends now, the raid is called off, and the player gets back what he paid for it.
            save[Gold] = save.GetValueOrDefault(Gold) + entry;
            book.Saves.Add(save);
            if (book.Saves.Count > SavesUnderWay) book.Saves.RemoveAt(0);
        });
        GameManager.OnStateChange.Subscribe(this, Follow);
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            hasBegun &= raid.End != RaidEnd.CalledOff;
            if (raid.End == RaidEnd.Won) GetOut(Q.FV);
            else Fall();
            SettleEntry();
        });
        FollowDeals();
    }

    /// <summary>Raised with a description when the player has too little or too much of something.</summary>
    public Notice<string> Faulty { get; } = new();

    /// <summary>Whether the player owns now what he should. Ask this only while he is at home.</summary>
    public bool IsRight()
    {
        Look();
        return wrongFor == 0;
    }

    /// <summary>Call this before the program is ended in the middle of a purchase or a raid. After the restart, either all of it may count or
    /// nothing.</summary>
    public void Break() => book.IsOpen = true;

    /// <summary>Adds what the player has got. Below 0: what he has given away.</summary>
    public void Note(string why, string thing, int amount)
    {
        if (amount == 0 || book.Safe == null) return;
        lastNote = why;
        book.Safe[thing] = book.Safe.GetValueOrDefault(thing) + amount;
        if (thing != Gold) return;
        var side = amount > 0 ? book.Earned : book.Spent;
        side[why] = side.GetValueOrDefault(why) + Math.Abs(amount);
    }

    /// <summary>Adds an item that the player has got. Coins and trinkets become gold. What can't be kept doesn't count.</summary>
    public void Note(string why, in InventoryItem item)
    {
        var config = ItemConfigs.ConfigOf(item)!;
        if (config is CoinConfig) Note(why, Gold, item.StackSize);
        else if (config is TrinketConfig { ResourceType: ResourceType.Gold } trinket) Note(why, Gold, trinket.ResourceAmount);
        else if (keepable.Contains(config.ItemType)) Note(why, config.ID, 1);
    }

    public void Note(string why, ResourceType money, int amount) =>
        Note(why, money switch { ResourceType.Gold => Gold, ResourceType.HardCurrency => Gems, _ => Scraps }, amount);

    /// <summary>Call it after each frame.</summary>
    public void Step()
    {
        if (GameManager.Instance is not { LocalView: not null } || !Q.IsRunning || !Q.FP.Exists(Q.Me)) return;
        NoteScrapped();
        if (GameManager.IsAtHome)
        {
            if (Clock.Time >= nextLook && UIManager.Instance is { LoadingScreen.Active: false }) Look();
        }
        else if (place == Place.Home) SetOut();
        else hasBegun |= Q.IsPlaying;
    }

    void FollowDeals()
    {
        ShopManager.OnItemBuy.Subscribe(this, (item, _) =>
        {
            Note("shop", Gold, -ShopManager.Instance!.Shop.GetPriceShop(item).Amount);
            Note("shop", item);
        });
        BattlePassManager.OnStaticCollectReward.Subscribe(this, won => Take("battle pass", won.Reward));
        MissionManager.OnStaticMissionCollected.Subscribe(this, done =>
        {
            foreach (var reward in done.Rewards) Take("missions", reward);
        });
        MissionManager.OnCall.Subscribe(this, calls =>
        {
            const string pay = "Tutorial.GiveResourceGold ";
            foreach (var call in calls)
                if (call.StartsWith(pay, StringComparison.Ordinal)) Note("missions", Gold, int.Parse(call[pay.Length..]));
        });
        AdEvents.RewardedRevenuePaid.Subscribe(this, ad =>
        {
            if (ad.Placement != "rewarded_product") return;
            var shop = ShopManager.Instance!.Products;
            foreach (var product in shop.All.OfType<Product_Currency>())
                if (product.priceType == Product.PriceType.Rewarded && shop.TimeBeforeEnable(product) == TimeSpan.Zero)
                    Note("ads", product.resource, product.amount);
        });
        SkillTreeManager.OnChanged.Subscribe(this, () =>
        {
            foreach (var upgrade in SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All))
                if (!upgrade.IsInProcess()) book.Building.Remove(upgrade.IDUpgrade);
                else if (book.Building.Add(upgrade.IDUpgrade))
                    foreach (var cost in upgrade.UpgradeLink.GetNextStep()!.Price) Note("skills", cost.Currency, -cost.Amount);
        });
        SellButton.onSold.Subscribe(this, (tile, paid) =>
        {
            Note("scrap", tile.Config.ID, -1);
            Note("scrap", Scraps, paid);
        });
    }

    void Take(string why, Reward reward)
    {
        if (reward.Type == TypeReward.Ressource) Note(why, reward.Ressource, reward.Amount);
        else if (reward.Type == TypeReward.Item)
            Note(why, ItemDatabase.Make(GameAssets.All.Find<ItemConfig>(reward.Item.Id)!) with { StackSize = (ushort)reward.Amount });
    }

    void Follow(GameManager.State state)
    {
        Fall();
        SettleEntry();
        place = Place.Home;
        book.IsOpen = state == GameManager.State.Game;
        hasBegun = false;
        if (state != GameManager.State.Game) return;
        entry = GameManager.Instance!.PlayData.cost;
        Note("entries", Gold, -entry);
    }

    /// <summary>Notes that the player gets back what he has paid for a raid that never began.</summary>
    void SettleEntry()
    {
        if (!hasBegun) Note("entries", Gold, entry);
        entry = 0;
    }

    void SetOut()
    {
        place = Place.Raid;
        hasBegun = false;
        book.IsOpen = true;
        lastNote = $"a raid in {GameManager.Instance!.PlayData.id}";
        taken.Clear();
        taken.AddRange(With(Q.FV));
        worn.Clear();
        worn.AddRange(Worn(Q.FV));

        // In the first lesson each player is given a weapon, whatever he has at home.
        if (GameManager.Instance.PlayData.id == PlayData.Intro) taken.RemoveAll(static item => IsFreeWeapon(item));
        book.Safe ??= Sum(AtHome(), taken);
        foreach (var item in taken)
        {
            var name = ItemConfigs.ConfigOf(item)!.ID;
            var left = book.Safe.GetValueOrDefault(name) - 1;

            // A player who comes unarmed is given a pistol, which he didn't own.
            book.Safe[name] = IsFreeWeapon(item) ? Math.Max(0, left) : left;
        }
    }

    void GetOut(Frame frame)
    {
        if (place != Place.Raid) return;
        place = Place.Decided;
        book.IsOpen = false;
        foreach (var item in With(frame)) Note("raids", item);
        Note("raids", Gold, frame.Ref<PlayerLink>(Q.Me).Gold);
    }

    /// <summary>The player has fallen, or left without the helicopter. Outfits are never lost, and a raid that hasn't begun costs nothing.</summary>
    void Fall()
    {
        if (place != Place.Raid) return;
        place = Place.Decided;
        book.IsOpen = false;
        foreach (var item in taken)
            if (!hasBegun || ItemConfigs.ConfigOf(item)!.ItemType == ItemType.Outfit) Note("raids", item);
    }

    void Look()
    {
        nextLook = Clock.Time + LooksEvery;
        LookBack();
        var found = Sum(AtHome(), With(Q.FP).Concat(Lying(Q.FP)));
        book.Safe ??= found;
        if (isUnsure && book.Saves.Find(save => !Compare(save, found).Any()) is { } held) book.Safe = new(held);
        var wrong = Compare(book.Safe, found);
        wrongFor = wrong.Any() ? wrongFor + LooksEvery : 0;
        isUnsure &= wrongFor > 0;
        if (wrongFor < Patience) return;
        foreach (var (thing, more) in wrong.ToArray())
        {
            if (more > 0) book.Doubled += more;
            else book.Lost -= more;
            Faulty.Raise($"{Math.Abs(more)} {thing} {(more > 0 ? "too many" : "missing")} after {lastNote}");
        }
        book.Safe = found;
        wrongFor = 0;
    }

    void LookBack()
    {
        var game = GameManager.Instance!;
        Check("experience", LevelManager.Instance!.CurrentXP);
        Check("chapters", game.StoryIndex);
        Check("open maps", game.PlayDataInfo.availablePlayDatas.Count(raid => !game.IsWorldLock(raid.id)));
        var skills = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All);
        Check("skills", skills.Sum(static upgrade => upgrade.UpgradeLink.CurrentLevel));

        void Check(string what, int now)
        {
            if (book.Reached.GetValueOrDefault(what) is var before && now < before && !isUnsure)
            {
                book.Lost += before - now;
                Faulty.Raise($"{before - now} {what} gone after {lastNote}");
            }
            book.Reached[what] = now;
        }
    }

    static IEnumerable<(string Thing, int More)> Compare(Dictionary<string, int> wanted, Dictionary<string, int> found) =>
        found.Keys.Union(wanted.Keys).Select(thing => (thing, found.GetValueOrDefault(thing) - wanted.GetValueOrDefault(thing)))
            .Where(static each => each.Item2 != 0);

    /// <summary>Notes which items the button "Scrap all" has removed: the game raises no event for it.</summary>
    void NoteScrapped()
    {
        var left = PlayerDataManager.Instance!.Stash.Overflow.InventoryItems;
        var scraps = ResourceManager.Instance!.scraps.amount;
        var worth = waiting.Sum(static item => Upgrades.ScrapValueOf(item));
        if (left.Count == 0 && worth > 0 && scraps == scrapsBefore + worth)
        {
            foreach (var item in waiting) Note("scrap", ItemConfigs.ConfigOf(item)!.ID, -1);
            Note("scrap", Scraps, worth);
        }
        waiting.Clear();
        waiting.AddRange(left);
        scrapsBefore = scraps;
    }

    static bool IsFreeWeapon(in InventoryItem item) => item.Config.Id == GameAssets.Rules.Items.BasicWeaponConfig.Id;

    static Dictionary<string, int> AtHome()
    {
        var money = ResourceManager.Instance!;
        return Sum(new() { [Gold] = money.gold.amount, [Gems] = money.hardCurrency.amount, [Scraps] = money.scraps.amount },
            PlayerDataManager.Instance!.Stash.Items);
    }

    static Dictionary<string, int> Sum(Dictionary<string, int> things, IEnumerable<InventoryItem> more)
    {
        var sum = new Dictionary<string, int>(things);
        foreach (var item in more)
            if (ItemConfigs.ConfigOf(item)?.ID is { } name) sum[name] = sum.GetValueOrDefault(name) + 1;
        return sum;
    }

    static IEnumerable<InventoryItem> Worn(Frame frame)
    {
        foreach (var slot in LoadoutSlot.All)
            if (EquipmentSlots.ItemOf(frame, Q.Me, slot.Slot) is var item && !item.IsNull()) yield return item;
    }

    static List<InventoryItem> With(Frame frame)
    {
        List<InventoryItem> all = [.. Worn(frame)];
        if (frame.TryGet(Q.Me, out Inventory bag)) all.AddRange(frame.Heap.List(bag.InventoryItems).Span);
        if (frame.TryGet(Q.Me, out PlayerCharacter me) && frame.TryGet(me.PocketSlots, out Inventory pocket))
            all.AddRange(frame.Heap.List(pocket.InventoryItems).Span);
        return all;
    }

    static List<InventoryItem> Lying(Frame frame)
    {
        List<InventoryItem> all = [];
        foreach (var entity in frame.Each<Pickable>()) all.Add(frame.Ref<Pickable>(entity).InventoryItem);
        return all;
    }
}
