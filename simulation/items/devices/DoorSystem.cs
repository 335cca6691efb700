namespace Draskel.Simulation;

/// <summary>Takes characters from one end of a passage to the other.</summary>
public sealed class DoorSystem : SignalSystem, IAdded<Door>, ISignalOnTriggerEnter3D,
    ISignalOnGotUpAfterLastStand, ISignalOnRecoveredFromRevive
{
    /// <summary>A character that is farther than this from a door's middle can't be in its doorway: no door is larger.</summary>
    private const int Doorway = 2;

    public void OnAdded(Frame frame, EntityHandle entity, ref Door door) => door.Init();

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        var character = contact.Other;
        if (!frame.TryGet(contact.Entity, out Door door) || !door.CanUse || !frame.Has<PlayerCharacter>(character)) return;
        if (!frame.Has<Transform3D>(character) || !frame.Has<Door>(door.DoorLink) || !frame.Has<Transform3D>(door.DoorLink)) return;
        if (WalksInto(frame, character, contact.Entity)) Pass(frame, contact.Entity, character);
        else frame.Physics.TurnAway(contact.Entity, character);
    }

    public void OnGotUpAfterLastStand(Frame frame, EntityHandle character) => StayHere(frame, character);
    public void OnRecoveredFromRevive(Frame frame, EntityHandle character) => StayHere(frame, character);

    public static void Pass(Frame frame, EntityHandle entity, EntityHandle character)
    {
        var door = frame.Ref<Door>(entity);
        if (frame.Has<PlayerLink>(character)) frame.Ref<PlayerLink>(character).Interior = door.IsInside ? default : entity;
        frame.Events.PlayerEnterDoor(character);
        frame.Ref<Transform3D>(character).Position = frame.Ref<Transform3D>(door.DoorLink).Position;

        // The character now stands in the doorway of the other door. That door counts it as already inside, so it doesn't send the character back at once.
        // Other characters can still use that door.
        frame.Physics.Admit(door.DoorLink, character);
    }

    /// <summary>The character is pushed or thrown: it doesn't go anywhere by itself, and no door takes it.</summary>
    public static bool IsThrown(Frame frame, EntityHandle character) =>
        (frame.TryGet(character, out KnockBack push) && push.IsActive) || (frame.TryGet(character, out KnockDown fall) && fall.IsActive);

    /// <summary>Whether the character walks in the direction in which the door leads. A character that is thrown into a doorway doesn't, and stays on this side
    /// until it does.</summary>
    private static bool WalksInto(Frame frame, EntityHandle character, EntityHandle door)
    {
        if (IsThrown(frame, character)) return false;
        var beyond = frame.Ref<Transform3D>(frame.Ref<Door>(door).DoorLink).Position;
        return FixedVector3.Dot(WishOf(frame, character), beyond - frame.Ref<Transform3D>(door).Position) > 0;
    }

    /// <summary>Where the character wants to go. A player who presses on against a wall stands still, so his input counts.</summary>
    private static FixedVector3 WishOf(Frame frame, EntityHandle character)
    {
        var velocity = frame.VelocityOf(character).XOZ;
        if (velocity != default || !frame.TryGetPlayer(character, out var player)) return velocity;
        var direction = frame.GetPlayerInput(player).MoveDirection;
        return new(direction.X, 0, direction.Y);
    }

    /// <summary>Keeps doors from taking a character that gets up in a doorway: it hasn't walked into it.</summary>
    private static void StayHere(Frame frame, EntityHandle character)
    {
        if (!frame.TryGet(character, out Transform3D here)) return;
        foreach (var door in frame.Each<Door, Transform3D>())
        {
            if (Targeting.IsWithin(frame.Ref<Transform3D>(door).Position, here.Position, Doorway)) frame.Physics.Admit(door, character);
        }
    }
}

public partial struct Door
{
    public void Init() => (CanUse, DelayEntry) = (true, Fixed.Half);
}
