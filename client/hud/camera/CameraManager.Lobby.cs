namespace Draskel.Client;

// At home a finger pushes the camera along the yard.
public sealed partial class CameraManager
{
    /// <summary>How fast the camera follows the finger: the share of the remaining way per second.</summary>
    const float PanRate = 5;

    float lobbyCamValue;
    UIScreen? matchmakingScreen;

    /// <summary>How far the camera may go: its least and greatest x.</summary>
    public Vector2 lobbyCamRange { get; init; } = new(-100, 100);

    /// <summary>How many units the camera moves for each pixel of a drag, in a window that is 1920 pixels wide.</summary>
    public float scrollSpeed { get; init; } = 1;

    bool CanPan => GameManager.IsAtHome && matchmakingScreen is not { IsOpen: true };

    protected override void OnFrame()
    {
        if (!CanPan || GetCameraSetting(CameraType.Lobby).camera?.Node is not { } home) return;
        home.Position = home.Position with { X = float.Lerp(home.Position.X, lobbyCamValue, Math.Min(Clock.Delta * PanRate, 1)) };
    }

    void StartPanning()
    {
        lobbyCamValue = lobbyCamRange.X;
        matchmakingScreen = UIManager.Instance?.GetScreen<MatchmakingScreen>();
        Fingers.Updated.Subscribe(this, Pan);
    }

    void Pan(Finger finger)
    {
        if (!CanPan || finger.OverUi) return;
        lobbyCamValue = Math.Clamp(lobbyCamValue + finger.ScaledDelta.X * scrollSpeed, lobbyCamRange.X, lobbyCamRange.Y);
    }
}
