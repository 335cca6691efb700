using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client;

// The offers of items on the ground.
public sealed partial class InteractionPrompts
{
    /// <summary>The items in reach, in the order in which the player came to them. The last one that he has room for is offered first. What he has only just
    /// dropped stands at the beginning.</summary>
    public List<EntityHandle> PickableEncounters { get; } = [];

    /// <summary>The item that the player is offered now. <c>None</c>: he is offered no item.</summary>
    public EntityHandle OfferedItem { get; private set; }

    private const float SecondsUntilNextLook = 1;

    /// <summary>How long after a shot or a hit the button for comparing weapons stays hidden. Nobody compares weapons in a fight, and a third button would
    /// reach up to the character's feet.</summary>
    private const float SecondsOfCalm = 5;
    private float _nextLook, _calmFrom;
    private bool _awaitsAnswer;

    /// <summary>The item that the player has just dropped in a lesson. If it were offered at once, his next press would take it back. A weapon is offered all the
    /// same if he has no other in his hands.</summary>
    private EntityHandle _justDropped;

    private void FollowPickables()
    {
        SimulationEvents.Subscribe<EventPickableItemEncountered>(this, met =>
        {
            if (!Q.IsMe(met.Owner)) return;
            if (GameManager.Instance is { PlayData.GameMode: GameMode.FTUE } && IsJustDropped(met.Pickable) && !IsForEmptyHand(met.Pickable))
                _justDropped = met.Pickable;
            if (met.Pickable == _justDropped) return;
            if (!PickableEncounters.Contains(met.Pickable)) Remember(met.Pickable);
            ShowWhatRemains();
        });
        SimulationEvents.Subscribe<EventPickableTriggerExit>(this, left =>
        {
            if (!Q.IsMe(left.Picker)) return;
            if (left.PickableEntity == _justDropped) _justDropped = default;
            Forget(left.PickableEntity);
        });
        SimulationEvents.Subscribe<EventOnPickablePickedUp>(this, taken => Forget(taken.PickableEntity));
        SimulationEvents.Subscribe<EventWeaponAction>(this, shot => FightIfLocal(shot.Source));
        SimulationEvents.Subscribe<EventDamaged>(this, hit => FightIfLocal(hit.DamageInfo.Target));
    }

    private void FightIfLocal(EntityHandle character)
    {
        if (!Q.IsMe(character)) return;
        _calmFrom = Clock.Time + SecondsOfCalm;
        CompareButton.Hide();
    }

    protected override void OnFrame()
    {
        if (!Q.IsRunning) return;
        FollowPlayer();
        if (Clock.Time >= _nextLook) LookAgain();
        if (!CompareButton.IsShown && Clock.Time >= _calmFrom && IsComparable(OfferedItem)) OfferComparison(OfferedItem);
        // Takes back the offer of an item that the player doesn't touch: he may have come to it only in a predicted tick, and then no event says that he has
        // left it.
        if (PickableEncounters.Count == 0) return;
        var last = PickableEncounters[^1];
        if (Q.FP.Has<Pickable>(last) && !PickableSystem.IsTouchedBy(Q.FP, last, Q.Me)) Forget(last);
    }

    /// <summary>Offers items again that the player still touches, but for which there is no button any more. The raid may have ignored his press, or a
    /// predicted tick may have wrongly moved him away from them.</summary>
    private void LookAgain()
    {
        _nextLook = Clock.Time + SecondsUntilNextLook;
        var isMissing = _awaitsAnswer;
        _awaitsAnswer = false;
        foreach (var item in Q.FP.Each<Pickable>())
        {
            if (item == _justDropped || PickableEncounters.Contains(item)) continue;
            if (Q.FP.Ref<Pickable>(item).Config.Find(Q.FP) is not OfferedPickableConfig) continue;
            if (!PickableSystem.IsTouchedBy(Q.FP, item, Q.Me)) continue;
            Remember(item);
            isMissing = true;
        }
        if (isMissing) ShowWhatRemains();
    }

    /// <summary>Adds an item that the player has come to. If he puts on one thing after the other, his old weapon falls at his feet in between. It mustn't take
    /// the next thing's place: his next press would give the new weapon away for the old one. If he leaves it and comes back, he may want it again.</summary>
    private void Remember(EntityHandle item) =>
        PickableEncounters.Insert(IsJustDropped(item) ? PickableEncounters.TakeWhile(IsOwn).Count() : PickableEncounters.Count, item);

    /// <summary>Whether the player has dropped the item himself.</summary>
    private static bool IsOwn(EntityHandle item) => Q.FP.TryGet(item, out Pickable pickable) && Q.IsMe(pickable.Source);

