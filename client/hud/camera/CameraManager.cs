namespace Draskel.Client;

/// <summary>Owns the game's camera and the places from which it can look. The camera changes by itself between headquarters and raid; views ask for
/// close-ups.</summary>
public sealed partial class CameraManager : Manager<CameraManager>
{
    public enum CameraType { Main = 0, Contextual = 1, Interact = 2, Extraction = 3, Lobby = 4, ExtractionFocus = 5 }

    /// <summary>A camera and its type. <c>default</c> has no camera.</summary>
    public readonly record struct CameraSetting(CameraType CameraType, VirtualCamera? Camera);

    private const int Live = 10;
    private const float StateBlendSeconds = .25f;

    /// <summary>How the raid's camera looks at the player. <c>OverPlayer</c>: where it hangs, seen from him. <c>Tilt</c>: how far down it looks. <c>Angle</c>:
    /// how wide. Both are in degrees. <c>FollowSeconds</c>: how long it takes to follow him.</summary>
    private static readonly Vector3 OverPlayer = new(0, 14.1f, -7.5f);
    private const float Tilt = 62, Angle = 40, FollowSeconds = .15f;

    /// <summary>Where the camera stands in close-ups, seen from its target. <c>Near</c>: for something that has happened. <c>Watchful</c>: for a player at
    /// work, so that he still sees enemies around him.</summary>
    private static readonly Vector3 Near = new(0, 6, -4.5f), Watchful = new(0, 11, -9);

    private Node? _saveFollow;
    private Tween? _zoom;
    private VirtualCamera? _previousCamera;

    public required Camera GameCamera { get; init; }
    public required TargetGroup TargetGroup { get; init; }
    public required CameraSetting[] CameraSettings { get; init; }

    /// <summary>The field of view with which the raid's camera starts, in degrees.</summary>
    public float FieldOfView { get; set; } = 75;

    private VirtualCamera? Current => GetCurrentCameraSetting().Camera;

    public static Node Build()
    {
        var game = new Camera();
        var group = new TargetGroup();
        var target = new Node("Camera target") { group };

        // The raid's camera never turns: up on a stick is always up in the picture.
        var main = new VirtualCamera
        {
            Follow = target, Offset = OverPlayer, Damping = FollowSeconds, AimAtTarget = false, Priority = Live,
        };
        var close = new VirtualCamera { Offset = Near, Damping = FollowSeconds };
        var leaving = new VirtualCamera { Offset = new(0, 12, -8), Damping = FollowSeconds, FieldOfView = 45 };
        var home = new VirtualCamera { AimAtTarget = false };
        return new Node("Cameras")
        {
            new CameraManager
            {
                GameCamera = game, TargetGroup = group, FieldOfView = Angle, LobbyCamRange = new(0, 30), ScrollSpeed = .03f,
                CameraSettings =
                [
                    new(CameraType.Main, main), new(CameraType.Contextual, close),
                    new(CameraType.Extraction, leaving), new(CameraType.Lobby, home),
                ],
            },
            target,
            Pitched("Camera", Tilt, game),
            Pitched("Main", Tilt, main),
            Pitched("Contextual", 50, close),
            Pitched("Extraction", 56, leaving),
            Pitched("Lobby", 18, home, new(0, 4.5f, -9)),
        };

        static Node Pitched(string name, float pitch, Component camera, Vector3 place = default) =>
            new(name) { LocalPosition = place, LocalEuler = new(pitch, 0, 0), Components = { camera } };
    }

    public CameraSetting GetCameraSetting(CameraType type)
    {
        foreach (var setting in CameraSettings)
            if (setting.CameraType == type) return setting;
        return default;
    }

    /// <summary>The camera in <c>CameraSettings</c> with the highest priority. If several have it, the first of them.</summary>
    public CameraSetting GetCurrentCameraSetting()
    {
        var best = default(CameraSetting);
        foreach (var setting in CameraSettings)
            if (best.Camera == null || setting.Camera?.Priority > best.Camera.Priority) best = setting;
        return best;
    }

    /// <summary>Blends over to this camera. With a target, the camera follows it and looks at it from now on.</summary>
    public void SetCameraPriorityTo(CameraType type, Node? target, float seconds)
    {
        BeginBlend(type, seconds);
        if (type == CameraType.Contextual) Current?.Offset = Near;
        if (!target.Alive()) return;
        SetCurrentCameraFollowTarget(target);
        SetCurrentCameraLookAtTarget(target);
    }

