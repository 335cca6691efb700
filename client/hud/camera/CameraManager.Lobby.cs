namespace Draskel.Client;

// At home a finger pushes the camera along the yard.
public sealed partial class CameraManager
{
    /// <summary>How fast the camera follows the finger: the share of the remaining way per second.</summary>
    private const float PanRate = 5;

    private float _lobbyCamValue;
    private UIScreen? _matchmakingScreen;

    /// <summary>How far the camera may go: its least and greatest x.</summary>
    public Vector2 LobbyCamRange { get; init; } = new(-100, 100);

    /// <summary>How many units the camera moves for each pixel of a drag, in a window that is 1920 pixels wide.</summary>
    public float ScrollSpeed { get; init; } = 1;

    private bool CanPan => GameManager.IsAtHome && _matchmakingScreen is not { IsOpen: true };

    protected override void OnFrame()
    {
        if (!CanPan || GetCameraSetting(CameraType.Lobby).Camera?.Node is not { } home) return;
        home.Position = home.Position with { X = float.Lerp(home.Position.X, _lobbyCamValue, Math.Min(Clock.Delta * PanRate, 1)) };
    }

    private void StartPanning()
    {
        _lobbyCamValue = LobbyCamRange.X;
        _matchmakingScreen = UIManager.Instance?.GetScreen<MatchmakingScreen>();
        Fingers.Updated.Subscribe(this, Pan);
    }

    private void Pan(Finger finger)
    {
        if (!CanPan || finger.OverUi) return;
        _lobbyCamValue = Math.Clamp(_lobbyCamValue + finger.ScaledDelta.X * ScrollSpeed, LobbyCamRange.X, LobbyCamRange.Y);
    }
}
