/*
 * Sets a fixed world position in each frame, which undoes any movement inherited from the parent.
 */
namespace Draskel.Client;

public sealed class IgnoreParentPositionBehaviour : Component
{
    public Vector3 WorldPosition { get; init; }

    protected override void OnFrame() => Node.Position = WorldPosition;
}
