using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Compares a weapon on the ground with the one in the player's hands. The raid goes on while the screen is open.</summary>
public sealed class WeaponSwitchScreen : UIScreen
{
    private const float Apart = ItemDetailView.Width / 2 + 20, Lowest = -180;

    private InventoryItem _itemToSwitchWith;
    private EntityHandle _pickableEntityRef;
    private UiRect? _currentItemDetailView, _itemToSwitchWithDetailView;

    /// <summary>The player has chosen to take the weapon into his hands or his backpack. Raised even if the backpack has no room for it.</summary>
    public SceneEvent OnLootOrEquip { get; } = new();
    public static Notice<InventoryItem> OnLootOrEquipStatic { get; } = new();

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new WeaponSwitchScreen
        {
            Content = new("Weapons", At.Full()), Overlay = new(), CurrencyDisplay = TypeCurrencyDisplay.None, ShowsHealth = true,
        };
        screen.Content.Add(Caption("In your hands", -Apart));
        screen.Content.Add(Caption("On the ground", Apart));
        return Frame("Weapon on the ground", screen);
    }

    /// <summary>Called before the screen is shown.</summary>
    public void Setup(in InventoryItem item, EntityHandle pickable)
    {
        _itemToSwitchWith = item;
        _pickableEntityRef = pickable;
        _currentItemDetailView?.Destroy();
        _itemToSwitchWithDetailView?.Destroy();
        var equip = new JuicyButton { Caption = "Equip", Style = ButtonStyle.Own, Key = Key.G, Clicked = { Equip } };
        var loot = new JuicyButton { Caption = "Loot", Style = ButtonStyle.Next, Clicked = { Loot } };
        Content.Add(_itemToSwitchWithDetailView = ItemDetailView.Panel(item, static size => Beside(Apart, size), equip, loot));

        var worn = EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon);
        _currentItemDetailView = worn.IsNull() ? null : ItemDetailView.Panel(worn, static size => Beside(-Apart, size));
        if (_currentItemDetailView != null) Content.Add(_currentItemDetailView);
    }

    /// <summary>Puts the weapon into the player's hands. The old one is left on the ground.</summary>
    public void Equip()
    {
        Answer(equip: true);
        End();
    }

    /// <summary>Puts the weapon into the backpack. If that is full, the player sees what he carries and can leave something here.</summary>
    public void Loot()
    {
        var hasRoom = Q.FP.TryGet(Q.Me, out Inventory backpack) && backpack.HasRoomFor(Q.FP, _itemToSwitchWith);
        if (hasRoom) Answer(equip: false);
        End();
        if (!hasRoom) UIManager.Instance!.GetScreen<InventoryScreen>()!.MakeRoomFor(_itemToSwitchWith, _pickableEntityRef);
    }

    public override void InitScreen()
    {
        SimulationEvents.Subscribe<EventPickableTriggerExit>(this, left =>
        {
            if (Q.IsMe(left.Picker)) Leave(left.PickableEntity);
        });
        SimulationEvents.Subscribe<EventOnPickablePickedUp>(this, taken => Leave(taken.PickableEntity));
        SimulationEvents.Subscribe<EventDamaged>(this, damaged =>
        {
            if (IsOpen && Q.IsMe(damaged.DamageInfo.Target)) Hide();
        });
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () => Leave(_pickableEntityRef));
    }

    public override void OnShow() { }
    public override void OnHide() { }

    private void Answer(bool equip) => MultiplayerManager.Send(new PickableItemEncounteredActionResultCommand
    {
        Owner = Q.Me, Pickable = _pickableEntityRef, InventoryItem = _itemToSwitchWith, Equip = equip,
    });

    private void End()
    {
        Hide();
        OnLootOrEquip.Raise();
        OnLootOrEquipStatic.Raise(_itemToSwitchWith);
    }

    private void Leave(EntityHandle pickable)
    {
        if (IsOpen && pickable == _pickableEntityRef) Hide();
    }

    /// <summary>Places one of the two cards. Their lower edges are at the same height, however long the cards are.</summary>
    private static At Beside(float x, Vector2 size) => At.Middle(x, Lowest + size.Y / 2, size.X, size.Y);

    private static UiRect Caption(string text, float x) => new(text, At.Middle(x, Lowest - 32, ItemDetailView.Width, 40))
    {
        new Text { Value = text, Style = Theme.Label, Wraps = false, HitTarget = false },
    };
}
