namespace Draskel.Accounts;

/// Everything that a player owns, wherever it is. While a session runs, its frame says what he wears and carries;
/// between two sessions, and as soon as his raid is decided, `LoadoutInfo` does.
public sealed partial class Belongings
{
    private readonly Rulebook _rules;
    private readonly Action<int> _earn;
    private Game? _game;
    private Stay _stay;
    private bool _isAlone;
    private bool _hasArrived;
    private bool _isAtStake;
    private bool _isDecided;
    private bool _isGoingHome;
    private bool _isReturning;

    /// Nobody goes into a raid with empty hands.
    private bool _hasFreeWeapon;

    public Belongings(Rulebook rules, Action<int> earn)
    {
        (_rules, _earn, Stash) = (rules, earn, new(rules, earn));
        LostLoadouts = new(rules, Stash);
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

    public Stash Stash { get; }
    public LostLoadouts LostLoadouts { get; }

    /// As it was seen last. `Capture` looks again.
    public LoadoutInfo LoadoutInfo { get; private set; } = new();

    /// What the player wears on his way home from a raid that he has won. At all other times the session says it.
    public LoadoutInfo? Won => _isGoingHome ? LoadoutInfo : null;

    /// The session's frame says what the player wears and carries.
    private bool IsInSession => _game != null && _hasArrived && !_isDecided && _stay != Stay.Match;

    private Frame Frame => _game!.Verified;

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

    /// A session begins, and gets the loadout. `isAlone`: nobody else plays there.
    public void Enter(Game game, Stay stay, bool isAlone = true)
    {
        (_game, _stay, _isAlone) = (game, stay, isAlone);
        (_hasArrived, _isAtStake, _isDecided, _isGoingHome, _isReturning, _hasFreeWeapon) = (false, false, false, false, false, false);
        Stash.SanitizeInstanceIDs();
        if (stay != Stay.Raid) return;

        // Back in a raid that has gone on, or is told from its start again.
        if (!Character.IsNone || (!_isAlone && LostLoadouts.IsWaiting))
        {
            Return();
            return;
        }

        LostLoadouts.Lose();
        _hasFreeWeapon = LoadoutInfo.weapon.IsNull();
        if (_hasFreeWeapon) LoadoutInfo[EquipmentSlotType.Weapon] = FreeWeapon;
    }

    /// After every tick that is true.
    public void Step()
    {
        if (_game == null) return;
        if (!_hasArrived) Arrive();
        TakeAnswer();
    }

    /// A raid where others play too is about to hear what the player brings. From then on his character has it, and nobody else:
    /// the program could end now, and he could still come back.
    public void Bring(string? map, DateTime now)
    {
        if (_stay != Stay.Raid || _isAlone || _hasArrived || LostLoadouts.IsWaiting) return;
        var taken = LoadoutInfo.Copy();
        if (_hasFreeWeapon) taken[EquipmentSlotType.Weapon] = default;
        LostLoadouts.Add(taken, map, now, hasBegun: false);
    }

    /// The raid has begun: from now on everything can be lost.
    public void Begin(string? map, DateTime now)
    {
        if (!IsInSession || _stay != Stay.Raid || _isAtStake) return;
        _isAtStake = true;
        var taken = Look().Loadout;
        if (_hasFreeWeapon) taken[EquipmentSlotType.Weapon] = default;
        LostLoadouts.Add(taken, map, now);
    }

    /// Nobody waits for the player in the raid that he has lost his line to.
    public void GiveUp() => LostLoadouts.Lose();

    /// That raid has ended for all without anybody's doing.
    public void TakeBack() => Stash.Keep(LostLoadouts.TakeBack());

    /// The helicopter has left with the player: whatever happens now, his things and his gold are at home. Answers what he carried.
    /// What finds no place waits in the stash, untold: the end of the raid is to be shown first.
    public IReadOnlyList<InventoryItem> Extract()
    {
        if (!IsInSession) return [];
        var (loadout, loose) = Look();
        InventoryItem[] carried = [.. loadout.backpack, .. loose];
        GiveUp(Character);
        if (Frame.TryGet(Character, out PlayerCharacter player)) GiveUp(player.PocketSlots);
        if (Frame.TryGet(Character, out PlayerLink link)) _earn(link.Gold);
        loadout.backpack = [];
        (LoadoutInfo, _isDecided, _isGoingHome) = (loadout, true, true);
        LostLoadouts.TryRemoveLast();

        // How worn they are stays behind.
        for (var i = 0; i < carried.Length; i++) carried[i] = carried[i] with { X = 0, Y = 0, IsRotated = false, Data = default };
        Stash.KeepQuietly(carried);
        return carried;
    }

    /// The player has died, or has left without the helicopter.
    public void Lose()
    {
        if (!IsInSession || !_isAtStake) return;
        (LoadoutInfo, _isDecided) = (OutfitOf(Look().Loadout), true);
        LostLoadouts.Lose();
    }

    /// The session ends. Its frames can still be read. `mayReturn`: a raid goes on without the player, and keeps his place for a while.
    public void Leave(bool mayReturn = false)
    {
        if (_game == null) return;
        if (mayReturn && (IsPlayingWithOthers || (IsInSession && _isAtStake))) (LoadoutInfo, _isDecided) = (OutfitOf(Look().Loadout), true);
        Lose();
        if (!_isDecided && _stay != Stay.Match && (_hasArrived || !_isReturning))
        {
            // A raid that hasn't begun gives everything back, and takes back what it gave.
            (LoadoutInfo, var loose) = Look();
            if (_hasFreeWeapon && LoadoutInfo.weapon.Config.Id == _rules.Items.BasicWeaponConfig.Id) LoadoutInfo[EquipmentSlotType.Weapon] = default;
            if (_stay == Stay.Raid) LostLoadouts.TryRemoveLast();
            Stash.Keep(loose);
        }

        _underWay.Clear();
        (_game, _isGoingHome) = (null, false);
        Stash.SanitizeInstanceIDs();
    }

    public void Capture()
    {
        if (IsInSession) LoadoutInfo = Look().Loadout;
    }

    /// Or it could still be dropped for others.
    private void GiveUp(EntityHandle owner)
    {
        if (!Frame.TryGet(owner, out Inventory grid)) return;
        foreach (ref var item in Frame.Heap.List(grid.InventoryItems)) Tell(new RemoveInventoryItemCommand { Owner = owner, InstanceID = item.InstanceID });
    }

    private static LoadoutInfo OutfitOf(LoadoutInfo loadout) =>
        new() { [EquipmentSlotType.Outfit] = loadout.outfit, Unread = loadout.Unread };

    /// His character has all that he brought. What he put on at home in the meantime stays there.
    private void Return()
    {
        Stash.Keep([.. LoadoutInfo.Gear, .. LoadoutInfo.backpack]);
        (LoadoutInfo, _isReturning) = (OutfitOf(LoadoutInfo), true);
        if (Character.IsNone) return;
        (_hasArrived, _isAtStake) = (true, Frame.Global.Playing);
        Capture();
    }

    /// What has found no room in the session goes back.
    private void Arrive()
    {
        if (Character is not { IsNone: false } character) return;
        _hasArrived = true;
        if (_stay == Stay.Match) return;

        var there = new LoadoutInfo(character, Frame).Items.Select(item => item.Config).ToList();
        if (_hasFreeWeapon && !there.Contains(LoadoutInfo.weapon.Config)) there.Add(LoadoutInfo.weapon.Config);
        InventoryItem[] missing = [.. LoadoutInfo.Items.Where(item => !there.Remove(item.Config))];
        Capture();
        Stash.Keep(missing);
    }

    /// What the player wears and carries, with all that is on its way to him. `Loose`: what lies in his pocket, and at home on the ground.
    private (LoadoutInfo Loadout, List<InventoryItem> Loose) Look()
    {
        var character = Character;
        if (character.IsNone) return (LoadoutInfo, []);
        var (loadout, loose) = (new LoadoutInfo(character, Frame) { Unread = LoadoutInfo.Unread }, new List<InventoryItem>());
        if (Frame.TryGet(character, out PlayerCharacter player) && Frame.TryGet(player.PocketSlots, out Inventory pocket))
            loose.AddRange(Frame.Heap.List(pocket.InventoryItems).Span);
        if (_stay == Stay.Home)
        {
            foreach (var entity in Frame.Each<Pickable>()) loose.Add(Frame.Ref<Pickable>(entity).InventoryItem);
        }

        foreach (var order in _underWay) order.Foresee(loadout, loose);
        return (loadout, loose);
    }
}
