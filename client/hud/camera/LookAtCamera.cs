namespace Draskel.Client;

/// <summary>Turns its node the same way as the camera of <c>cameraType</c>, so that the node always faces the player. If there is no such camera, it uses the
/// one that draws the game. <c>UseSquadLobbyCamera</c>: it uses the node "SquadLobbyCamera" instead.</summary>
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
