/*
 * Decides what a touch or a pick-up command does with each kind of item on the ground.
 * PickableSystem writes the character into pickable.TargetCharacter first and then calls a method
 * here, so these methods read the toucher from there. Offered kinds only raise an event for a
 * player, whose command later comes back through TryPickUpAndEquip or TryPickUpAndLoot. Trinkets
 * and drones go to the toucher without an offer, while coins and heals work on the spot and
 * destroy their entity.
 */
namespace Draskel.Simulation;

/// <summary>An item that isn't taken by stepping on it: the client offers it to the player.</summary>
public abstract class OfferedPickableConfig : PickableConfig
{
    /// <summary>Bots leave an item to a player of their team who is this near. He may still want it: he has opened the box, beaten the boss, or sorts his
    /// backpack.</summary>
    private static readonly Fixed Sight = 10;

    /// <summary>Offers the item to a player. A bot takes it at once, unless a player of its team may want it.</summary>
    public override void PickableAction(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        var toucher = pickable.TargetCharacter;
        // TryGetPlayer tells players from bots. A bot that is refused leaves the item where it is,
        // and since a touch is reported on entering, it has to step off and on again to be asked
        // anew.
        if (!frame.Has<PlayerCharacter>(toucher) || frame.TryGetPlayer(toucher, out _))
            frame.Events.PickableItemEncountered(toucher, pickable.InventoryItem, entity);
        else if (!IsOfMate(frame, entity, toucher))
            TryPickUpAndLoot(frame, entity, ref pickable);
    }

    /// <summary>
    /// Tells whether a bot should leave the item alone. A bot without a player team has no mates to
    /// consider, so the answer is false and it may loot. The keycard test comes before the search
    /// for mates because it holds at any distance.
    /// </summary>
    internal static bool IsOfMate(Frame frame, EntityHandle entity, EntityHandle bot)
    {
        if (!frame.TryGetPlayerTeam(bot, out var team)) return false;
        if (IsSoughtCard(frame, entity, bot)) return true;
        var place = frame.Ref<Transform3D>(entity).Position;
        foreach (var mate in frame.Each<PlayerLink, Transform3D>())
        {
            // Other teams, links without a player and dead mates don't reserve anything. Without
            // these tests, a team of bots would keep its own members from looting.
            ref var link = ref frame.Ref<PlayerLink>(mate);
            if (link.TeamId != team || link.Player.IsNone || frame.IsDead(mate)) continue;
            if (Targeting.IsWithin(frame.Ref<Transform3D>(mate).Position, place, Sight)) return true;
        }

        return false;
    }

    /// <summary>Whether the item is a keycard that a player of the bot's team looks for, however far away he is. Bots themselves need no keycards.</summary>
    private static bool IsSoughtCard(Frame frame, EntityHandle entity, EntityHandle bot) =>
        frame.Ref<Pickable>(entity).InventoryItem.Config.Find(frame) is KeyCardConfig
        && frame.TryGetTeam(bot, out var team) && frame.Heap.List(frame.Global.Teams)[team].SeeksKeyCard;

    /// <summary>
    /// Reached by a bot's touch and by a player's loot command alike, so the test for mates stays
    /// in PickableAction and doesn't hold back a player who asks.
    /// </summary>
    public override void TryPickUpAndLoot(Frame frame, EntityHandle entity, ref Pickable pickable) => Loot(frame, entity, ref pickable);

    /// <summary>
    /// A toucher without PlayerCharacter gets default stats, so the slot unlocks can be read
    /// without a check.
    /// </summary>
    protected static UpgradeStats StatsOf(Frame frame, EntityHandle toucher) =>
        frame.TryGet(toucher, out PlayerCharacter character) ? character.UpgradeStatsData : default;
}

[AssetFolder("pickables/weapons")]
public sealed class WeaponPickableConfig : OfferedPickableConfig
{
    public override void TryPickUpAndEquip(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        // The test only decides what the log says. Exchange is called in both cases.
        var hasHands = frame.Has<WeaponSlot>(pickable.TargetCharacter);
        frame.Context.Log.Info($"WeaponPickableConfig::TryPickUpAndEquip{(hasHands ? "" : "::Failed")}");
        Exchange<WeaponSlot>(frame, entity, ref pickable);
    }
}

[AssetFolder("pickables/armor")]
public sealed class ArmorPickableConfig : OfferedPickableConfig
{
    public override void TryPickUpAndEquip(Frame frame, EntityHandle entity, ref Pickable pickable) =>
        Exchange<ArmorSlot>(frame, entity, ref pickable);
}

[AssetFolder("pickables/outfits")]
public sealed class OutfitPickableConfig : OfferedPickableConfig
{
    public override void TryPickUpAndEquip(Frame frame, EntityHandle entity, ref Pickable pickable) =>
        Exchange<OutfitSlot>(frame, entity, ref pickable);
}

[AssetFolder("pickables/passives")]
public sealed class PassivePickableConfig : OfferedPickableConfig
{
    /// <summary>
    /// The unlock is read from the toucher's stats at the moment of the exchange, so an upgrade
    /// counts from the next pick-up on.
    /// </summary>
    public override void TryPickUpAndEquip(Frame frame, EntityHandle entity, ref Pickable pickable) =>
        ExchangeInTwo<PassiveItemSlot1, PassiveItemSlot2>(
            frame, entity, ref pickable, StatsOf(frame, pickable.TargetCharacter).GearSlotUnlock);
}

