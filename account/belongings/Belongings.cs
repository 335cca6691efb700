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

    /// Others can take what he leaves lying in the raid. They are supposed to be there until it is known.
    private bool _isWatched;

    /// None while an older save is all that is known.
    private bool? _isAwaited;

    /// Nobody goes into a raid with empty hands.
    private bool _hasFreeWeapon;

    private LoadoutInfo _wornAtStart = new();

    public Belongings(Rulebook rules, Action<int> earn)
    {
        (_rules, _earn, Stash) = (rules, earn, new(rules, earn));
        LostLoadouts = new(rules, kit => Stash.AddInventoryItems(PutOn(kit.Gear.Select(static item => item with { InstanceID = ItemIds.Next() }), kit)));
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
    public LoadoutInfo? Won => _stage == Stage.Won ? LoadoutInfo : null;

    /// His character may still stand in a raid with others that he isn't in. Older saves say so only of those who had something to lose.
    public bool IsAwaited => _isAwaited ?? LostLoadouts.IsWaiting;

    /// The session's frame says what the player wears and carries.
    private bool IsInSession => _stage is Stage.There or Stage.AtStake;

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

    /// A session begins, and gets the loadout. `isAlone`: nobody else plays there.
    public void Enter(Game game, Stay stay, bool isAlone = true)
    {
        Go(Stage.Apart);
        (_game, _stay, _isAlone, _hasFreeWeapon, _isWatched) = (game, stay, isAlone, false, true);
        Stash.SanitizeInstanceIDs();
        if (stay == Stay.Match) return;

        // Back in a raid that has gone on, or is told from its start again.
        if (stay == Stay.Raid && (!Character.IsNone || (!isAlone && IsAwaited)))
        {
            Return();
            return;
        }

        if (stay == Stay.Raid)
        {
            GiveUp();
            TakeFreeWeapon();
        }

        Go(Stage.SettingOut);
    }

    /// After every tick that is true.
    public void Step()
    {
        if (_game == null) return;
        if (_stage is Stage.SettingOut or Stage.Returning) Arrive();
        if (_stay == Stay.Raid && IsInSession) LookForOthers();
        TakeAnswer();
    }

    /// A raid where others play too is about to hear what the player brings. From then on his character has it, and nobody else:
    /// the program could end now, and he could still come back.
    public void Bring(string? map, DateTime now)
    {
        if (_stage == Stage.SettingOut && _stay == Stay.Raid && !_isAlone) LostLoadouts.Add(WithoutFreeWeapon(LoadoutInfo), map, now, hasBegun: false);
    }

    /// The raid has begun: from now on everything can be lost.
    public void Begin(string? map, DateTime now)
    {
        if (_stage != Stage.There || !Go(Stage.AtStake)) return;
        _wornAtStart = WithoutFreeWeapon(Look().Loadout);
        LostLoadouts.Add(_wornAtStart.Copy(), map, now);
    }

    /// The player has died or left without the helicopter, or nobody waits for him in the raid that he has lost his line to.
    public void GiveUp()
    {
        LetGo();
        LostLoadouts.Lose();
    }

    /// He sets out for another raid before it is known what the last one, `raid`, leaves him.
    public void SetAside(string raid)
    {
        LetGo();
        LostLoadouts.SetAside(raid);
    }

    /// That raid has ended for all without anybody's doing.
    public void TakeBack()
    {
        LetGo();
        Stash.Keep(LostLoadouts.TakeBack());
    }

    /// The player has left a raid before it began for him: he wears what he had worn, where he has put on nothing else.
    /// What he carried is in his backpack when he comes home, and in the stash if he is there already.
    public void WearAgain()
    {
        var brought = LostLoadouts.Brought;
        LetGo();
        var left = PutOn(LostLoadouts.TakeBack(), brought);
        if (_stage == Stage.Apart) LoadoutInfo.backpack = [.. LoadoutInfo.backpack, .. left];
        else Stash.Keep(left);
    }

    /// The helicopter has left with the player: whatever happens now, his things and his gold are at home. Answers what he carried.
    /// What finds no place waits in the stash, untold: the end of the raid is to be shown first.
    public IReadOnlyList<InventoryItem> Extract()
    {
        if (!Go(Stage.Won)) return [];

        // The session obeys him no more: what he hasn't given away yet stays his.
        _underWay.RemoveAll(order => order.IsGivenAway);
        var (loadout, loose) = Look();
        InventoryItem[] carried = [.. loadout.backpack, .. loose];
        Withdraw(Character);
        if (Frame.TryGet(Character, out PlayerCharacter player)) Withdraw(player.PocketSlots);
        _earn(Haul.GoldOf(Frame, Character));
        loadout.backpack = [];
        loadout.Sanitize();
        LoadoutInfo = loadout;
        LostLoadouts.TryRemoveLast();
        for (var i = 0; i < carried.Length; i++) carried[i] = carried[i].AsNew(_rules.ConfigOf(carried[i])!) with { X = 0, Y = 0, IsRotated = false };
        Stash.KeepQuietly(carried);
        return carried;
    }

    /// The session ends. Its frames can still be read. `mayReturn`: a raid goes on without the player, and keeps his place for a while.
    public void Leave(bool mayReturn = false)
    {
        if (_game == null) return;
        if (mayReturn && AfterCrash == Kept.Outfit)
        {
            LetGo();
            _isAwaited = true;
        }

        // Nobody has said how it ended: it ends with the program.
        if (_stage is Stage.Returning or Stage.AtStake) GiveUp();
        if (_stage is Stage.SettingOut or Stage.There) TakeHome();
        _underWay.Clear();
        Go(Stage.Apart);
        _game = null;
        Stash.SanitizeInstanceIDs();
    }

    public void Capture()
    {
        if (IsInSession) LoadoutInfo = Look().Loadout;
    }

    /// Or it could still be dropped for others.
    private void Withdraw(EntityHandle owner)
    {
        if (!Frame.TryGet(owner, out Inventory grid)) return;
        foreach (ref var item in Frame.Heap.List(grid.InventoryItems)) Tell(new RemoveInventoryItemCommand { Owner = owner, InstanceID = item.InstanceID });
    }

    /// All that a player keeps when he dies in a raid.
    private static LoadoutInfo OutfitOf(LoadoutInfo loadout) =>
        new() { [EquipmentSlotType.Outfit] = loadout.outfit, Unread = loadout.Unread };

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

    /// No raid holds anything of the player any more: whatever one had of him is gone.
    private void LetGo()
    {
        CompareWithBrought();
        if (Go(Stage.Lost)) LoadoutInfo = OutfitOf(Look().Loadout);
        _isAwaited = false;
    }

    private bool CompareWithBrought() =>
        IsInSession && _stay == Stay.Raid && !Character.IsNone && LostLoadouts.Compare(LookAtAll(), _isWatched);

    /// Who comes finds what lies there, and who goes may have taken it along.
    private void LookForOthers()
    {
        var hasOthers = Frame.HasOthersThan(Player);
        if (hasOthers == _isWatched) return;
        _isWatched = true;
        var hasLess = CompareWithBrought();
        _isWatched = hasOthers;
        if (hasLess) GaveAway?.Invoke();
    }

    /// From home, or from a raid that hasn't begun: it gives everything back, and takes back what it gave.
    private void TakeHome()
    {
        var (loadout, loose) = Look();
        LoadoutInfo = WithoutFreeWeapon(loadout);
        if (_stay == Stay.Raid) LostLoadouts.TryRemoveLast();
        Stash.Keep(loose);
    }

    /// His character has all that he brought. What he put on at home in the meantime stays there. If his line broke before the others had heard
    /// what he brings, there is no character yet, and he says it again: nobody takes it from whoever has one.
    private void Return()
    {
        Stash.Keep([.. LoadoutInfo.Losable]);
        (LoadoutInfo, _isAwaited) = (OutfitOf(LoadoutInfo), false);
        LoadoutInfo.PutOn(LostLoadouts.Brought);
        TakeFreeWeapon();
        Go(Stage.Returning);
        Arrive();
    }

    private void Arrive()
    {
        if (Character is not { IsNone: false } character) return;
        if (_stage == Stage.SettingOut) Stash.Keep(FindMissing(new LoadoutInfo(character, Frame)));

        // Who comes late to the others finds his things in danger at once.
        Go(_stay == Stay.Raid && !_isAlone && Frame.Global.Playing ? Stage.AtStake : Stage.There);
        Capture();
    }

    /// What has found no room in the session.
    private InventoryItem[] FindMissing(LoadoutInfo loadout)
    {
        var there = loadout.Items.Select(item => item.Config).ToList();
        if (_hasFreeWeapon && !there.Contains(LoadoutInfo.weapon.Config)) there.Add(LoadoutInfo.weapon.Config);
        return [.. LoadoutInfo.Items.Where(item => !there.Remove(item.Config))];
    }

    private InventoryItem[] LookAtAll()
    {
        var (loadout, loose) = Look();
        return [.. loadout.Items, .. loose];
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
