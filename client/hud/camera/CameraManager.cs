namespace Draskel.Client;

/// <summary>Owns the game's camera and the places from which it can look. The camera changes by itself between headquarters and raid; views ask for
/// close-ups.</summary>
public sealed partial class CameraManager : Manager<CameraManager>
{
    public enum CameraType { Main = 0, Contextual = 1, Interact = 2, Extraction = 3, Lobby = 4, ExtractionFocus = 5 }

    /// <summary>A camera and its type. <c>default</c> has no camera.</summary>
    public readonly record struct CameraSetting(CameraType cameraType, VirtualCamera? camera);

    const int Live = 10;
    const float StateBlendSeconds = .25f;

    /// <summary>How the raid's camera looks at the player. <c>OverPlayer</c>: where it hangs, seen from him. <c>Tilt</c>: how far down it looks. <c>Angle</c>:
    /// how wide. Both are in degrees. <c>FollowSeconds</c>: how long it takes to follow him.</summary>
    static readonly Vector3 OverPlayer = new(0, 14.1f, -7.5f);
    const float Tilt = 62, Angle = 40, FollowSeconds = .15f;

    /// <summary>Where the camera stands in close-ups, seen from its target. <c>Near</c>: for something that has happened. <c>Watchful</c>: for a player at
    /// work, so that he still sees enemies around him.</summary>
    static readonly Vector3 Near = new(0, 6, -4.5f), Watchful = new(0, 11, -9);

    Node? saveFollow;
    Tween? zoom;
    VirtualCamera? previousCamera;

    public required Camera GameCamera { get; init; }
    public required TargetGroup _targetGroup { get; init; }
    public required CameraSetting[] _cameraSettings { get; init; }

    /// <summary>The field of view with which the raid's camera starts, in degrees.</summary>
    public float FieldOfView { get; set; } = 75;

    VirtualCamera? Current => GetCurrentCameraSetting().camera;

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
                GameCamera = game, _targetGroup = group, FieldOfView = Angle, lobbyCamRange = new(0, 30), scrollSpeed = .03f,
                _cameraSettings =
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
        foreach (var setting in _cameraSettings)
            if (setting.cameraType == type) return setting;
        return default;
    }

    /// <summary>The camera in <c>_cameraSettings</c> with the highest priority. If several have it, the first of them.</summary>
    public CameraSetting GetCurrentCameraSetting()
    {
        var best = default(CameraSetting);
        foreach (var setting in _cameraSettings)
            if (best.camera == null || setting.camera?.Priority > best.camera.Priority) best = setting;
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

    /// <summary>Blends over to a camera that isn't in <c>_cameraSettings</c>.</summary>
    public void SetCameraPriorityTo(VirtualCamera camera, Node? target, float seconds)
    {
        BeginBlend(null, seconds);
        previousCamera = camera;
        camera.Priority = Live;
        if (target.Alive()) SetCurrentCameraFollowTarget(target);
    }

    public void SetCurrentCameraFollowTarget(Node? target) => Current?.Follow = target;
    public void SetCurrentCameraLookAtTarget(Node? target) => Current?.LookAt = target;
    public void SetCameraFollowTarget(CameraType type, Node? target) => GetCameraSetting(type).camera?.Follow = target;
    public void SetCameraLookAtTarget(CameraType type, Node? target) => GetCameraSetting(type).camera?.LookAt = target;

    public void SetAllCamerasFollowTarget(Node target)
    {
        foreach (var setting in _cameraSettings) setting.camera?.Follow = target;
    }

    /// <summary>The picture stands still for this long. Negative <c>seconds</c>: until <c>UnfreezeCamera</c> is called.</summary>
    public void FreezeCamera(float seconds)
    {
        saveFollow = Current?.Follow.OrNone() ?? saveFollow;
        SetCurrentCameraFollowTarget(null);
        SetCurrentCameraLookAtTarget(null);
        if (seconds >= 0) Invoke(UnfreezeCamera, seconds);
    }

    public void UnfreezeCamera()
    {
        SetCameraFollowTarget(CameraType.Main, saveFollow);
        SetCameraLookAtTarget(CameraType.Main, saveFollow);
    }

    public void SetFov(float value, float seconds)
    {
        if (GetCameraSetting(CameraType.Main).camera is not { } main) return;
        zoom?.Kill();
        zoom = Tweens.To(main, () => main.FieldOfView, degrees => main.FieldOfView = degrees, value, seconds);
    }

    /// <summary>A picture of the world as it is drawn next. The caller disposes of it.</summary>
    public RenderTexture SnapShot(int width, int height) => CameraRig.SnapShot(width, height);

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Add(upward);

        // Subscribed here, not in `OnStarted`: the headquarters may open before that.
        GameManager.OnStateChange.Subscribe(this, FollowState);
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, () =>
        {
            // Uses the view, and doesn't look it up by its entity: the last session's character may have had the same handle, and its view is removed only now.
            KeepInPicture(GameManager.Instance!.LocalView!.Node.Get<PlayerView>()!);

            // In a match, the player's last character may have ended in a close-up, which nothing else would end.
            if (GetCurrentCameraSetting().cameraType == CameraType.Contextual) SetCameraPriorityTo(CameraType.Main, null, StateBlendSeconds);
        });
        GameManager.OnRunningRaidEntered.Subscribe(this, Watch);
    }

    protected override void OnStarted()
    {
        GetCameraSetting(CameraType.Main).camera?.FieldOfView = FieldOfView;
        StartPanning();
    }

    protected override void OnDisabled() => GameManager.OnStateChange.Unsubscribe(FollowState);

    void KeepInPicture(PlayerView view)
    {
        CameraRig.Subject = view.Node;
        ClearTargetGroup();
        AddMemberToTargetGroup(view.AimOffset.Node, weight: 1, radius: 1, seconds: 2);
        SetCameraFollowTarget(CameraType.Contextual, view.CharacterView.Node);
        SetCameraFollowTarget(CameraType.Extraction, view.CharacterView.Node);
    }

    void FollowState(GameManager.State state)
    {
        // Undoes what the last session has left: this camera may still follow one of its characters, or have stopped in the middle of a zoom.
        CancelInvoke(UnfreezeCamera);
        GetCameraSetting(CameraType.Main).camera?.FieldOfView = FieldOfView;
        SetCameraFollowTarget(CameraType.Main, _targetGroup.Node);
        SetCameraPriorityTo(state == GameManager.State.Lobby ? CameraType.Lobby : CameraType.Main, null, StateBlendSeconds);
    }

    void BeginBlend(CameraType? live, float seconds)
    {
        previousCamera.OrNone()?.Priority = 0;
        previousCamera = null;
        CameraRig.BlendSeconds = seconds;
        foreach (var setting in _cameraSettings) setting.camera?.Priority = setting.cameraType == live ? Live : 0;
    }
}
