using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>Blinds the local player: the screen turns white, and a still picture of what he saw at that moment fades slowly.</summary>
public sealed class FlashBangEffectDisplayer : Component, IPausesWithRaid
{
    public RawImage _retinalPersistenceImage { get; } = new() { Color = Color.White with { A = 0 }, HitTarget = false };
    public Image _flashImage { get; } = new() { Color = Color.White with { A = 0 }, HitTarget = false };

    public UiRect Dress() => new("Flash-bang", At.Full()) { this, _retinalPersistenceImage, _flashImage };

    public void PlayFlashBangEffect(float retinalPersistenceDuration, float flashDuration)
    {
        Clear();
        _retinalPersistenceImage.Texture = CameraManager.Instance?.SnapShot((int)Device.Window.X, (int)Device.Window.Y);
        _retinalPersistenceImage.Fade(0, retinalPersistenceDuration).From(1f);
        _flashImage.Fade(0, flashDuration).From(1f);
    }

    protected override void OnCreated()
    {
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Clear);
        SimulationEvents.Subscribe<EventStunned>(this, stunned =>
        {
            var seconds = stunned.StunInfo.Duration.ToFloat();
            if (Q.IsMe(stunned.StunInfo.Target) && stunned.StunInfo.ShallFlash) PlayFlashBangEffect(seconds, seconds / 2);
        });
    }

    protected override void OnDestroyed() => Clear();

    void Clear()
    {
        Tweens.Kill(_retinalPersistenceImage);
        Tweens.Kill(_flashImage);
        _retinalPersistenceImage.Color = _flashImage.Color = Color.White with { A = 0 };
        _retinalPersistenceImage.Texture?.Dispose();
        _retinalPersistenceImage.Texture = null;
    }
}
