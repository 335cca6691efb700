namespace Draskel.Simulation;

/// <summary>The player looks into the backpack.</summary>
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

/// <summary>A player opened the backpack.</summary>
[Signal] public interface ISignalOnPlayerBagOpened { void OnPlayerBagOpened(Frame frame, EntityHandle character); }

/// <summary>A player closed the backpack.</summary>
[Signal] public interface ISignalOnPlayerBagClosed { void OnPlayerBagClosed(Frame frame, EntityHandle character); }

/// <summary>A player opened the backpack, or a bot began to loot a shared container.</summary>
[Event(25)] public partial class EventPlayerBagOpened { public EntityHandle Character; }

/// <summary>A player closed the backpack, or a bot stopped looting.</summary>
[Event(26)] public partial class EventPlayerBagClosed { public EntityHandle Character; }
