namespace Draskel.Simulation;

/// The time is up, and whoever is left dies.
[Signal] public interface ISignalOnRaidTimerExpired { void OnRaidTimerExpired(Frame frame); }

/// The time is up, and whoever is left dies.
[Event(158)] public partial class EventRaidTimerExpired;

/// Stops the raid's clock, or lets it go on.
[Command(29, Sender.Alone)]
public partial class SetPauseStatusCommand
{
    public bool IsPaused;
}
