namespace Draskel.Simulation;

/// The player looks into the backpack.
[Command(14, Sender.Anybody)]
public partial class PlayerBagOpenedCommand
{
    public EntityHandle Owner;
}

[Command(15, Sender.Anybody)]
public partial class PlayerBagClosedCommand
{
    public EntityHandle Owner;
}

/// A player opened the backpack.
[Signal] public interface ISignalOnPlayerBagOpened { void OnPlayerBagOpened(Frame frame, EntityHandle character); }

/// A player closed the backpack.
[Signal] public interface ISignalOnPlayerBagClosed { void OnPlayerBagClosed(Frame frame, EntityHandle character); }

/// A player opened the backpack, or a bot began to loot.
[Event(25)] public partial class EventPlayerBagOpened { public EntityHandle Character; }

/// A player closed the backpack, or a bot stopped looting.
[Event(26)] public partial class EventPlayerBagClosed { public EntityHandle Character; }
