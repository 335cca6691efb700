/*
 * Takes each player's move command before the entities are updated, sends the NPC off and notes
 * the goal in its NPC component. Update then watches for the arrival, clears IsMoving and raises
 * the event, so an arrival is reported once per order.
 */
namespace Draskel.Simulation;

/// <summary>Walks the people of the headquarters to where the client wants them.</summary>
public sealed class NPCSystem : EntitySystem<NPC, Transform3D, NavMeshPathfinder>, IAdded<NPC>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref NPC npc) => frame.Events.NPCSpawned(entity);

    public override void BeforeEntities(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            if (frame.GetPlayerCommand<MoveNPCToPositionCommand>(frame.Ref<PlayerLink>(player).Player) is not { } order) continue;
            if (!frame.SendTo(order.Entity, order.Position) || !frame.Has<NPC>(order.Entity)) continue;
            ref var npc = ref frame.Ref<NPC>(order.Entity);
            npc.Destination = order.Position;
            npc.IsMoving = true;
        }
    }

    public override void Update(Frame frame, EntityHandle entity, ref NPC npc, ref Transform3D transform, ref NavMeshPathfinder path)
    {
        // The distance is squared, so the limit of 1 means one unit. An NPC whose path ends
        // farther away stays marked as moving.
        if (path.CornersLeft > 0 || !npc.IsMoving || FixedVector3.SqrDistance(npc.Destination, transform.Position) >= 1) return;
        npc.IsMoving = false;
        frame.Events.NPCReachedItsDestination(entity);
    }
}
