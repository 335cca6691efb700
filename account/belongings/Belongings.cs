namespace Draskel.Accounts;

/// <summary>All items that a player owns, wherever they are.</summary>
public sealed partial class Belongings
{
    private readonly RuleContext _rules;
    private readonly Action<int> _earn;
    private Game? _game;
    private SessionKind _stay;
    private Stage _stage;

    /// <summary>What the player wears and carries while <c>IsInSession</c> is false. Otherwise, the session's frame has it.</summary>
    private LoadoutInfo _storedLoadout = new();

    /// <summary>What the player wore at home when <c>Changed</c> was last raised.</summary>
    private readonly LoadoutInfo _announced = new();

    /// <summary>The player had no weapon for this raid, so he got a free one.</summary>
    private bool _hasFreeWeapon;

    /// <summary>Whether the player enters the session's raid for the first time.</summary>
    private bool _isNew;

    public Belongings(RuleContext rules, Action<int> earn)
    {
        _rules = rules;
        _earn = earn;
        Stash = new(rules, earn);
        LostLoadouts = new(rules, lost =>
        {
            var items = lost.GetItems().Select(static item => item with { InstanceId = ItemIdGenerator.Next() });
            Stash.AddInventoryItems(PutOn(items, lost.LoadoutInfoSave));
        });
    }

    /// <summary>What a session means for the items that the player brings.</summary>
    public enum SessionKind
    {
        Home,

        /// <summary>The player can win and lose items.</summary>
        Raid,

        /// <summary>The player loses and wins no items.</summary>
        Match,
    }

    private enum Stage
    {
        /// <summary>What the player owns doesn't depend on a session now: there is none, or it is a match, or it is a raid that has ended for him without
        /// success.</summary>
        Outside,

        /// <summary>The session gets the player's items. His character isn't there yet.</summary>
        SettingOut,

        /// <summary>The session's frame says what the player has.</summary>
        There,

        /// <summary>The helicopter has left with the player. On his way home he may change what he wears.</summary>
        Won,
    }

    public Stash Stash { get; }
    public LostLoadouts LostLoadouts { get; }

    /// <summary>What the player wears at home has changed, by whatever means.</summary>
    public event Action? Changed;

    /// <summary>What the player wears and carries. If a pending command brings an item into the session, takes one out or upgrades one, this already counts as
    /// done.</summary>
    public LoadoutInfo LoadoutInfo => IsInSession ? Look().Loadout : _storedLoadout;

    /// <summary>What the player wears on his way home from a raid that he has won. Null at all other times.</summary>
    public LoadoutInfo? Won => _stage == Stage.Won ? _storedLoadout : null;

    /// <summary>Whether the session's frame says what the player wears and carries.</summary>
    private bool IsInSession => _stage == Stage.There;

    private Frame Frame => _game!.Verified;
    private PlayerHandle Player => PlayerHandle.OfSlot(_game!.LocalSlots[0]);
    private EntityHandle Character => Frame.CharacterOf(Player);

    private List<InventoryItem> InPocket
    {
        get
        {
            if (!Frame.TryGet(Character, out PlayerCharacter player)) return [];
            return Frame.TryGet(player.PocketSlots, out Inventory pocket) ? [.. Frame.Heap.List(pocket.InventoryItems)] : [];
        }
    }

    /// <summary>Call it when a session begins, before the session reads the player's loadout. <c>raid</c>: the raid that the session plays. If the raid has a
    /// kit already, the player is coming back to it.</summary>
    public void Enter(Game game, SessionKind stay, UnfinishedRaid? raid = null)
    {
        _game = game;
        _stay = stay;
        _raid = raid;
        _hasFreeWeapon = false;
        Stash.SanitizeInstanceIds();
        _stage = stay == SessionKind.Match ? Stage.Outside : Stage.SettingOut;
        if (raid?.Kit is { } kit)
        {
            // The player comes back to a raid, in which his character still has the kit. What he has put on at home since then goes into the stash.
            Stash.Keep([.. _storedLoadout.Losable]);
            _storedLoadout = OutfitOf(_storedLoadout);
            _storedLoadout.PutOn(kit);
        }

        if (stay == SessionKind.Raid) TakeFreeWeapon();

        // The raid's record gets the kit before the player's character appears there. Otherwise, a player whose connection breaks before that would have his
        // items both in the raid and at home.
        _isNew = stay == SessionKind.Raid && raid is { Kit: null };
        if (_isNew) Pack(_storedLoadout);
    }

