/*
 * Sets fixed world angles in each frame, which undoes any turn inherited from the parent.
 */
namespace Draskel.Client;

public sealed class IgnoreParentRotationBehaviour : Component
{
    /// <summary>Degrees.</summary>
    public Vector3 WorldRotation { get; init; }

    protected override void OnFrame() => Node.Euler = WorldRotation;
}
