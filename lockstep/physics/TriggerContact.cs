namespace Draskel.Lockstep;

/// Something solid touches a trigger, or ceases to.
public readonly record struct TriggerContact
{
    /// The entity that has the trigger.
    public EntityHandle Entity { get; init; }

    /// None: a part of the map.
    public EntityHandle Other { get; init; }
}

/// Raised by the physics step, before any of the game's systems runs.
public interface ISignalOnTriggerEnter3D
{
    void OnTriggerEnter3D(Frame frame, TriggerContact contact);
}

/// All of a tick's exits come before its enters. A solid entity that ends leaves its triggers at once, while its components exist.
public interface ISignalOnTriggerExit3D
{
    void OnTriggerExit3D(Frame frame, TriggerContact contact);
}