    /// <summary>Call it after every verified tick. True: the player's items have just come into a raid, which has to be saved at once.</summary>
    public bool Step()
    {
        if (_game == null) return false;
        var arrives = _stage == Stage.SettingOut && !Character.IsNone;
        if (arrives) Arrive();
        CheckOldestCommand();
        if (_stay == SessionKind.Home && IsInSession && _pending.Count == 0) AnnounceChange();
        return arrives && _raid != null;
    }

    /// <summary>Call it when the session ends, while its frames can still be read. Items that the player has in an unfinished raid stay in the raid's
    /// record.</summary>
    public void Leave()
    {
        if (_game == null) return;
        if (IsKitInRaid) _storedLoadout = OutfitOf(_storedLoadout);
        else if (_stage is Stage.SettingOut or Stage.There) TakeHome();
        _pending.Clear();
        _stage = Stage.Outside;
        _game = null;
        _raid = null;
        _hasFreeWeapon = false;
        Stash.SanitizeInstanceIds();
    }

    private void AnnounceChange()
    {
        var character = Character;
        var hasChanged = false;
        for (var slot = EquipmentSlotType.Weapon; slot < EquipmentSlotType.All; slot++)
        {
            var item = EquipmentSlots.ItemOf(Frame, character, slot);
            hasChanged |= item.Config != _announced[slot].Config;
            _announced[slot] = item;
        }

        if (hasChanged) Changed?.Invoke();
    }

    private void TakeFreeWeapon()
    {
        _hasFreeWeapon = _storedLoadout.Weapon.IsNull();
        if (!_hasFreeWeapon) return;
        var weapon = _rules.Catalogue.GetInventoryItem(_rules.Items.BasicWeaponConfig.Id);
        _storedLoadout[EquipmentSlotType.Weapon] = weapon with { InstanceId = ItemIdGenerator.Next() };
    }

    private LoadoutInfo WithoutFreeWeapon(LoadoutInfo loadout)
    {
        var own = loadout.Copy();
        if (_hasFreeWeapon && own.Weapon.Config.Id == _rules.Items.BasicWeaponConfig.Id) own[EquipmentSlotType.Weapon] = default;
        return own;
    }

    private void TakeHome()
    {
        var (loadout, loose) = Look();
        _storedLoadout = WithoutFreeWeapon(loadout);
        Stash.Keep(loose);
    }

    private void Arrive()
    {
        _stage = Stage.There;

        // A player who comes back to his raid brings no new items, so the session can't have refused any.
        if (_raid != null && !_isNew) return;
        var missing = FindMissing(new LoadoutInfo(Character, Frame));
        Stash.Keep(missing);
        if (_isNew) Pack(_storedLoadout.Without(missing));
    }

    /// <summary>Writes the kit into the raid's record. <c>things</c> are the player's own items, and not those of the session's frame, which may come from
    /// another machine.</summary>
    private void Pack(LoadoutInfo things)
    {
        (_raid!.Kit = new()).PutOn(WithoutFreeWeapon(things));
        _raid.Kit.Sanitize();
    }

    /// <summary>Items that the player has brought, but that his character doesn't have in the session: there was no room for them, or the session has refused
    /// them.</summary>
    private InventoryItem[] FindMissing(LoadoutInfo loadout)
    {
        var there = loadout.Items.Select(item => item.Config).ToList();
        if (_hasFreeWeapon && !there.Contains(_storedLoadout.Weapon.Config)) there.Add(_storedLoadout.Weapon.Config);
        return [.. _storedLoadout.Losable.Where(item => !there.Remove(item.Config))];
    }

    /// <summary>What the player wears and carries. If a pending command brings an item into the session, takes one out or upgrades one, this already counts as
    /// done. <c>Loose</c>: what lies in his pocket and, at home, on the ground.</summary>
    private (LoadoutInfo Loadout, List<InventoryItem> Loose) Look()
    {
        var character = Character;
        if (character.IsNone) return (_storedLoadout, []);
        var loadout = new LoadoutInfo(character, Frame) { Unread = _storedLoadout.Unread };
        var loose = InPocket;
        if (_stay == SessionKind.Home)
        {
            foreach (var entity in Frame.Each<Pickable>()) loose.Add(Frame.Ref<Pickable>(entity).InventoryItem);
        }

        foreach (var pending in _pending) pending.ApplyTo(loadout, loose);
        return (loadout, loose);
    }
}
