namespace Draskel.Client;

/// <summary>Plays by itself, with keys and mouse as a person would: for tests and pictures. It loots, fights, and leaves when it can.</summary>
public sealed partial class Robot(WindowInput input)
{
    private const float Sight = 8, SightOfPlayers = 12, Reach = 2.5f, SecondsInBox = 5;
    private const int EnoughItems = 3, GreedySeconds = 90;

    /// <summary>At most how many seconds the robot spends on one enemy, box or item, all tries together.</summary>
    private const float Patience = 25;

    private static readonly (EquipmentSlotType Slot, Key Key)[] Healing =
        [(EquipmentSlotType.Action1, Key.D1), (EquipmentSlotType.Action2, Key.D2)];

    private readonly Dictionary<EntityHandle, float> _spent = [];

    /// <summary>How long the robot has shot at each enemy. This is counted apart from <c>_spent</c>: an enemy that the robot couldn't reach may still come near
    /// and be shot at.</summary>
    private readonly Dictionary<EntityHandle, float> _shotAt = [];
    private EntityHandle _fetched;
    private Game? _raid;
    private float _looting;

    public static bool StandsAtHome => GameManager.IsAtHome && Q.IsRunning && Q.FP.Exists(Q.Me);

    /// <summary>What the robot is doing, in a word.</summary>
    public string Doing { get; private set; } = "";

    /// <summary>Lets the game treat the player as one who has had all lessons and hints.</summary>
    public static void SkipLessons()
    {
        Prefs.Set("avoid_ftue", 1);
        Prefs.Set("helped_extract", 1);
    }

    /// <summary>Chooses a raid, and unlocks it, if the player is at home. If he can't pay for the raid that was chosen before, he gets the gold for that
    /// one.</summary>
    public static void Choose(string raid)
    {
        if (!StandsAtHome) return;
        if (!EntryFee.CanPay) ResourceManager.Instance!.Gold.Add(EntryFee.Price);
        if (GameManager.Instance!.PlayData.RaidId == raid) return;
        GameManager.Instance.UnlockWorld(raid);
        SocialManager.Instance!.Choice.SelectRaid(raid);
    }

