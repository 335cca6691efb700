namespace Draskel.Simulation;

/// <summary>The time is up, and all who were still in the raid have died.</summary>
[Signal] public interface ISignalOnRaidTimerExpired { void OnRaidTimerExpired(Frame frame); }

/// <summary>The time is up, and all who were still in the raid have died.</summary>
[Event(158)] public partial class EventRaidTimerExpired;

/// <summary>Stops the raid's clock, or lets it go on.</summary>
[Command(29, Sender.Alone)]
public partial class SetPauseStatusCommand
{
    public bool IsPaused;
}
