/*
 * Derives position and rotation afresh from the linked entity's transform; only the angle adds up
 * between updates.
 */
namespace Draskel.Simulation;

/// <summary>Moves entities along with another entity, at a fixed offset or in circles around it.</summary>
public sealed class EntityMotionReplicatorSystem : EntitySystem<EntityMotionReplicator, Transform3D>
{
    public override void Update(Frame frame, EntityHandle entity, ref EntityMotionReplicator motion, ref Transform3D transform)
    {
        // Without a linked transform, the entity stays where it is.
        if (!frame.TryGet(motion.LinkedEntity, out Transform3D linked)) return;
        if (motion.RotationSpeed > 0) motion.CurrentAngle += motion.RotationSpeed * frame.DeltaTime;

        var turn = FixedQuaternion.AngleAxis(motion.CurrentAngle, FixedVector3.Up);
        var own = FixedQuaternion.Euler(motion.RelativeRotation);
        // With LocalOffset, the offset turns with the linked entity; otherwise it keeps to the
        // world's axes, apart from the circling.
        transform.Position = linked.Position + (turn * (motion.LocalOffset ? linked.Rotation * motion.Offset : motion.Offset));
        transform.Rotation = motion.LocalOffset ? turn * linked.Rotation * own : turn * own;
    }
}
