namespace Draskel.Lockstep;

/// <summary>Something solid touches a trigger, or ceases to.</summary>
public readonly record struct TriggerContact
{
    /// <summary>The entity that has the trigger.</summary>
    public EntityHandle Entity { get; init; }

    /// <summary>None: a part of the map.</summary>
    public EntityHandle Other { get; init; }
}

/// <summary>Raised by the physics step, before any of the game's systems runs.</summary>
public interface ISignalOnTriggerEnter3D
{
    void OnTriggerEnter3D(Frame frame, TriggerContact contact);
}

/// <summary>All of a tick's exits come before its enters. A solid entity that ends leaves its triggers at once, while its components exist.</summary>
public interface ISignalOnTriggerExit3D
{
    void OnTriggerExit3D(Frame frame, TriggerContact contact);
}
