namespace Draskel.Simulation;

/// Takes characters from one end of a passage to the other.
public sealed class DoorSystem : SignalSystem, IAdded<Door>, ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Door door) => door.Init();

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        var character = contact.Other;
        if (!frame.TryGet(contact.Entity, out Door door) || !door.canUse || !frame.Has<PlayerCharacter>(character)) return;
        if (!frame.Has<Transform3D>(character)) return;
        if (!frame.Has<Door>(door.doorLink) || !frame.TryGet(door.doorLink, out Transform3D there)) return;

        if (frame.Has<PlayerLink>(character)) frame.Ref<PlayerLink>(character).Interior = door.isInside ? default : contact.Entity;
        frame.Events.PlayerEnterDoor(character);

        // Whoever arrives stands in the other door, which must not send him back.
        frame.Ref<Door>(door.doorLink).canUse = false;
        frame.Ref<Transform3D>(character).Position = there.Position;
    }

    public void OnTriggerExit3D(Frame frame, TriggerContact contact)
    {
        if (frame.Has<Door>(contact.Entity) && frame.Has<PlayerCharacter>(contact.Other)) frame.Ref<Door>(contact.Entity).canUse = true;
    }
}

public partial struct Door
{
    public void Init() => (canUse, delayEntry) = (true, Fixed.Half);
}