    /// <summary>Blends over to a closer view of the player while he opens something.</summary>
    public void WatchAtWork(float seconds)
    {
        BeginBlend(CameraType.Contextual, seconds);
        Current?.Offset = Watchful;
    }

    /// <summary>Blends over to a camera that isn't in <c>CameraSettings</c>.</summary>
    public void SetCameraPriorityTo(VirtualCamera camera, Node? target, float seconds)
    {
        BeginBlend(null, seconds);
        _previousCamera = camera;
        camera.Priority = Live;
        if (target.Alive()) SetCurrentCameraFollowTarget(target);
    }

    public void SetCurrentCameraFollowTarget(Node? target) => Current?.Follow = target;
    public void SetCurrentCameraLookAtTarget(Node? target) => Current?.LookAt = target;
    public void SetCameraFollowTarget(CameraType type, Node? target) => GetCameraSetting(type).Camera?.Follow = target;
    public void SetCameraLookAtTarget(CameraType type, Node? target) => GetCameraSetting(type).Camera?.LookAt = target;

    public void SetAllCamerasFollowTarget(Node target)
    {
        foreach (var setting in CameraSettings) setting.Camera?.Follow = target;
    }

    /// <summary>The picture stands still for this long. Negative <c>seconds</c>: until <c>UnfreezeCamera</c> is called.</summary>
    public void FreezeCamera(float seconds)
    {
        _saveFollow = Current?.Follow.OrNone() ?? _saveFollow;
        SetCurrentCameraFollowTarget(null);
        SetCurrentCameraLookAtTarget(null);
        if (seconds >= 0) Invoke(UnfreezeCamera, seconds);
    }

    public void UnfreezeCamera()
    {
        SetCameraFollowTarget(CameraType.Main, _saveFollow);
        SetCameraLookAtTarget(CameraType.Main, _saveFollow);
    }

    public void SetFov(float value, float seconds)
    {
        if (GetCameraSetting(CameraType.Main).Camera is not { } main) return;
        _zoom?.Kill();
        _zoom = Tweens.To(main, () => main.FieldOfView, degrees => main.FieldOfView = degrees, value, seconds);
    }

    /// <summary>A picture of the world as it is drawn next. The caller disposes of it.</summary>
    public RenderTexture SnapShot(int width, int height) => CameraRig.SnapShot(width, height);

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Add(_upward);

        // Subscribed here, not in `OnStarted`: the headquarters may open before that.
        GameManager.OnStateChange.Subscribe(this, FollowState);
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, () =>
        {
            // Uses the view, and doesn't look it up by its entity: the last session's character may have had the same handle, and its view is removed only now.
            KeepInPicture(GameManager.Instance!.LocalView!.Node.Get<PlayerView>()!);

            // In a match, the player's last character may have ended in a close-up, which nothing else would end.
            if (GetCurrentCameraSetting().CameraType == CameraType.Contextual) SetCameraPriorityTo(CameraType.Main, null, StateBlendSeconds);
        });
        GameManager.OnRunningRaidEntered.Subscribe(this, Watch);
    }

    protected override void OnStarted()
    {
        GetCameraSetting(CameraType.Main).Camera?.FieldOfView = FieldOfView;
        StartPanning();
    }

    protected override void OnDisabled() => GameManager.OnStateChange.Unsubscribe(FollowState);

    private void KeepInPicture(PlayerView view)
    {
        CameraRig.Subject = view.Node;
        ClearTargetGroup();
        AddMemberToTargetGroup(view.AimOffset.Node, weight: 1, radius: 1, seconds: 2);
        SetCameraFollowTarget(CameraType.Contextual, view.CharacterView.Node);
        SetCameraFollowTarget(CameraType.Extraction, view.CharacterView.Node);
    }

    private void FollowState(GameManager.State state)
    {
        // Undoes what the last session has left: this camera may still follow one of its characters, or have stopped in the middle of a zoom.
        CancelInvoke(UnfreezeCamera);
        GetCameraSetting(CameraType.Main).Camera?.FieldOfView = FieldOfView;
        SetCameraFollowTarget(CameraType.Main, TargetGroup.Node);
        SetCameraPriorityTo(state == GameManager.State.Lobby ? CameraType.Lobby : CameraType.Main, null, StateBlendSeconds);
    }

    private void BeginBlend(CameraType? live, float seconds)
    {
        _previousCamera.OrNone()?.Priority = 0;
        _previousCamera = null;
        CameraRig.BlendSeconds = seconds;
        foreach (var setting in CameraSettings) setting.Camera?.Priority = setting.CameraType == live ? Live : 0;
    }
}
