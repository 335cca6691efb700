namespace Draskel.Accounts;

/// Everything that a player owns, wherever it is. While a session runs, its frame says what he wears and carries;
/// between two sessions, and as soon as his raid is decided, `LoadoutInfo` does.
public sealed partial class Belongings
{
    private readonly Rulebook _rules;
    private readonly Action<int> _earn;
    private Game? _game;
    private Stay _stay;
    private Stage _stage;

    /// Nobody goes into a raid with empty hands.
    private bool _hasFreeWeapon;

    public Belongings(Rulebook rules, Action<int> earn)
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
        /// In no session, or where nothing more is lost or won: `LoadoutInfo` says what he has.
        Apart,

        /// The session gets his things. His character hasn't come yet.
        SettingOut,

        /// The session's frame says what he has.
        There,

        /// The helicopter has left with him. `LoadoutInfo` says what he wears, and he may change it.
        Won,
    }

    public Stash Stash { get; }
    public LostLoadouts LostLoadouts { get; }

    /// As it was seen last. `Capture` looks again.
    public LoadoutInfo LoadoutInfo { get; private set; } = new();

    /// What the player wears on his way home from a raid that he has won. At all other times the session says it.
    public LoadoutInfo? Won => _stage == Stage.Won ? LoadoutInfo : null;

    /// The session's frame says what the player wears and carries.
    private bool IsInSession => _stage == Stage.There;

    private Frame Frame => _game!.Verified;
    private PlayerHandle Player => PlayerHandle.OfSlot(_game!.LocalSlots[0]);

    private InventoryItem FreeWeapon => _rules.Catalogue.GetInventoryItem(_rules.Items.BasicWeaponConfig.Id) with { InstanceID = ItemIds.Next() };

    /// None before he has come, and when he is gone.
    private EntityHandle Character
    {
        get
        {
            foreach (var entity in Frame.Each<PlayerLink>())
            {
                if (_game!.IsLocal(Frame.Ref<PlayerLink>(entity).Player)) return entity;
            }

            return EntityHandle.None;
        }
    }

    private List<InventoryItem> InPocket =>
        Frame.TryGet(Character, out PlayerCharacter player) && Frame.TryGet(player.PocketSlots, out Inventory pocket) ? [.. Frame.Heap.List(pocket.InventoryItems)] : [];

    /// A session begins, and gets the loadout. `raid`: the one that is played there. He may come back to it.
    public void Enter(Game game, Stay stay, OpenRaid? raid = null)
    {
        (_game, _stay, _raid, _hasFreeWeapon) = (game, stay, raid, false);
        Stash.SanitizeInstanceIDs();
        _stage = stay == Stay.Match ? Stage.Apart : Stage.SettingOut;
        if (raid?.Kit is { } kit)
        {
            // His character has all that he brought. What he put on at home in the meantime stays there.
            Stash.Keep([.. LoadoutInfo.Losable]);
            LoadoutInfo = OutfitOf(LoadoutInfo);
            LoadoutInfo.PutOn(kit);
        }

        if (stay == Stay.Raid) TakeFreeWeapon();
    }

    /// After every tick that is true. Answers whether his things are in a raid now: that has to be saved at once.
    public bool Step()
    {
        if (_game == null) return false;
        var arrives = _stage == Stage.SettingOut && !Character.IsNone;
        if (arrives) Arrive();
        TakeAnswer();
        return arrives && _raid != null;
    }

    /// The session ends. Its frames can still be read. What a raid has of him stays in its record.
    public void Leave()
    {
        if (_game == null) return;
        if (_raid?.Kit != null) LetGo();
        else if (_stage is Stage.SettingOut or Stage.There) TakeHome();
        _underWay.Clear();
        (_stage, _game, _raid) = (Stage.Apart, null, null);
        Stash.SanitizeInstanceIDs();
    }

    public void Capture()
    {
        if (IsInSession) LoadoutInfo = Look().Loadout;
    }

    private void TakeFreeWeapon()
    {
        _hasFreeWeapon = LoadoutInfo.weapon.IsNull();
        if (_hasFreeWeapon) LoadoutInfo[EquipmentSlotType.Weapon] = FreeWeapon;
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
        LoadoutInfo = WithoutFreeWeapon(loadout);
        Stash.Keep(loose);
    }

    private void Arrive()
    {
        _stage = Stage.There;

        // Whoever comes back has left nothing at home.
        if (_raid?.Kit == null) Stash.Keep(FindMissing(new LoadoutInfo(Character, Frame)));
        Capture();
        if (_raid is not { Kit: null }) return;
        _raid.Kit = WithoutFreeWeapon(LoadoutInfo);
        _raid.Kit.Sanitize();
    }

    /// What has found no room in the session.
    private InventoryItem[] FindMissing(LoadoutInfo loadout)
    {
        var there = loadout.Items.Select(item => item.Config).ToList();
        if (_hasFreeWeapon && !there.Contains(LoadoutInfo.weapon.Config)) there.Add(LoadoutInfo.weapon.Config);
        return [.. LoadoutInfo.Losable.Where(item => !there.Remove(item.Config))];
    }

    /// What the player wears and carries, with all that is on its way to him. `Loose`: what lies in his pocket, and at home on the ground.
    private (LoadoutInfo Loadout, List<InventoryItem> Loose) Look()
    {
        var character = Character;
        if (character.IsNone) return (LoadoutInfo, []);
        var (loadout, loose) = (new LoadoutInfo(character, Frame) { Unread = LoadoutInfo.Unread }, InPocket);
        if (_stay == Stay.Raid) Haul.Check(Frame, loadout, loose, LoadoutInfo.outfit);
        if (_stay == Stay.Home)
        {
            foreach (var entity in Frame.Each<Pickable>()) loose.Add(Frame.Ref<Pickable>(entity).InventoryItem);
        }

        foreach (var order in _underWay) order.Foresee(loadout, loose);
        return (loadout, loose);
    }
}
