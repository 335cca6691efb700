namespace Draskel.Client;

/// Faces the same way as the camera, so that it is seen flat. Where there is none of that type, the one that draws counts.
public sealed class LookAtCamera : Component
{
    Node? gameCam;

    public CameraManager.CameraType cameraType { get; init; }
    public bool UseSquadLobbyCamera { get; init; }

    protected override void OnStarted() => gameCam = UseSquadLobbyCamera
        ? Scenes.FindNode("SquadLobbyCamera")
        : (CameraManager.Instance?.GetCameraSetting(cameraType).camera?.Node ?? CameraRig.Game.OrNone()?.Node);

    protected override void OnFrame()
    {
        if (gameCam.Alive()) Node.Rotation = gameCam.Rotation;
    }
}
