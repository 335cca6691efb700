namespace Draskel.Client;

// Keeps the views of the character's weapon, outfit, quick-action items and passive items, and shows the local player the name of an item that he gets.
public sealed partial class PlayerView
{
    private readonly QuickActionItemView?[] _quickActionItems = [null, null];
    private readonly PassiveItemView?[] _passiveItems = [null, null];

    public static Notice<EquipmentSlotType, InventoryItem> OnItemEquipToSlotLocal { get; } = new();

    public QuickActionItemView? QuickActionItemView1 => _quickActionItems[0].OrNone();
    public QuickActionItemView? QuickActionItemView2 => _quickActionItems[1].OrNone();
    public PassiveItemView? PassiveItemView1 => _passiveItems[0].OrNone();
    public PassiveItemView? PassiveItemView2 => _passiveItems[1].OrNone();

    /// <summary>Shows the weapon that the character holds now. <c>template</c>: its template. Null: he holds none. If he holds the same weapon as before, its
    /// view stays.</summary>
    public void DisplayEquippedWeapon(WeaponView? template) => CharacterView.WeaponView = ReplaceView(CharacterView.WeaponView, template);

    /// <summary>Dresses the figure. The outfit's own model is only made for lists of items, and is hidden here.</summary>
    public void DisplayEquippedOutfit(OutfitView? template)
    {
        CharacterView.OutfitView = ReplaceView(CharacterView.OutfitView, template);
        CharacterView.OutfitView?.Node.Active = false;
    }

    public void DisplayEquippedQuickActionItem(QuickActionItemView? template, int slotIndex) =>
        ShowInSlot(_quickActionItems, template, slotIndex);
    public void DisplayEquippedPassiveItem(PassiveItemView? template, int slotIndex) => ShowInSlot(_passiveItems, template, slotIndex);

    private void HearEquipment(EntityEvents own)
    {
        Follow<EventWeaponEquipped>(static e => e.Owner);
        Follow<EventWeaponUnequipped>(static e => e.Owner);
        Follow<EventArmorEquipped>(static e => e.Owner);
        Follow<EventArmorUnequipped>(static e => e.Owner);
        Follow<EventQuickActionItemEquipped>(static e => e.Owner);
        Follow<EventQuickActionItemUnequipped>(static e => e.Owner);
        Follow<EventPassiveItemEquipped>(static e => e.Owner);
        Follow<EventPassiveItemUnequipped>(static e => e.Owner);
        Follow<EventOutfitEquipped>(static e => e.Owner);
        Follow<EventOutfitUnequipped>(static e => e.Owner);
        Follow<EventInventoryItemRemovedFromSlot>(static e => e.Owner);
        own.Hear<EventCosmeticsChanged>(static e => e.Character, e =>
        {
            CharacterView.SetLooks(e.Gender, e.SkinToneIndex, e.HairColorIndex, e.HairStyleIndex, e.HideHelmet);
            PlayerDataManager.Instance?.UpdateCosmeticInfo();
            if (IsLocal) SocialManager.Instance?.Squad.ShowLoadout();
        });
        own.Hear<EventInventoryItemAdded>(static e => e.TargetInventory.Owner, e => OnLooted(e.InventoryItem));
        own.Hear<EventInventoryItemAddedToSlot>(static e => e.Owner, e => OnEquipped(e.InventoryItem, e.Slot));
        CharacterView.OnAimingStateChangedEvent.Subscribe(this, WarnOfEmptyHands);

        // Shows all equipment as it is in the frame, whenever an event of this type is raised. A swap raises several events, and their order doesn't matter
        // then.
        void Follow<TEvent>(Func<TEvent, EntityHandle> owner) where TEvent : class => own.Hear(owner, _ => DisplayEquipment(Q.FP));
    }

    private void DisplayEquipment(Frame frame)
    {
        if (!frame.Exists(Entity)) return;
        DisplayEquippedWeapon(TemplateIn<WeaponSlot>(frame) as WeaponView);
        DisplayEquippedQuickActionItem(TemplateIn<QuickActionItemSlot1>(frame) as QuickActionItemView, 1);
        DisplayEquippedQuickActionItem(TemplateIn<QuickActionItemSlot2>(frame) as QuickActionItemView, 2);
        DisplayEquippedPassiveItem(TemplateIn<PassiveItemSlot1>(frame) as PassiveItemView, 1);
        DisplayEquippedPassiveItem(TemplateIn<PassiveItemSlot2>(frame) as PassiveItemView, 2);
        DisplayEquippedOutfit(TemplateIn<OutfitSlot>(frame) as OutfitView);
    }

    private ItemView? TemplateIn<TSlot>(Frame frame) where TSlot : unmanaged, IEquipmentSlot<TSlot> =>
        frame.TryGet(Entity, out TSlot slot) ? ItemManager.GetItem(TSlot.ItemOf(ref slot).Config.Id) : null;

    /// <summary>Makes the view of an item in a slot. The view's model stays hidden: an item that is used in the hand shows a copy of the model there.</summary>
    private void ShowInSlot<T>(T?[] slots, T? template, int slotIndex) where T : ItemView
    {
        if (slotIndex is not (1 or 2)) return;
        var before = slots[slotIndex - 1];
        var now = slots[slotIndex - 1] = ReplaceView(before, template);
        if (now != before) now?.PreviewTransform.Preview.Active = false;
    }

    private T? ReplaceView<T>(T? shown, T? template) where T : ItemView
    {
        if (shown.Alive() && template != null && shown.ItemConfigRef.Id == template.ItemConfigRef.Id) return shown;
        shown?.Node.Destroy();
        var node = template?.Node.Copy(Stand);
        node?.SetLayer(Node.Layer, withChildren: true);
        return node?.Get<T>();
    }

    private void OnLooted(InventoryItem item)
    {
        if (IsLocal) ShowItemFeedback(item, "Looted", 0);
    }

    private void OnEquipped(InventoryItem item, EquipmentSlotType slot)
    {
        if (!IsLocal) return;

        // The tutorial explains new equipment itself, so no words appear over the character there.
        var isPastTutorial = PlayerDataManager.Instance is { PlayedFTUE: true } || GameManager.Instance is { AvoidFTUE: true };
        if (isPastTutorial) ShowItemFeedback(item, "Equipped", 1);
        OnItemEquipToSlotLocal.Raise(slot, item);
    }

    /// <summary>Tells a player who tries to aim without a weapon that he holds none: he may have dropped it, or put it into the backpack.</summary>
    private void WarnOfEmptyHands(bool aims)
    {
        if (aims && IsLocal && !CharacterView.WeaponView.Alive())
            TryShowFeedback("No weapon in hand", "", GameSettings.Instance.GetGradient(GameSettings.ColorGradientType.RarityCommon), 0);
    }

    /// <summary>Shows the name of a new item. Items that the character gets behind a loading screen aren't new to the player.</summary>
    private void ShowItemFeedback(InventoryItem item, string deed, int priority)
    {
        if (UIManager.Instance is { LoadingScreen.Active: true }) return;
        if (ItemManager.GetItem(item.Config.Id) is { ItemConfig: { } config } view)
            TryShowFeedback(view.Name, deed, GameSettings.Instance.GetRarityGradient(config.Rarity), priority);
    }
}
