using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client;

// The offers of items on the ground.
public sealed partial class Offers
{
    /// The items in reach, in the order in which they were met. The last one is offered.
    public List<EntityHandle> PickableEncounters { get; } = [];

    /// What the button would take now.
    public EntityHandle OfferedItem { get; private set; }

    const float SecondsUntilNextLook = 1;

    /// Nobody compares weapons in a fight, and a third button would reach up to his feet.
    const float SecondsOfCalm = 5;
    float nextLook, calmFrom;
    bool isAsked;

    /// Has just fallen at the player's feet in a lesson. Offered at once, it would be back in his hands with the next press.
    EntityHandle castOff;

    void FollowPickables()
    {
        SimulationEvents.Subscribe<EventPickableItemEncountered>(this, met =>
        {
            if (!Q.IsMe(met.owner)) return;
            if (IsCastOff(met.Pickable)) castOff = met.Pickable;
            if (met.Pickable == castOff) return;
            if (!PickableEncounters.Contains(met.Pickable)) PickableEncounters.Add(met.Pickable);
            ShowWhatRemains();
        });
        SimulationEvents.Subscribe<EventPickableTriggerExit>(this, left =>
        {
            if (!Q.IsMe(left.Picker)) return;
            if (left.PickableEntity == castOff) castOff = default;
            Forget(left.PickableEntity);
        });
        SimulationEvents.Subscribe<EventOnPickablePickedUp>(this, taken => Forget(taken.PickableEntity));
        SimulationEvents.Subscribe<EventWeaponAction>(this, shot => FightIfLocal(shot.Source));
        SimulationEvents.Subscribe<EventDamaged>(this, hit => FightIfLocal(hit.damageInfo.Target));
    }

    void FightIfLocal(EntityHandle character)
    {
        if (!Q.IsMe(character)) return;
        calmFrom = Clock.Time + SecondsOfCalm;
        CompareButton.Hide();
    }

    /// An encounter may have been a wrong guess. Then nobody tells that it is over.
    protected override void OnFrame()
    {
        if (!Q.IsRunning) return;
        FollowHands();
        if (Clock.Time >= nextLook) LookAgain();
        if (!CompareButton.IsShown && Clock.Time >= calmFrom && IsComparable(OfferedItem)) OfferComparison(OfferedItem);
        if (PickableEncounters.Count == 0) return;
        var last = PickableEncounters[^1];
        if (Q.FP.Has<Pickable>(last) && !PickableSystem.IsTouchedBy(Q.FP, last, Q.Me)) Forget(last);
    }

    /// That the player has left an item may have been a wrong guess too, and the raid may not have heeded his press:
    /// he would stand on it without a button.
    void LookAgain()
    {
        nextLook = Clock.Time + SecondsUntilNextLook;
        var isMissing = isAsked;
        isAsked = false;
        foreach (var item in Q.FP.Each<Pickable>())
        {
            if (item == castOff || PickableEncounters.Contains(item) || Q.FP.Ref<Pickable>(item).Config.Find(Q.FP) is not OfferedPickableConfig
                || !PickableSystem.IsTouchedBy(Q.FP, item, Q.Me)) continue;
            PickableEncounters.Add(item);
            isMissing = true;
        }
        if (isMissing) ShowWhatRemains();
    }

    static bool IsCastOff(EntityHandle item) => GameManager.Instance is { PlayData.gameMode: GameMode.FTUE }
        && Q.FP.TryGet(item, out Pickable pickable) && Q.IsMe(pickable.Source)
        && Q.FP.TryGet(item, out Simulation.Timer timer) && (Q.FP.Clock - timer.Tick) * Q.FP.Global.DefaultDeltaTime < Fixed.Half;

    void HideUntilAnswered()
    {
        HideButtons();
        (isAsked, nextLook) = (true, Clock.Time + SecondsUntilNextLook);
    }

    /// Coins and the like are passed without an offer, and must not end that of a box.
    void Forget(EntityHandle pickable)
    {
        if (PickableEncounters.Remove(pickable)) ShowWhatRemains();
    }

    Prompt? FindItem(bool thatFits)
    {
        PickableEncounters.RemoveAll(static met => !Q.FP.Has<Pickable>(met));
        var last = PickableEncounters.FindLastIndex(met => !thatFits || Fits(met) || IsForEmptyHand(met));
        if (last < 0) return null;

        var entity = PickableEncounters[last];
        var pickable = Q.FP.Ref<Pickable>(entity);
        var name = ItemManager.GetItem(pickable.InventoryItem.Config.Id)?.Name ?? "";
        var isEquipment = pickable.Config.Find(Q.FV)
            is WeaponPickableConfig or ActionItemPickableConfig or PassivePickableConfig or ArmorPickableConfig;
        var loot = new Prompt(entity, "Loot", isEquipment ? "" : name, lootIcon, () => Loot(entity));
        if (!isEquipment || !DebugSceneMode) return loot;
        var equip = new Prompt(entity, "Equip", name, equipIcon, () => Equip(entity));
        return IsForEmptyHand(entity) ? equip with { Other = loot } : loot with { Other = equip };
    }

    /// Who has no weapon needs this one in his hand, not in his backpack: it is what the first button does.
    /// Lessons point at the buttons where they usually are.
    bool IsForEmptyHand(EntityHandle entity) => IsFreeChoice && Q.FP.TryGet(entity, out Pickable pickable)
        && pickable.Config.Find(Q.FV) is WeaponPickableConfig && EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull();

    /// A lesson that lets him take it in one way only must not be left by another.
    bool IsFreeChoice => _contextualActionButton.juicyButton.Interactable && _secondContextualActionButton.juicyButton.Interactable;

    bool IsComparable(EntityHandle entity) => IsFreeChoice && Q.FP.TryGet(entity, out Pickable pickable)
        && pickable.Config.Find(Q.FV) is WeaponPickableConfig && !EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull();

    void OfferComparison(EntityHandle entity) => CompareButton.Show("Compare", "", lookIcon, () => Compare(entity));

    static void Compare(EntityHandle entity)
    {
        if (!Q.FP.TryGet(entity, out Pickable pickable)) return;
        var screen = UIManager.Instance!.GetScreen<WeaponSwitchScreen>()!;
        screen.Setup(pickable.InventoryItem, entity);
        screen.Show();
    }

    /// The raid decides. The offer stays when it is plain that the backpack is full.
    void Loot(EntityHandle entity)
    {
        _contextualActionButton.TutoFinger.Active = false;
        MultiplayerManager.Send(new TryPickUpAndLootCommand { pickableEntity = entity, playerEntity = Q.Me });
        if (Fits(entity)) HideUntilAnswered();
    }

    static bool Fits(EntityHandle entity) => Q.FP.TryGet(entity, out Pickable pickable)
        && Q.FP.TryGet(Q.Me, out Inventory backpack) && backpack.HasRoomFor(Q.FP, pickable.InventoryItem);

    void Equip(EntityHandle entity)
    {
        _secondContextualActionButton.TutoFinger.Active = false;
        MultiplayerManager.Send(new TryPickUpAndEquipCommand { pickableEntity = entity, playerEntity = Q.Me });
        HideUntilAnswered();
    }
}
