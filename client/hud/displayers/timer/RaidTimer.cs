using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>How long the raid still lasts. In the last minute it turns red and beats.</summary>
public sealed class RaidTimer : Component
{
    private float _secondsLeft = float.MaxValue;

    public Text TimerText { get; } = HudParts.Label(Theme.Label);

    public static UiRect Build(At at)
    {
        var timer = new RaidTimer();
        return new("Clock", at)
        {
            timer, HudParts.Drawing((paint, area) => RaidClock.DrawFace(paint, area, timer._secondsLeft)),
            new UiRect("Time", At.Full(36, 0, 0, 0)) { timer.TimerText },
        };
    }

    public void Show(float seconds)
    {
        seconds = Math.Max(0, seconds);
        if ((int)seconds != (int)_secondsLeft) TimerText.Value = Extender.ToSimpleTimer(seconds);
        _secondsLeft = seconds;
    }

    /// <summary>The timer is hidden in a match, which lasts until a team has won.</summary>
    protected override void OnCreated() =>
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Node.Active = Q.FV.RuntimeConfig.GameModeCode != GameMode.Deathmatch);

    protected override void OnFrame()
    {
        if (Q.IsPlaying && GlobalAccessor.TryGetRaidTimer(out var seconds)) Show(seconds);
    }
}
