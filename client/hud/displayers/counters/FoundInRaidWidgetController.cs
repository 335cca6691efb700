using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Lights up for the rest of the raid when the local player has found a keycard.</summary>
public sealed class FoundInRaidWidgetController : Component
{
    public UiRect KeyCardLootedIcon { get; } =
        new UiRect("Mark", At.Full()) { HudParts.Drawing(static (paint, area) => KeyCardMark.Draw(paint, area)) }.Inactive();

    public UiRect Dress(At at) => new("Keycard", at) { this, KeyCardLootedIcon };

    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ =>
            KeyCardLootedIcon.Active = RaidEndManager.Instance is { HasReturned: true } && KeyCards.Carries(Q.FV, Q.Me));
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, taken =>
        {
            if (Q.IsMe(taken.Picker) && taken.Pickable.Config.Find(Q.FP) is UtilityPickableConfig) Light();
        });
        // A player can also move a keycard from a box into his backpack. No event says then that it was picked up.
        SimulationEvents.SubscribeTrue<EventInventoryItemMoved>(this, moved =>
        {
            if (Q.IsMe(moved.TargetInventory.Owner) && KeyCards.Carries(Q.FV, Q.Me)) Light();
        });
    }

    private void Light()
    {
        if (!KeyCardLootedIcon.Active) KeyCardLootedIcon.PopIn(MotionTimes.CallOut);
    }
}