[AssetFolder("pickables/quick-actions")]
public sealed class ActionItemPickableConfig : OfferedPickableConfig
{
    public override void TryPickUpAndEquip(Frame frame, EntityHandle entity, ref Pickable pickable) =>
        ExchangeInTwo<QuickActionItemSlot1, QuickActionItemSlot2>(
            frame, entity, ref pickable, StatsOf(frame, pickable.TargetCharacter).QuickItemSlotUnlock);
}

/// <summary>Keycards and the like.</summary>
[AssetFolder("pickables/utilities")]
public sealed class UtilityPickableConfig : OfferedPickableConfig;

[AssetFolder("pickables/trinkets")]
public sealed class TrinketPickableConfig : PickableConfig
{
    /// <summary>
    /// Needed because a touch loots at once here: PickableSystem passes over the one who dropped
    /// the item if it became touchable no more than two ticks ago.
    /// </summary>
    public override bool IsKept => true;

    public override void PickableAction(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        if (!frame.Has<Inventory>(pickable.TargetCharacter))
            frame.Context.Log.Error("TrinketPickableConfig: Entity does not have Backpack component");
        Loot(frame, entity, ref pickable);
    }
}

[AssetFolder("pickables/drones")]
public sealed class DronePickableConfig : PickableConfig
{
    public override bool IsKept => true;

    /// <summary>
    /// Three cases: without a DroneSlot the item stays on the ground and an error is logged, an
    /// empty slot is filled directly, and with a filled one the new drone is looted, so the drone
    /// in use isn't swapped out.
    /// </summary>
    public override void PickableAction(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        if (!frame.TryGet(pickable.TargetCharacter, out DroneSlot slot))
            frame.Context.Log.Error("A drone was touched by somebody who can't carry one.");
        else if (slot.DroneInventoryItem.IsNull())
            Exchange<DroneSlot>(frame, entity, ref pickable);
        else
            Loot(frame, entity, ref pickable);
    }
}

/// <summary>Gold for the character that touches it, for the owner of a drone that does, or for the player who leads a bot that does.</summary>
[AssetFolder("pickables/coins")]
public sealed class CoinPickableConfig : PickableConfig
{
    public override void PickableAction(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        var toucher = pickable.TargetCharacter;
        // The order matters: a drone passes the gold to its owner, and only other touchers are
        // checked for a leading player. If there is none, the toucher keeps the gold himself.
        var rich = frame.TryGet(toucher, out Drone drone) ? drone.Owner
            : Teammates.FindPlayerInLead(frame, toucher) is { IsNone: false } leader ? leader
            : toucher;
        // If the receiver has no PlayerLink, there is no purse to fill, and the coin stays on the
        // ground.
        if (!frame.Has<PlayerLink>(rich)) return;

        var amount = pickable.InventoryItem.StackSize;
        ref var link = ref frame.Ref<PlayerLink>(rich);
        // Gold above the limit is lost. With 10 left to the limit, a coin of 25 adds 10, yet the
        // event and the signal below still report 25.
        link.Gold = Math.Min(link.Gold + amount, PlayerLink.MostGold);
        frame.Events.OnPickablePickedUp(entity, toucher, false, false, pickable, false);
        frame.Events.GoldPickup(toucher, amount, link.Gold);
        if (frame.IsVerified) frame.Signals.OnGoldPickup(toucher, amount);
        frame.Destroy(entity);
    }
}

[AssetFolder("pickables/heals")]
public sealed class HealPickableConfig : PickableConfig
{
    /// <summary>
    /// Leaves out the dead as well as the healthy. PickableSystem asks this in its update for
    /// characters standing on the item. Without the test for full health, PickableAction would
    /// raise its failure event there again and again.
    /// </summary>
    public static bool CanHeal(Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.TryGet(entity, out Health health) && health.CurrentValue > 0
        && health.CurrentValue < health.GetMaxHealth(frame, entity);

    public override void PickableAction(Frame frame, EntityHandle entity, ref Pickable pickable)
    {
        var toucher = pickable.TargetCharacter;
        if (!frame.Has<PlayerLink>(toucher) || !frame.TryGet(toucher, out Health health)) return;
        // The item stays when there is nothing to heal, so it can still work later if the
        // character is hurt while standing on it.
        if (health.CurrentValue >= health.GetMaxHealth(frame, toucher))
        {
            frame.Events.PickablePickUpAttemptFailed(entity, toucher, pickable, "Nothing to heal");
            return;
        }

        // The signal names the item as the source of the healing, so it has to be raised before
        // the entity is destroyed.
        if (pickable.InventoryItem.Config.Find(frame) is HealConfig heal)
            frame.Signals.OnHeal(new HealingInfo { Value = heal.Value, Source = entity, Target = toucher });
        frame.Events.OnPickablePickedUp(entity, toucher, false, false, pickable, false);
        frame.Destroy(entity);
    }
}
