namespace Draskel.Client;

/// <summary>Turns its node the same way as the camera of <c>CameraType</c>, so that the node always faces the player. If there is no such camera, it uses the
/// one that draws the game. <c>UseSquadLobbyCamera</c>: it uses the node "SquadLobbyCamera" instead.</summary>
public sealed class LookAtCamera : Component
{
    private Node? _gameCam;

    public CameraManager.CameraType CameraType { get; init; }
    public bool UseSquadLobbyCamera { get; init; }

    protected override void OnStarted() => _gameCam = UseSquadLobbyCamera
        ? Scenes.FindNode("SquadLobbyCamera")
        : (CameraManager.Instance?.GetCameraSetting(CameraType).Camera?.Node ?? CameraRig.Game.OrNone()?.Node);

    protected override void OnFrame()
    {
        if (_gameCam.Alive()) Node.Rotation = _gameCam.Rotation;
    }
}
