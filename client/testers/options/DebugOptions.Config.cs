using System.ComponentModel;

namespace Draskel.Client;

// Options for the game's version, the camera, the resolution and the controls.
public sealed partial class DebugOptions
{
    private const float FovSeconds = .125f;

    /// <summary>How fast and how far the camera looks ahead.</summary>
    public static float CurrentOffsetSpeed { get; set; } = 2;
    public static float CurrentOffsetMaxDistance { get; set; } = 3;

    [Category(ConfigCategory)]
    public int AppVersionIndex
    {
        get => MultiplayerManager.Instance?.SelectedAppVersion ?? 0;
        set
        {
            if (MultiplayerManager.Instance is not { } manager) return;
            manager.SelectedAppVersion = Math.Clamp(value, 0, manager.CustomVersions.Length + 1);
            OnPropertyChanged(nameof(AppVersionIndex));
            OnPropertyChanged(nameof(AppVersion));
        }
    }

    [Category(ConfigCategory)] public string AppVersion => MultiplayerManager.Instance?.AppVersion ?? "";

    [Category(ConfigCategory), Increment(5), NumberRange(10, 120)]
    public float FoV
    {
        get => CameraManager.Instance?.FieldOfView ?? 0;
        set
        {
            CameraManager.Instance!.FieldOfView = value;
            CameraManager.Instance.SetFov(value, FovSeconds);
        }
    }

    [Category(ConfigCategory), Increment(.1)]
    public float ResolutionScaling { get => ScreenResolution.Instance?.CurrentScale ?? 1; set => ScreenResolution.Instance?.Scale = value; }

    [Category(ConfigCategory), Increment(.05), NumberRange(0, 1)]
    public float AimJoystickFireThreshold { get => LocalInput.FireThreshold; set => LocalInput.FireThreshold = value; }

    [Category(ConfigCategory), Increment(.5), NumberRange(0, 100)]
    public float CameraOffsetSpeed { get => CurrentOffsetSpeed; set => CurrentOffsetSpeed = value; }

    [Category(ConfigCategory), Increment(.5), NumberRange(0, 100)]
    public float CameraOffsetMaxDistance { get => CurrentOffsetMaxDistance; set => CurrentOffsetMaxDistance = value; }

    [Category(ConfigCategory)] public void StartPrivateRoom() => MultiplayerManager.Instance!.StartPrivateRoom();
}
