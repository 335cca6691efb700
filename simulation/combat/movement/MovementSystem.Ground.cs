/*
 * Finds the ground under a character after it has moved, and sets the height and falling state
 * that the next steering step reads. Each tick casts one line down: a hit puts the feet on the
 * ground and ends the fall, a miss lets `FallingSpeed` grow from the next tick on.
 */
namespace Draskel.Simulation;

public sealed partial class MovementSystem
{
    /// <summary>A character may stand this much above a slope.</summary>
    private static readonly Fixed LargestGap = Fixed.FromRaw(3275);

    private static void FindGround(
        Frame frame, EntityHandle entity,
        ref CharacterController3D body, ref CustomCharacterController3D controller, ref Transform3D transform)
    {
        if (!controller.IsGrounded) controller.FallingSpeed += controller.FallingAcceleration * frame.DeltaTime;

        // The line starts half a unit above the feet, so feet that sank slightly still find the
        // ground. A `GroundedDistanceCheck` of 0.7 reaches 0.2 below them.
        var start = transform.Position + new FixedVector3(0, Fixed.Half, 0);
        var end = start - new FixedVector3(0, controller.GroundedDistanceCheck, 0);
        if (frame.Physics.LineCast(start, end, controller.GroundLayerMask, QueryOptions.Solid, out var ground))
        {
            if (!controller.IsGrounded) SetGrounded(frame, entity, ref controller, true);
            controller.FallingSpeed = 0;

            ref var height = ref transform.Position.Y;
            height = ground.Normal == FixedVector3.Up
                ? ground.Point.Y
                : ground.Point.Y + Fixed.Clamp(height - ground.Point.Y, 0, LargestGap);
            return;
        }

        if (controller.IsGrounded) SetGrounded(frame, entity, ref controller, false);
        else return;

        // A character that walks off an edge hops by `BaseJumpImpulse`. 0: it only falls.
        if (IsThrown(frame, entity) || frame.IsDown(entity)) return;
        // Runs only in the tick that loses the ground. `IsGrounded` is already false, so the next
        // steering keeps this upward speed.
        body.Velocity.Y += body.ConfigOf(frame).BaseJumpImpulse;
    }

    private static void SetGrounded(Frame frame, EntityHandle entity, ref CustomCharacterController3D controller, bool value)
    {
        controller.IsGrounded = value;
        frame.Events.GroundedStateChanged(entity, value);
    }
}
