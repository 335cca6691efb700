namespace Draskel.Client;

/// What the local player can do where he stands: open, help, pick up, call the helicopter. F does it, G wears an item.
public sealed class Surroundings : Manager<Surroundings>
{
    static readonly Fixed Reach = Fixed.Ratio(12, 10);

    readonly List<EntityHandle> things = [], items = [];

    public bool IsNear(EntityHandle entity) => things.Contains(entity) || items.Contains(entity);

    /// What F does now, in words. None: nothing.
    public string? Offer { get; private set; }

    /// What G does now.
    public string? SecondOffer { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventPickableItemEncountered>(this, near => Enter(items, near.owner, near.Pickable));
        SimulationEvents.Subscribe<EventPickablePickUpAttemptFailed>(this, failed =>
        {
            if (Q.IsMe(failed.Picker)) UIManager.Toast(failed.reason);
        });
        SimulationEvents.Subscribe<EventPickableTriggerExit>(this, far => Leave(items, far.Picker, far.PickableEntity));
    }

    protected override void OnGameStarted(Game game)
    {
        things.Clear();
        items.Clear();
    }

    protected override void OnFrame()
    {
        (Offer, SecondOffer) = (null, null);
        if (!Q.IsPlaying || !Q.FP.TryGet(Q.Me, out Transform3D here) || UIManager.Instance?.IsUIOpen() == true) return;
        var frame = Q.FP;
        FindThings(frame, here);
        for (var i = items.Count - 1; i >= 0; i--)
            if (!frame.Exists(items[i])) items.RemoveAt(i);
        if (frame.TryGet(Q.Me, out Health health) && health.IsDead) return;

        if (FindExit(frame, here) is { IsNone: false } exit) Do(exit, frame.Ref<Extraction>(exit).State == ExtractionState.READY ? "Get on board" : "Call the helicopter", new TriggerExtractionCommand { ExtractionEntity = exit });
        else if (items.Count > 0) OfferItem(frame, items[^1]);
        else if (FindThing(frame) is { IsNone: false } thing) Do(thing, Verb(frame, thing), new InteractCommand { Interactable = thing });
    }

    void Do(EntityHandle entity, string words, Command command)
    {
        Offer = words;
        if (Keys.Down(Key.F)) MultiplayerManager.Send(command);
    }

    void OfferItem(Frame frame, EntityHandle entity)
    {
        var item = frame.Ref<Pickable>(entity).InventoryItem.Config.Find(frame);
        Offer = $"Take {Words.Of(item)}";
        if (Keys.Down(Key.F)) Q.Game.Send(new TryPickUpAndLootCommand { pickableEntity = entity, playerEntity = Q.Me });
        if (item?.IsEquipable() != true) return;
        SecondOffer = $"Use {Words.Of(item)}";
        if (Keys.Down(Key.G)) Q.Game.Send(new TryPickUpAndEquipCommand { pickableEntity = entity, playerEntity = Q.Me });
    }

    /// The own way out, if one stands in it and it can be called or boarded.
    static EntityHandle FindExit(Frame frame, in Transform3D here)
    {
        if (!frame.TryGet(Q.Me, out PlayerLink link)) return EntityHandle.None;
        foreach (var entity in frame.Each<Extraction, Transform3D>())
        {
            ref var exit = ref frame.Ref<Extraction>(entity);
            if (exit.TeamID == link.TeamID && exit.State is ExtractionState.WAITING or ExtractionState.READY
                && FixedVector3.SqrDistance(frame.Ref<Transform3D>(entity).Position, here.Position) <= 9) return entity;
        }
        return EntityHandle.None;
    }

    /// Whatever can be used and is within reach: solid things can't be stood on, so their edge counts.
    void FindThings(Frame frame, in Transform3D here)
    {
        things.Clear();
        foreach (var entity in frame.Each<Interactable, Transform3D>())
        {
            if (entity == Q.Me || !frame.TryGet(entity, out PhysicsCollider3D collider)) continue;
            var size = Fixed.Max(collider.Shape.Radius, Fixed.Max(collider.Shape.Extents.X, collider.Shape.Extents.Z));
            var way = frame.Ref<Transform3D>(entity).Position - here.Position;
            if ((way.X * way.X) + (way.Z * way.Z) <= (size + Reach) * (size + Reach)) things.Add(entity);
        }
    }

    EntityHandle FindThing(Frame frame)
    {
        var (nearest, least) = (EntityHandle.None, Fixed.MaxValue);
        foreach (var thing in things)
        {
            if (Verb(frame, thing).Length == 0) continue;
            var distance = FixedVector3.SqrDistance(frame.Ref<Transform3D>(thing).Position, frame.Ref<Transform3D>(Q.Me).Position);
            if (distance < least) (nearest, least) = (thing, distance);
        }
        return nearest;
    }

    /// Empty for what can't be used now.
    static string Verb(Frame frame, EntityHandle thing)
    {
        if (frame.TryGet(thing, out Container box))
            return frame.Heap.List(frame.Ref<Inventory>(thing).InventoryItems).Count == 0 || box.triggeredOpening && box.openingTimer > 0 ? "" : "Open";
        if (frame.TryGet(thing, out LastStand lastStand))
            return !lastStand.IsActive ? "" : GameManager.Instance!.IsInSameTeamAsLocal(thing) ? "Help up" : "Finish off";
        return frame.Has<AutomaticTurret>(thing) ? "Hack" : "Use";
    }

    static void Enter(List<EntityHandle> list, EntityHandle actor, EntityHandle entity)
    {
        if (Q.IsMe(actor) && !list.Contains(entity)) list.Add(entity);
    }

    static void Leave(List<EntityHandle> list, EntityHandle actor, EntityHandle entity)
    {
        if (Q.IsMe(actor)) list.Remove(entity);
    }
}

static class Loot
{
    /// Moves the first item of a box for which the backpack has room. None when nothing more fits.
    public static MoveInventoryItemCommand? Next(Frame frame, EntityHandle owner, EntityHandle box)
    {
        if (!frame.Has<Inventory>(owner) || !frame.Has<Inventory>(box)) return null;
        foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(box).InventoryItems))
        {
            if (!frame.Ref<Inventory>(owner).CanAddItem(frame, item, out var x, out var y) || x < 0) continue;
            return new() { SourceInventory = box, TargetInventory = owner, InstanceID = item.InstanceID, EndX = x, EndY = y };
        }
        return null;
    }
}

static class Words
{
    /// A thing's name for people: "burst_rifle" is a burst rifle.
    public static string Of(Asset? asset) => asset?.Name.Replace('_', ' ') ?? "it";
}
