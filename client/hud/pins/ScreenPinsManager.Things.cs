namespace Draskel.Client;

// The pins of supplies, of safes that are being opened, of marked enemies, and of what is heard near the player.
public sealed partial class ScreenPinsManager
{
    private const float Earshot = 50, MarkedHeight = 2.5f;

    private readonly Dictionary<EntityHandle, ContainerDropPinController> _drops = [];
    private readonly Dictionary<EntityHandle, ContainerTimeScreenPinController> _timers = [];
    private readonly Dictionary<EntityHandle, VulnerabilityScreenPinController> _marks = [];

    /// <summary>Counts the containers with common supplies that are nearer to the player than this.</summary>
    public int SuppliesWithin(float distance)
    {
        var count = 0;
        foreach (var pin in _drops.Values)
            if (!pin.HasKeyCard && !pin.IsGolden && pin.Distance < distance) count++;
        return count;
    }

    /// <summary>Of all pins at the edge of the screen that lead to common supplies, the one whose supplies are nearest.</summary>
    public ContainerDropPinController? NearestSuppliesAtEdge
    {
        get
        {
            ContainerDropPinController? nearest = null;
            foreach (var pin in _drops.Values)
            {
                if (pin.HasKeyCard || pin.IsGolden || pin.State == PinState.InsideScreen) continue;
                if (nearest == null || pin.Distance < nearest.Distance) nearest = pin;
            }
            return nearest;
        }
    }

    private void HearOfEvents()
    {
        SimulationEvents.SubscribeTrue<EventBarrelExploded>(this, blast => Point(EventPin.Explosion, blast.Position.ToVector()));
        SimulationEvents.SubscribeTrue<EventExtractionTriggered>(this, called =>
        {
            if (Q.FV.TryGet(called.ExtractionEntity, out Transform3D exit)) Point(EventPin.Helicopter, exit.Position.ToVector());
        });
        SimulationEvents.SubscribeTrue<EventKilled>(this, killed =>
        {
            var victim = killed.Character;
            if (!Q.FV.Has<PlayerCharacter>(victim) || !Q.FV.TryGet(victim, out Transform3D place)) return;
            if (!GameManager.Instance!.IsInSameTeamAsLocal(victim)) Point(EventPin.Death, place.Position.ToVector());
        });
        SimulationEvents.SubscribeTrue<EventVulnerabilityApplied>(this, applied => Mark(applied.Target));
        SimulationEvents.SubscribeTrue<EventVulnerabilityProc>(this, used =>
        {
            if (!_marks.Remove(used.Target, out var pin)) return;
            pin.Burst();
            pin.FadeOut();
        });
        SimulationEvents.SubscribeTrue<EventVulnerabilityEnded>(this, ended =>
        {
            if (_marks.Remove(ended.Target, out var pin)) pin.FadeOut();
        });
    }

    private void FollowContainers(Frame frame)
    {
        foreach (var entity in frame.Each<Container>())
        {
            ref readonly var box = ref frame.Ref<Container>(entity);
            var isDrop = box.Type >= LootPointType.Drop && HoldsSomethingNew(frame, entity, box);
            Follow(_drops, entity, isDrop, ContainerDropPinController.Build);
            Follow(_timers, entity, box.TriggeredOpening && box.OpeningTimer > 0, ContainerTimeScreenPinController.Build);
        }
        foreach (var item in frame.Each<Pickable>())
            if (IsCardOfFallen(frame, item)) Follow(_drops, item, KeyCards.AreSought(frame), ContainerDropPinController.Build);
    }

    /// <summary>Whether the container is worth a pin: it is still closed, or it holds a keycard that the player needs.</summary>
    internal static bool HoldsSomethingNew(Frame frame, EntityHandle entity, in Container box)
    {
        if (!box.AlreadyOpen) return true;
        if (box.Type != LootPointType.DropKeyCard || !KeyCards.AreSought(frame)) return false;
        foreach (var item in frame.Each<Pickable>())
        {
            ref readonly var lying = ref frame.Ref<Pickable>(item);
            if (lying.Source == entity && lying.Config.Find(frame) is UtilityPickableConfig) return true;
        }
        return false;
    }

    /// <summary>Whether this item is a keycard that a player had taken and lost again. A card that lies in its container needs no pin of its own.</summary>
    internal static bool IsCardOfFallen(Frame frame, EntityHandle item)
    {
        ref readonly var lying = ref frame.Ref<Pickable>(item);
        return KeyCards.IsCard(frame, lying.InventoryItem) && !frame.Has<Container>(lying.Source);
    }

    private void Follow<T>(Dictionary<EntityHandle, T> pins, EntityHandle entity, bool isDue, Func<EntityHandle, EntityView, T> build)
        where T : ScreenPinController
    {
        if (pins.TryGetValue(entity, out var pin))
        {
            if (isDue && pin.Alive()) return;
            pins.Remove(entity);
            if (pin.Alive()) pin.Node.Destroy();
        }
        else if (isDue && EntityViews.Find(entity) is { } view) Add(pins[entity] = build(entity, view));
    }

    private void Point(EventPin kind, Vector3 place)
    {
        if (GameManager.Instance?.LocalView.OrNone() is { } player && Vector3.Distance(player.Node.Position, place) <= Earshot)
            Add(EventScreenPinController.Build(kind, place));
    }

    /// <summary>Marks an enemy on whom the next hit is critical. A mark that is still there fades in again.</summary>
    private void Mark(EntityHandle target)
    {
        if (EntityViews.Find(target) is not { } view) return;
        if (_marks.TryGetValue(target, out var pin) && pin.Alive()) pin.FadeIn();
        else Add(_marks[target] = VulnerabilityScreenPinController.Build(view));
        DamageNumbersDisplayer.Instance?.DisplayAction("MARKED", view.Node.Position + Vector3.UnitY * MarkedHeight);
    }
}
