namespace Draskel.Client;

/// Looks down on the local player, a little ahead of where he aims.
public sealed class CameraManager : Manager<CameraManager>
{
    readonly Node target = new("Camera target");
    readonly VirtualCamera main = new() { Offset = new(0, 14.1f, -7.5f), FieldOfView = 40, Damping = .15f, AimAtTarget = false, Priority = 1 };
    readonly Impulse impulse = new();
    Vector2 ahead;
    readonly VirtualCamera home = new() { FieldOfView = 40, AimAtTarget = false };

    public static Node Build() => new("Cameras")
    {
        Children = { new Node("Camera") { LocalEuler = new(62, 0, 0), Components = { new Camera { FieldOfView = 40 } } } },
        Components = { new CameraManager { DDOL = true } },
    };

    /// Of the raid's camera, in degrees.
    public float FieldOfView => main.FieldOfView;

    public void SetFov(float value, float duration) => Tweens.To(main, () => main.FieldOfView, fov => main.FieldOfView = fov, value, duration);

    /// A push of the picture: right, up and ahead.
    public void Shake(Vector3 velocity) => impulse.Generate(velocity);

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Add(target);
        main.Follow = target;
        Node.Add(impulse);
        Node.Add(new Node("Main") { LocalEuler = new(62, 0, 0), Components = { main } });
        Node.Add(new Node("Lobby") { LocalPosition = new(0, 4.5f, -9), LocalEuler = new(18, 0, 0), Components = { home } });
        GameManager.OnStateChange.Subscribe(this, state => home.Priority = state == GameManager.State.Lobby ? 2 : 0);
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, () => CameraRig.Subject = GameManager.Instance!.LocalView!.Node);
    }

    protected override void OnViewUpdate(Game game)
    {
        if (GameManager.Instance?.LocalView.OrNone() is not { } me) return;
        var aim = PlayerControlsManager.Instance?.AimJoystick.Direction ?? default;
        ahead = Vector2.Lerp(ahead, aim * DebugOptions.cameraOffsetMaxDistance, Math.Clamp(DebugOptions.cameraOffsetSpeed * Clock.Delta, 0, 1));
        target.Position = me.Node.Position + ahead.XOY();
    }
}
