namespace Draskel.Simulation;

/// <summary>The time is up. All characters that are still in the raid die.</summary>
[Signal] public interface ISignalOnRaidTimerExpired { void OnRaidTimerExpired(Frame frame); }

/// <summary>The time is up. All characters that are still in the raid die.</summary>
[Event(158)] public partial class EventRaidTimerExpired;

/// <summary>Pauses the whole raid, or lets it go on.</summary>
[Command(29, Sender.Alone)]
public partial class SetPauseStatusCommand
{
    public bool IsPaused;
}
