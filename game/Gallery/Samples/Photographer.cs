using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// Takes a picture of each of these worlds for its frame, then opens the last one for good:
/// so several worlds show at once, though the game has only one.
sealed class Photographer(Node last, params (RawImage Frame, Node World)[] stills) : Component
{
    protected override void OnStarted() => Run(Take());

    protected override void OnDestroyed()
    {
        foreach (var (frame, _) in stills) frame.Texture?.Dispose();
    }

    IEnumerator<Wait> Take()
    {
        foreach (var (frame, world) in stills)
        {
            world.Active = true;
            frame.Texture = CameraRig.SnapShot((int)Device.Window.X, (int)Device.Window.Y);
            yield return Wait.Frame;
            world.Active = false;
        }
        last.Active = true;
    }
}
