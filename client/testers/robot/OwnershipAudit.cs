using QZAds.Ads;

namespace Draskel.Client;

/// <summary>Finds out whether the game loses or doubles what a player owns. It adds up what he was promised, subtracts what he has paid and lost, and compares
/// the result with what he has at home. It never uses the game's own sums.</summary>
public sealed class OwnershipAudit
{
    private const float LooksEvery = .25f, Patience = 1.5f;
    private const int SavesUnderWay = 4;
    private const string Gold = "gold", Gems = "gems", Scraps = "scraps";

    private static readonly ItemType[] Keepable =
        [ItemType.Weapon, ItemType.Armor, ItemType.Passive, ItemType.QuickActionItem, ItemType.Outfit, ItemType.Utility];

    private enum Place { Home, Raid, Decided }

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

    private readonly AuditRecord _book;
    private readonly List<InventoryItem> _taken = [], _worn = [], _waiting = [];
    private Place _place;
    private bool _hasBegun, _isUnsure;
    private int _scrapsBefore, _entry;
    private string _lastNote = "the program's start";
    private float _nextLook, _wrongFor;

    public OwnershipAudit(AuditRecord book)
    {
        _book = book;
        if (book.IsOpen)
        {
            book.Safe = book.Saves.LastOrDefault();
            book.IsOpen = false;
            _isUnsure = true;
        }
        SaveManager.OnSave.Subscribe(this, _ =>
        {
            if (book.Safe == null) return;
            var save = _place == Place.Raid ? Sum(book.Safe, _worn) : new(book.Safe);

            // If the program ends now, the raid is called off, and the player gets back what he paid for it.
            save[Gold] = save.GetValueOrDefault(Gold) + _entry;
            book.Saves.Add(save);
            if (book.Saves.Count > SavesUnderWay) book.Saves.RemoveAt(0);
        });
        GameManager.OnStateChange.Subscribe(this, Follow);
        RaidEndManager.OnOver.Subscribe(this, raid =>
        {
            _hasBegun &= raid.End != RaidEnd.CalledOff;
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
        return _wrongFor == 0;
    }

    /// <summary>Call this before the program is ended in the middle of a purchase or a raid. After the restart, either all of it may count or
    /// nothing.</summary>
    public void Break() => _book.IsOpen = true;

    /// <summary>Adds what the player has got. Below 0: what he has given away.</summary>
    public void Note(string why, string thing, int amount)
    {
        if (amount == 0 || _book.Safe == null) return;
        _lastNote = why;
        _book.Safe[thing] = _book.Safe.GetValueOrDefault(thing) + amount;
        if (thing != Gold) return;
        var side = amount > 0 ? _book.Earned : _book.Spent;
        side[why] = side.GetValueOrDefault(why) + Math.Abs(amount);
    }

    /// <summary>Adds an item that the player has got. Coins and trinkets become gold. What can't be kept doesn't count.</summary>
    public void Note(string why, in InventoryItem item)
    {
        var config = ItemConfigs.ConfigOf(item)!;
        if (config is CoinConfig) Note(why, Gold, item.StackSize);
        else if (config is TrinketConfig { ResourceType: ResourceType.Gold } trinket) Note(why, Gold, trinket.ResourceAmount);
        else if (Keepable.Contains(config.ItemType)) Note(why, config.ItemId, 1);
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
            if (Clock.Time >= _nextLook && UIManager.Instance is { LoadingScreen.Active: false }) Look();
        }
        else if (_place == Place.Home) SetOut();
        else _hasBegun |= Q.IsPlaying;
    }

    private void FollowDeals()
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
            foreach (var product in shop.All.OfType<ProductCurrency>())
                if (product.PriceType == Product.PriceKind.Rewarded && shop.TimeBeforeEnable(product) == TimeSpan.Zero)
                    Note("ads", product.Resource, product.Amount);
        });
        SkillTreeManager.OnChanged.Subscribe(this, () =>
        {
            foreach (var upgrade in SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All))
                if (!upgrade.IsInProcess()) _book.Building.Remove(upgrade.IdUpgrade);
                else if (_book.Building.Add(upgrade.IdUpgrade))
                    foreach (var cost in upgrade.UpgradeLink.GetNextStep()!.Price) Note("skills", cost.Currency, -cost.Amount);
        });
        SellButton.OnSold.Subscribe(this, (tile, paid) =>
        {
            Note("scrap", tile.Config.ItemId, -1);
            Note("scrap", Scraps, paid);
        });
    }

    private void Take(string why, Reward reward)
    {
        if (reward.Type == TypeReward.Resource) Note(why, reward.Resource, reward.Amount);
        else if (reward.Type == TypeReward.Item)
            Note(why, ItemDatabase.Make(GameAssets.All.Find<ItemConfig>(reward.Item.Id)!) with { StackSize = (ushort)reward.Amount });
    }

    private void Follow(GameManager.State state)
    {
        Fall();
        SettleEntry();
        _place = Place.Home;
        _book.IsOpen = state == GameManager.State.Game;
        _hasBegun = false;
        if (state != GameManager.State.Game) return;
        _entry = GameManager.Instance!.PlayData.Cost;
        Note("entries", Gold, -_entry);
    }

    /// <summary>Notes that the player gets back what he has paid for a raid that never began.</summary>
    private void SettleEntry()
    {
        if (!_hasBegun) Note("entries", Gold, _entry);
        _entry = 0;
    }

    private void SetOut()
    {
        _place = Place.Raid;
        _hasBegun = false;
        _book.IsOpen = true;
        _lastNote = $"a raid in {GameManager.Instance!.PlayData.RaidId}";
        _taken.Clear();
        _taken.AddRange(With(Q.FV));
        _worn.Clear();
        _worn.AddRange(Worn(Q.FV));

        // In the first lesson each player is given a weapon, whatever he has at home.
        if (GameManager.Instance.PlayData.RaidId == PlayData.Intro) _taken.RemoveAll(static item => IsFreeWeapon(item));
        _book.Safe ??= Sum(AtHome(), _taken);
        foreach (var item in _taken)
        {
            var name = ItemConfigs.ConfigOf(item)!.ItemId;
            var left = _book.Safe.GetValueOrDefault(name) - 1;

            // A player who comes unarmed is given a pistol, which he didn't own.
            _book.Safe[name] = IsFreeWeapon(item) ? Math.Max(0, left) : left;
        }
    }

    private void GetOut(Frame frame)
    {
        if (_place != Place.Raid) return;
        _place = Place.Decided;
        _book.IsOpen = false;
        foreach (var item in With(frame)) Note("raids", item);
        Note("raids", Gold, frame.Ref<PlayerLink>(Q.Me).Gold);
    }

    /// <summary>The player has fallen, or left without the helicopter. Outfits are never lost, and a raid that hasn't begun costs nothing.</summary>
    private void Fall()
    {
        if (_place != Place.Raid) return;
        _place = Place.Decided;
        _book.IsOpen = false;
        foreach (var item in _taken)
            if (!_hasBegun || ItemConfigs.ConfigOf(item)!.ItemType == ItemType.Outfit) Note("raids", item);
    }

    private void Look()
    {
        _nextLook = Clock.Time + LooksEvery;
        LookBack();
        var found = Sum(AtHome(), With(Q.FP).Concat(Lying(Q.FP)));
        _book.Safe ??= found;
        if (_isUnsure && _book.Saves.Find(save => !Compare(save, found).Any()) is { } held) _book.Safe = new(held);
        var wrong = Compare(_book.Safe, found);
        _wrongFor = wrong.Any() ? _wrongFor + LooksEvery : 0;
        _isUnsure &= _wrongFor > 0;
        if (_wrongFor < Patience) return;
        foreach (var (thing, more) in wrong.ToArray())
        {
            if (more > 0) _book.Doubled += more;
            else _book.Lost -= more;
            Faulty.Raise($"{Math.Abs(more)} {thing} {(more > 0 ? "too many" : "missing")} after {_lastNote}");
        }
        _book.Safe = found;
        _wrongFor = 0;
    }

    private void LookBack()
    {
        var game = GameManager.Instance!;
        Check("experience", LevelManager.Instance!.CurrentXP);
        Check("chapters", game.StoryIndex);
        Check("open maps", game.PlayDataInfo.AvailablePlayData.Count(raid => !game.IsWorldLock(raid.RaidId)));
        var skills = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All);
        Check("skills", skills.Sum(static upgrade => upgrade.UpgradeLink.CurrentLevel));

        void Check(string what, int now)
        {
            if (_book.Reached.GetValueOrDefault(what) is var before && now < before && !_isUnsure)
            {
                _book.Lost += before - now;
                Faulty.Raise($"{before - now} {what} gone after {_lastNote}");
            }
            _book.Reached[what] = now;
        }
    }

    private static IEnumerable<(string Thing, int More)> Compare(Dictionary<string, int> wanted, Dictionary<string, int> found) =>
        found.Keys.Union(wanted.Keys).Select(thing => (thing, found.GetValueOrDefault(thing) - wanted.GetValueOrDefault(thing)))
            .Where(static each => each.Item2 != 0);

    /// <summary>Notes which items the button "Scrap all" has removed: the game raises no event for it.</summary>
    private void NoteScrapped()
    {
        var left = PlayerDataManager.Instance!.Stash.Overflow.InventoryItems;
        var scraps = ResourceManager.Instance!.Scraps.Amount;
        var worth = _waiting.Sum(static item => Upgrades.ScrapValueOf(item));
        if (left.Count == 0 && worth > 0 && scraps == _scrapsBefore + worth)
        {
            foreach (var item in _waiting) Note("scrap", ItemConfigs.ConfigOf(item)!.ItemId, -1);
            Note("scrap", Scraps, worth);
        }
        _waiting.Clear();
        _waiting.AddRange(left);
        _scrapsBefore = scraps;
    }

    private static bool IsFreeWeapon(in InventoryItem item) => item.Config.Id == GameAssets.Rules.Items.BasicWeaponConfig.Id;

    private static Dictionary<string, int> AtHome()
    {
        var money = ResourceManager.Instance!;
        return Sum(new() { [Gold] = money.Gold.Amount, [Gems] = money.HardCurrency.Amount, [Scraps] = money.Scraps.Amount },
            PlayerDataManager.Instance!.Stash.Items);
    }

    private static Dictionary<string, int> Sum(Dictionary<string, int> things, IEnumerable<InventoryItem> more)
    {
        var sum = new Dictionary<string, int>(things);
        foreach (var item in more)
            if (ItemConfigs.ConfigOf(item)?.ItemId is { } name) sum[name] = sum.GetValueOrDefault(name) + 1;
        return sum;
    }

    private static IEnumerable<InventoryItem> Worn(Frame frame)
    {
        foreach (var slot in LoadoutSlot.All)
            if (EquipmentSlots.ItemOf(frame, Q.Me, slot.Slot) is var item && !item.IsNull()) yield return item;
    }

    private static List<InventoryItem> With(Frame frame)
    {
        List<InventoryItem> all = [.. Worn(frame)];
        if (frame.TryGet(Q.Me, out Inventory bag)) all.AddRange(frame.Heap.List(bag.InventoryItems).Span);
        if (frame.TryGet(Q.Me, out PlayerCharacter me) && frame.TryGet(me.PocketSlots, out Inventory pocket))
            all.AddRange(frame.Heap.List(pocket.InventoryItems).Span);
        return all;
    }

    private static List<InventoryItem> Lying(Frame frame)
    {
        List<InventoryItem> all = [];
        foreach (var entity in frame.Each<Pickable>()) all.Add(frame.Ref<Pickable>(entity).InventoryItem);
        return all;
    }
}
