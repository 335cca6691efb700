namespace Draskel.Client;

/// Offers the nearest thing that can be used, for those whose views don't do it themselves.
public sealed class Surroundings : Manager<Surroundings>
{
    static readonly Fixed Reach = Fixed.Ratio(12, 10);

    readonly List<EntityHandle> things = [];
    EntityHandle offered;

    public bool IsNear(EntityHandle entity) => things.Contains(entity);

    protected override void OnFrame()
    {
        if (!Q.IsPlaying || !Q.FP.TryGet(Q.Me, out Transform3D here) || PlayerControlsManager.Instance is not { } controls) return;
        FindThings(Q.FP, here);
        var thing = FindThing(Q.FP);
        if (thing == offered) return;
        if (!offered.IsNone) controls.HideContextualActionButton(offered);
        offered = thing;
        if (thing.IsNone) return;
        switch (Verb(Q.FP, thing))
        {
            case "Open": controls.ShowOpenContainerButton(thing, "", Q.FP.Ref<Container>(thing).isSolo); break;
            case "Help up": controls.ShowAssistButton(thing); break;
            case "Finish off": controls.ShowExecuteButton(thing); break;
            case "Hack": controls.ShowHackAutomaticTurretButton(thing, "Turret"); break;
            default: controls.ShowUseHealingStationButton(thing, ""); break;
        }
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
}
