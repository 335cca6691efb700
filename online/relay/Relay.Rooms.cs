using Draskel.Lockstep;

namespace Draskel.Online;

// Advances the rooms' raids, and closes rooms. A room that fails doesn't affect the others.
public sealed partial class Relay
{
    private bool Advance(Room room, TimeSpan now)
    {
        try
        {
            if (room is { IsCounted: false, Session.IsEarly: false })
            {
                room.IsCounted = true;
                Seeds.CountPlayed(room.Address);
            }

            return room.Session.Advance(now);
        }
        catch (Exception error)
        {
            Abandon(room, error);
            return true;
        }
    }

    private void Receive(Room room, RelayMember member, ReadOnlySpan<byte> message)
    {
        try
        {
            room.Session.Receive(member.Session!, message, Now);
        }
        catch (Exception error)
        {
            // Only the member whose message failed has to go. The raid goes on for the other players.
            Log?.Invoke($"Room \"{room.Address.Name}\" goes on without {member.UserId}, whose message failed: {error}");
            room.Session.SendHome(member.Session!, DisconnectCause.CalledOff);
        }

        CloseIfEmpty(room);
    }

    /// <summary>Closes a room after a fault in it. All other rooms go on.</summary>
    private void Abandon(Room room, Exception error)
    {
        if (error is UnknownMode) ThrottledLog.Write("A raid was refused: there is no such mode.");
        else Log?.Invoke($"Room \"{room.Address.Name}\" failed and was closed: {error}");
        CallOff(room);
    }

    private void CallOff(Room room)
    {
        SessionMember[] members = [.. room.Session.Members];
        Close(room);
        foreach (var member in members) member.Connection.SendHome(DisconnectCause.CalledOff);
    }

    private void CloseIfEmpty(Room room)
    {
        if (room.Session.Members.Count == 0 && !room.Session.Away.Any()) Close(room);
    }

    private void Close(Room room)
    {
        if (!_rooms.Remove(room)) return;
        room.Session.End();
        ListRooms();
    }

    private void CloseForgotten(TimeSpan now)
    {
        foreach (var room in EmptyRooms.FindForgotten(_rooms, now)) Close(room);
    }

    private void ListRooms() => _openRooms = [.. _rooms.Select(room => room.Address.Name).Distinct()];
}
