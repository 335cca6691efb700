/*
 * Lays two images over the whole screen, both transparent until a stun that shall flash hits the
 * local player. PlayFlashBangEffect then makes them opaque and lets them fade. Clear runs before
 * each effect, on disconnection and on destruction, so at most one snapshot is held at a time.
 */
using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>Blinds the local player: the screen turns white, and a still picture of what he saw at that moment fades slowly.</summary>
public sealed class FlashBangEffectDisplayer : Component, IPausesWithRaid
{
    public RawImage RetinalPersistenceImage { get; } = new() { Color = Color.White with { A = 0 }, HitTarget = false };
    public Image FlashImage { get; } = new() { Color = Color.White with { A = 0 }, HitTarget = false };

    public UiRect Dress() => new("Flash-bang", At.Full()) { this, RetinalPersistenceImage, FlashImage };

    public void PlayFlashBangEffect(float retinalPersistenceDuration, float flashDuration)
    {
        Clear();
        RetinalPersistenceImage.Texture = CameraManager.Instance?.SnapShot((int)Device.Window.X, (int)Device.Window.Y);
        RetinalPersistenceImage.Fade(0, retinalPersistenceDuration).From(1f);
        FlashImage.Fade(0, flashDuration).From(1f);
    }

    protected override void OnCreated()
    {
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Clear);
        SimulationEvents.Subscribe<EventStunned>(this, stunned =>
        {
            // The white lasts half as long as the picture: a stun of 3 seconds clears the white
            // after 1.5 and the picture after 3.
            var seconds = stunned.StunInfo.Duration.ToFloat();
            if (Q.IsMe(stunned.StunInfo.Target) && stunned.StunInfo.ShallFlash) PlayFlashBangEffect(seconds, seconds / 2);
        });
    }

    protected override void OnDestroyed() => Clear();

    private void Clear()
    {
        // The fades are stopped first, or they would go on changing the alpha that is reset below.
        Tweens.Kill(RetinalPersistenceImage);
        Tweens.Kill(FlashImage);
        RetinalPersistenceImage.Color = FlashImage.Color = Color.White with { A = 0 };
        // The snapshot belongs to this component, so it is released before the reference is
        // dropped.
        RetinalPersistenceImage.Texture?.Dispose();
        RetinalPersistenceImage.Texture = null;
    }
}
