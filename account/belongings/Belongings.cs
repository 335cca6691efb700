namespace Draskel.Accounts;

/// Everything that a player owns, wherever it is, and the only one to ask what he wears.
public sealed partial class Belongings
{
    private readonly RuleContext _rules;
    private readonly Action<int> _earn;
    private Game? _game;
    private Stay _stay;
    private Stage _stage;

    /// What he wears and carries between two sessions, and as soon as his raid is decided. Else the session's frame says it.
    private LoadoutInfo _apart = new();

    /// What he wore at home when `Changed` was raised last.
    private readonly LoadoutInfo _told = new();

    /// Nobody goes into a raid with empty hands.
    private bool _hasFreeWeapon;

    /// He hasn't been in this raid before.
    private bool _isNew;

    public Belongings(RuleContext rules, Action<int> earn)
    {
        (_rules, _earn, Stash) = (rules, earn, new(rules, earn));
        LostLoadouts = new(rules, lost =>
            Stash.AddInventoryItems(PutOn(lost.GetItems().Select(static item => item with { InstanceID = ItemIds.Next() }), lost.LoadoutInfoSave)));
    }

    /// What a session means for the things that are taken there.
    public enum Stay
    {
        Home,

        /// Only who gets out keeps them.
        Raid,

        /// Nothing is lost or won.
        Match,
    }

    private enum Stage
    {
        /// In no session, or where nothing more is lost or won.
        Apart,

        /// The session gets his things. His character hasn't come yet.
        SettingOut,

        /// The session's frame says what he has.
        There,

        /// The helicopter has left with him. He may change what he wears.
        Won,
    }

    public Stash Stash { get; }
    public LostLoadouts LostLoadouts { get; }

    /// At home he wears something else than before, whatever has changed it.
    public event Action? Changed;

    /// What the player wears and carries now, with all that is on its way to him.
    public LoadoutInfo LoadoutInfo => IsInSession ? Look().Loadout : _apart;

    /// What the player wears on his way home from a raid that he has won. At all other times the session says it.
    public LoadoutInfo? Won => _stage == Stage.Won ? _apart : null;

    /// The session's frame says what the player wears and carries.
    private bool IsInSession => _stage == Stage.There;

    private Frame Frame => _game!.Verified;
    private PlayerHandle Player => PlayerHandle.OfSlot(_game!.LocalSlots[0]);
    private EntityHandle Character => Frame.CharacterOf(Player);

    private List<InventoryItem> InPocket =>
        Frame.TryGet(Character, out PlayerCharacter player) && Frame.TryGet(player.PocketSlots, out Inventory pocket) ? [.. Frame.Heap.List(pocket.InventoryItems)] : [];

    /// A session begins, and gets the loadout. `raid`: the one that is played there. He may come back to it.
    public void Enter(Game game, Stay stay, UnfinishedRaid? raid = null)
    {
        (_game, _stay, _raid, _hasFreeWeapon) = (game, stay, raid, false);
        Stash.SanitizeInstanceIDs();
        _stage = stay == Stay.Match ? Stage.Apart : Stage.SettingOut;
        if (raid?.Kit is { } kit)
        {
            // His character has all that he brought. What he put on at home in the meantime stays there.
            Stash.Keep([.. _apart.Losable]);
            _apart = OutfitOf(_apart);
            _apart.PutOn(kit);
        }

        if (stay == Stay.Raid) TakeFreeWeapon();

        // Before he sees his character there: his line may break until then, and he would have all of it at home, too.
        _isNew = stay == Stay.Raid && raid is { Kit: null };
        if (_isNew) Pack(_apart);
    }

    /// After every tick that is true. Answers whether his things are in a raid now: that has to be saved at once.
    public bool Step()
    {
        if (_game == null) return false;
        var arrives = _stage == Stage.SettingOut && !Character.IsNone;
        if (arrives) Arrive();
        TakeAnswer();
        if (_stay == Stay.Home && IsInSession && _underWay.Count == 0) TellChange();
        return arrives && _raid != null;
    }

    /// The session ends. Its frames can still be read. What a raid has of him stays in its record.
    public void Leave()
    {
        if (_game == null) return;
        if (IsKitInRaid) _apart = OutfitOf(_apart);
        else if (_stage is Stage.SettingOut or Stage.There) TakeHome();
        _underWay.Clear();
        (_stage, _game, _raid, _hasFreeWeapon) = (Stage.Apart, null, null, false);
        Stash.SanitizeInstanceIDs();
    }

    private void TellChange()
    {
        var (character, hasChanged) = (Character, false);
        for (var slot = EquipmentSlotType.Weapon; slot < EquipmentSlotType.All; slot++)
        {
            var item = EquipmentSlots.ItemOf(Frame, character, slot);
            hasChanged |= item.Config != _told[slot].Config;
            _told[slot] = item;
        }

        if (hasChanged) Changed?.Invoke();
    }

    private void TakeFreeWeapon()
    {
        _hasFreeWeapon = _apart.weapon.IsNull();
        if (!_hasFreeWeapon) return;
        _apart[EquipmentSlotType.Weapon] = _rules.Catalogue.GetInventoryItem(_rules.Items.BasicWeaponConfig.Id) with { InstanceID = ItemIds.Next() };
    }

    private LoadoutInfo WithoutFreeWeapon(LoadoutInfo loadout)
    {
        var own = loadout.Copy();
        if (_hasFreeWeapon && own.weapon.Config.Id == _rules.Items.BasicWeaponConfig.Id) own[EquipmentSlotType.Weapon] = default;
        return own;
    }

    private void TakeHome()
    {
        var (loadout, loose) = Look();
        _apart = WithoutFreeWeapon(loadout);
        Stash.Keep(loose);
    }

    private void Arrive()
    {
        _stage = Stage.There;

        // Whoever comes back has left nothing at home.
        if (_raid != null && !_isNew) return;
        var missing = FindMissing(new LoadoutInfo(Character, Frame));
        Stash.Keep(missing);
        if (_isNew) Pack(_apart.Without(missing));
    }

    /// His own things, whatever the frame makes of them: it may be another machine's.
    private void Pack(LoadoutInfo things)
    {
        (_raid!.Kit = new()).PutOn(WithoutFreeWeapon(things));
        _raid.Kit.Sanitize();
    }

    /// What has found no room in the session.
    private InventoryItem[] FindMissing(LoadoutInfo loadout)
    {
        var there = loadout.Items.Select(item => item.Config).ToList();
        if (_hasFreeWeapon && !there.Contains(_apart.weapon.Config)) there.Add(_apart.weapon.Config);
        return [.. _apart.Losable.Where(item => !there.Remove(item.Config))];
    }

    /// What the player wears and carries, with all that is on its way to him. `Loose`: what lies in his pocket, and at home on the ground.
    private (LoadoutInfo Loadout, List<InventoryItem> Loose) Look()
    {
        var character = Character;
        if (character.IsNone) return (_apart, []);
        var (loadout, loose) = (new LoadoutInfo(character, Frame) { Unread = _apart.Unread }, InPocket);
        if (_stay == Stay.Home)
        {
            foreach (var entity in Frame.Each<Pickable>()) loose.Add(Frame.Ref<Pickable>(entity).InventoryItem);
        }

        foreach (var order in _underWay) order.Foresee(loadout, loose);
        return (loadout, loose);
    }
}
