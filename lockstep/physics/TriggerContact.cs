namespace Draskel.Lockstep;

/// <summary>An entity or a part of the map has entered an entity's trigger, or left it.</summary>
public readonly record struct TriggerContact
{
    /// <summary>The entity that has the trigger.</summary>
    public EntityHandle Entity { get; init; }

    /// <summary>The entity that has entered or left. None: it was a part of the map.</summary>
    public EntityHandle Other { get; init; }
}

/// <summary>Raised when something enters a trigger. <c>PhysicsSystem</c> does this before any of the game's systems run.</summary>
public interface ISignalOnTriggerEnter3D
{
    void OnTriggerEnter3D(Frame frame, TriggerContact contact);
}

/// <summary>Raised when something leaves a trigger. <c>PhysicsSystem</c> raises this signal before those for entering. An entity that is destroyed leaves all
/// triggers at once, while it still has its components.</summary>
public interface ISignalOnTriggerExit3D
{
    void OnTriggerExit3D(Frame frame, TriggerContact contact);
}