    /// <summary>Equips the best weapon and armour that the player owns, if he has lost his weapon.</summary>
    public static void Arm()
    {
        var player = PlayerDataManager.Instance!;
        if (StandsAtHome && player.LoadoutInfo.Weapon.IsNull())
            player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Armor);
    }

    /// <summary>Presses keys and buttons for the next frame. Call it before each frame.</summary>
    public void Step()
    {
        input.Keys.Clear();
        input.LeftButton = false;
        Doing = "";
        if (UIManager.Instance?.GetVisibleScreen() is { } screen) Answer(screen);
        else if (StandsAtHome) SetOut();
        else if (Q.IsPlaying && Q.FP.TryGet(Q.Me, out Health health) && !health.IsDead) Play();
    }

    private static Vector2 Here => Place(Q.Me);

    /// <summary>Whether to look for more items. Later in a raid one is enough, since two large ones may fill a backpack.</summary>
    private static bool WantsLoot => ItemsIn(Q.Me) < (Q.FP.Global.TimeSpentInRaid < GreedySeconds ? EnoughItems : 1);

    private void SetOut()
    {
        Arm();
        Strike("at home", Key.F);
    }

    private void Answer(UIScreen screen)
    {
        if (screen is InventoryScreen) Rummage();
        else if (screen is LevelUpScreen { CanContinue: true }) Strike("a new level", Key.F);
        else Doing = screen is ExploreSuccessPopup ? "extracted" : screen is HUDGameOver ? "dead" : "reading";
    }

    /// <summary>Takes items out of the open box for some seconds. What is left after that doesn't fit, so the robot never returns to this box. If an enemy
    /// comes near, it closes the box at once.</summary>
    private void Rummage()
    {
        var isDone = (_looting += Clock.Delta) >= SecondsInBox;
        Strike("looting", isDone || !FindFoe().IsNone ? Key.Tab : Key.F);
        if (isDone) Spend(_fetched, Patience);
    }

    private static bool IsHurt => Q.FP.TryGet(Q.Me, out Health health) && health.CurrentValue * 3 < health.GetMaxHealth(Q.FP, Q.Me) * 2;

    private void Play()
    {
        _looting = 0;
        if (_raid != Q.Game) Forget();
        if (TryLearn()) return;
        var foe = FindFoe();
        if (!foe.IsNone) Shoot(foe);
        else if (IsHurt && TryHeal()) return;

        // If the helicopter was called, the robot goes there even in the middle of a fight: the helicopter won't wait.
        var exit = Nearest<Extraction>(IsOwnExit);
        if (!exit.IsNone && Q.FP.Ref<Extraction>(exit).State != ExtractionState.Waiting) Leave(exit, "waiting");
        else if (!foe.IsNone) Dodge(foe);
        else if (Nearest<Container>(IsOpened) is { IsNone: false } pod) AwaitLoot(pod);
        else if (WantsKeyCard && FindKeyCard() is { IsNone: false } card) Fetch(card);
        else if (WantsLoot && FindLoot() is { IsNone: false } loot) Fetch(loot);
        else if (!exit.IsNone && !WantsKeyCard) Leave(exit, "to the exit");
        else if (Nearest<Enemy>(IsAlive) is { IsNone: false } prey) GoTo(prey, "hunting");
        else Roam();
    }

    /// <summary>Forgets the entities of the last raid. In a new raid, the same <c>EntityHandle</c> may belong to another entity: a box that the robot gave up
    /// may be an enemy now.</summary>
    private void Forget()
    {
        _raid = Q.Game;
        _spent.Clear();
        _shotAt.Clear();
        _route.Forget();
    }

    /// <summary>The nearest opponent in sight. Other players come first: they shoot from further away, and better.</summary>
    private EntityHandle FindFoe()
    {
        var player = Nearest<PlayerLink>(static entity => IsRival(entity) && Distance(entity) < SightOfPlayers && IsSeen(entity), _shotAt);
        if (!player.IsNone) return player;
        return Nearest<Enemy>(static entity => IsAlive(entity) && Distance(entity) < Sight && IsSeen(entity), _shotAt);
    }

    private static bool IsRival(EntityHandle player)
    {
        if (!IsAlive(player) || GameManager.Instance!.IsInSameTeamAsLocal(player)) return false;
        if (!Q.FP.TryGet(player, out PlayerCharacter character) || character.Extracted) return false;
        return Q.FP.Ref<Target>(player).HiddenBy(Q.FP) != InvisibilityType.Total;
    }

    /// <summary>Uses a healing item, and stands still until it has worked. The robot doesn't press its key again, which would stop the healing.</summary>
    private bool TryHeal()
    {
        foreach (var (slot, key) in Healing)
        {
            var item = EquipmentSlots.ItemOf(Q.FP, Q.Me, slot);
            if (!Heals(item.Config.Find(Q.FP))) continue;
            if (!item.Data.QuickActionItem.IsInUse && item.Data.QuickActionItem.RecoveryTimer > 0) continue;
            Doing = "healing";
            if (!item.Data.QuickActionItem.IsInUse) Tap(key);
            return true;
        }
        return false;
    }

    private static bool Heals(Asset? item) =>
        item is QuickActionItemHealingBandageConfig or QuickActionItemHealingKitConfig or QuickActionItemHealingPillsConfig;

    /// <summary>Aims and fires. The mouse stays near the character, where no button lies.</summary>
    private void Shoot(EntityHandle foe)
    {
        var at = Here + Vector2.Normalize(Place(foe) - Here) * 3;
        var seen = CameraRig.Game.ToViewport(new(at.X, 1, at.Y));
        input.Mouse = new Vector2(seen.X, seen.Y) * input.Window;
        input.LeftButton = true;
        _shotAt[foe] = _shotAt.GetValueOrDefault(foe) + Clock.Delta;
    }

    private EntityHandle FindLoot() =>
        Nearest<Pickable>(IsWorthTaking) is { IsNone: false } item ? item : Nearest<Container>(static box => ItemsIn(box) > 0);

    private void Fetch(EntityHandle loot)
    {
        _fetched = loot;
        GoTo(loot, Q.FP.Has<Pickable>(loot) ? "picking up" : "to a box");
        if (Distance(loot) < Reach) Accept();
    }

    /// <summary>Waits beside a container that is still opening. If the robot left, other players would get the items.</summary>
    private void AwaitLoot(EntityHandle pod)
    {
        if (Distance(pod) < Reach && Q.FP.Ref<Container>(pod).OpeningTimer > 0) Doing = "waiting for a box";
        else Fetch(pod);
    }

    /// <summary>Goes to the exit, and uses it. Unlike other targets, the exit is never given up.</summary>
    private void Leave(EntityHandle exit, string doing)
    {
        Doing = doing;
        if (Distance(exit) > 1) WalkTo(Place(exit));
        if (Distance(exit) >= Reach) return;

        // Beside a teammate who is down, the first button helps him up, and the second one uses the exit.
        if (InteractionPrompts.Instance!.SecondContextualActionButton is { IsShown: true, ActionText: "Call" or "Board" }) Tap(Key.G);
        else Accept();
    }

    private void GoTo(EntityHandle target, string doing)
    {
        Doing = doing;
        Spend(target, WalkTo(Place(target)) ? Clock.Delta : Patience);
    }

    private void Accept()
    {
        // Presses the first button, or the second one if a lesson has disabled the first.
        if (InteractionPrompts.Instance!.ContextualActionButton is { IsShown: true } offer) Tap(offer.JuicyButton.Interactable ? Key.F : Key.G);
    }

    private void Spend(EntityHandle target, float seconds) => _spent[target] = _spent.GetValueOrDefault(target) + seconds;

    private void Strike(string doing, Key key)
    {
        Doing = doing;
        Tap(key);
    }

    /// <summary>Presses the key and lets it go again, twice a second.</summary>
    private void Tap(Key key)
    {
        if (Clock.Time % .5f < .2f) input.Keys.Add(key);
    }

    /// <summary>The nearest entity that fits, without those that the robot has given up.</summary>
    private EntityHandle Nearest<T>(Predicate<EntityHandle> fits, Dictionary<EntityHandle, float>? tries = null) where T : unmanaged, IComponent<T>
    {
        tries ??= _spent;
        var (nearest, least) = (EntityHandle.None, float.PositiveInfinity);
        foreach (var entity in Q.FP.Each<T, Transform3D>())
        {
            var distance = Distance(entity);
            if (distance < least && tries.GetValueOrDefault(entity) < Patience && fits(entity)) (nearest, least) = (entity, distance);
        }
        return nearest;
    }

    private static bool IsAlive(EntityHandle enemy) => Q.FP.TryGet(enemy, out Health health) && !health.IsDead;

    /// <summary>Items that the robot has dropped itself aren't worth taking.</summary>
    private static bool IsWorthTaking(EntityHandle item)
    {
        if (Distance(item) >= Sight) return false;
        ref readonly var pickable = ref Q.FP.Ref<Pickable>(item);
        return !Q.IsMe(pickable.Source) && pickable.InventoryItem.Config.Find(Q.FP) is not (CoinConfig or HealConfig);
    }

    private static bool IsOpened(EntityHandle box) => Distance(box) < Sight && ItemsIn(box) > 0 && Q.FP.Ref<Container>(box).TriggeredOpening;

    private static bool IsOwnExit(EntityHandle exit) =>
        Q.FP.Ref<Extraction>(exit) is var zone && GameManager.Instance!.IsInSameTeamAsLocal(zone.TeamId)
        && zone.State is ExtractionState.Waiting or ExtractionState.Triggered or ExtractionState.Ready;

    /// <summary>Whether no wall or crate stands in the line of fire.</summary>
    private static bool IsSeen(EntityHandle foe)
    {
        if (!Q.FP.Physics.LineCast(Chest(Q.Me), Chest(foe), Layers.Solid, QueryOptions.Solid, out var hit)) return true;
        return hit.Entity == foe || Q.FP.Has<Enemy>(hit.Entity);
    }

    private static int ItemsIn(EntityHandle owner) =>
        Q.FP.TryGet(owner, out Inventory inventory) ? Q.FP.Heap.List(inventory.InventoryItems).Count : 0;

    private static FixedVector3 Chest(EntityHandle entity) => Q.FP.Ref<Transform3D>(entity).Position + FixedVector3.Up;
    private static Vector2 Place(EntityHandle entity) => Q.FP.Ref<Transform3D>(entity).Position.ToVector().XZ();
    private static float Distance(EntityHandle entity) => Vector2.Distance(Place(entity), Here);
}
