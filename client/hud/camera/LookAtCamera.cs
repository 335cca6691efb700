namespace Draskel.Client;

/// <summary>Turns its node the same way as the camera of <c>cameraType</c>, so that the player sees the node flat. If there is no such camera, it uses the one
/// that draws the game.</summary>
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
