namespace Draskel.Client;

/// Faces the same way as the camera, so that it is seen flat.
public sealed class LookAtCamera : Component
{
    Node? gameCam;

    public bool UseSquadLobbyCamera { get; init; }

    protected override void OnStarted() => gameCam = UseSquadLobbyCamera ? Scenes.FindNode("SquadLobbyCamera") : CameraRig.Game.OrNone()?.Node;

    protected override void OnFrame()
    {
        if (gameCam.Alive()) Node.Rotation = gameCam.Rotation;
    }
}