    private static bool IsJustDropped(EntityHandle item) =>
        IsOwn(item) && Q.FP.TryGet(item, out Simulation.Timer timer) && (Q.FP.Clock - timer.Tick) * Q.FP.Global.DefaultDeltaTime < Fixed.Half;

    private void HideUntilAnswered()
    {
        HideButtons();
        _awaitsAnswer = true;
        _nextLook = Clock.Time + SecondsUntilNextLook;
    }

    /// <summary>Takes back the offer of this item. Nothing changes for items that are never offered, such as coins.</summary>
    private void Forget(EntityHandle pickable)
    {
        if (PickableEncounters.Remove(pickable)) ShowWhatRemains();
    }

    private Prompt? FindItem(bool thatFits)
    {
        PickableEncounters.RemoveAll(static met => !Q.FP.Has<Pickable>(met));
        var last = PickableEncounters.FindLastIndex(met => !thatFits || Fits(met) || IsForEmptyHand(met));
        if (last < 0) return null;

        var entity = PickableEncounters[last];
        var pickable = Q.FP.Ref<Pickable>(entity);
        var name = ItemManager.GetItem(pickable.InventoryItem.Config.Id)?.Name ?? "";
        var isEquipment = pickable.Config.Find(Q.FV)
            is WeaponPickableConfig or ActionItemPickableConfig or PassivePickableConfig or ArmorPickableConfig;
        var loot = new Prompt(entity, "Loot", isEquipment ? "" : name, LootIcon, () => Loot(entity));
        if (!isEquipment || !DebugSceneMode) return loot;
        var equip = new Prompt(entity, "Equip", name, EquipIcon, () => Equip(entity));
        return IsForEmptyHand(entity) ? equip with { Other = loot } : loot with { Other = equip };
    }

    /// <summary>Whether this is a weapon, and the player has none in his hands. Then the first button equips it, and the second one puts it into the backpack.
    /// Otherwise, it is the other way round.
    /// <para>False in a lesson that has switched off one of the two buttons: the lesson points at them in their usual order.</para></summary>
    private bool IsForEmptyHand(EntityHandle entity) => IsFreeChoice && IsWeapon(entity) && HasEmptyHand;

    /// <summary>Whether the player may choose what to do with an item. False in a lesson that has switched off one of the two buttons.</summary>
    private bool IsFreeChoice => ContextualActionButton.JuicyButton.Interactable && SecondContextualActionButton.JuicyButton.Interactable;

    private bool IsComparable(EntityHandle entity) => IsFreeChoice && IsWeapon(entity) && !HasEmptyHand;

    private static bool IsWeapon(EntityHandle entity) =>
        Q.FP.TryGet(entity, out Pickable pickable) && pickable.Config.Find(Q.FV) is WeaponPickableConfig;

    private static bool HasEmptyHand => EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull();

    private void OfferComparison(EntityHandle entity) => CompareButton.Show("Compare", "", LookIcon, () => Compare(entity));

    private static void Compare(EntityHandle entity)
    {
        if (!Q.FP.TryGet(entity, out Pickable pickable)) return;
        var screen = UIManager.Instance!.GetScreen<WeaponSwitchScreen>()!;
        screen.Setup(pickable.InventoryItem, entity);
        screen.Show();
    }

    /// <summary>Asks the raid to put the item into the backpack, and offers the next one at once: the answer may take a while, and the player wants them all. If
    /// the item is still there after that, <c>LookAgain</c> offers it again. If the backpack is clearly full, the offer stays.</summary>
    private void Loot(EntityHandle entity)
    {
        ContextualActionButton.TutorialFinger.Active = false;
        MultiplayerManager.Send(new TryPickUpAndLootCommand { PickableEntity = entity, PlayerEntity = Q.Me });
        if (!Fits(entity)) return;
        _nextLook = Clock.Time + SecondsUntilNextLook;
        Forget(entity);
    }

    private static bool Fits(EntityHandle entity) => Q.FP.TryGet(entity, out Pickable pickable)
        && Q.FP.TryGet(Q.Me, out Inventory backpack) && backpack.HasRoomFor(Q.FP, pickable.InventoryItem);

    private void Equip(EntityHandle entity)
    {
        if (IsWeapon(entity) && !HasEmptyHand)
        {
            if (Clock.Time < _hasteEnds) return;
            BeginHaste();
        }
        SecondContextualActionButton.TutorialFinger.Active = false;
        MultiplayerManager.Send(new TryPickUpAndEquipCommand { PickableEntity = entity, PlayerEntity = Q.Me });
        HideUntilAnswered();
    }
}
