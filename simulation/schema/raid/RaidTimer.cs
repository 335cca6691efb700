namespace Draskel.Simulation;

/// The time is up, and all who were still in the raid have died.
[Signal] public interface ISignalOnRaidTimerExpired { void OnRaidTimerExpired(Frame frame); }

/// The time is up, and all who were still in the raid have died.
[Event(158)] public partial class EventRaidTimerExpired;

/// Stops the raid's clock, or lets it go on.
[Command(29, Sender.Alone)]
public partial class SetPauseStatusCommand
{
    public bool IsPaused;
}
