using Draskel.Lockstep;

namespace Draskel.Online;

// The rooms' raids go on, and end. One that fails harms no other.
public sealed partial class Relay
{
    private bool Advance(Room room, TimeSpan now)
    {
        try
        {
            if (room is { IsCounted: false, Session.IsEarly: false }) CountPlayed(room);
            if (!room.Session.Advance(now)) return false;
            if (room.IsAtStake != room.Session.HasBegun) FollowBeginning(room);
            return true;
        }
        catch (Exception error)
        {
            Abandon(room, error);
            return true;
        }
    }

    /// A single machine may have said that the raid has begun, and that may turn out to be wrong. Then nobody has missed anything.
    private void FollowBeginning(Room room)
    {
        room.IsAtStake = !room.IsAtStake;
        if (room.IsAtStake) NoteMissing(room);
        else room.Secrets.Where(user => _absences.HasMissedOthers(room.Raid, user)).ToList().ForEach(user => _absences.Forget(room.Raid, user));
    }

    /// Who is away now could lose something to those who are there.
    private void NoteMissing(Room room)
    {
        foreach (var missing in room.Missing) _absences.Miss(room.Raid, missing, Now);
    }

    private void CountPlayed(Room room)
    {
        room.IsCounted = true;
        _seeds.CountPlayed(room.Address);
    }

    private void Receive(Room room, RelayMember member, ReadOnlySpan<byte> message)
    {
        try
        {
            room.Session.Receive(member.Session!, message, Now);
        }
        catch (Exception error)
        {
            // One member's message never ends a raid for the others.
            Log?.Invoke($"Room \"{room.Address.Name}\" goes on without {member.UserId}, whose message failed: {error}");
            room.Session.CallOff(member.Session!);
        }

        CloseIfEmpty(room);
    }

    /// A fault in one room must not end the others.
    private void Abandon(Room room, Exception error)
    {
        Log?.Invoke($"Room \"{room.Address.Name}\" failed and was closed: {error}");
        foreach (var member in room.Session.Members.ToArray())
        {
            room.Session.Leave(member);
            member.Line.CallOff();
        }

        CallOff(room);
        Close(room);
    }

    private void CallOff(Room room)
    {
        foreach (var secret in room.Secrets) _absences.End(room.Raid, secret, DisconnectCause.CalledOff, Now);
    }

    private void CloseIfEmpty(Room room)
    {
        if (room.Session.Members.Count > 0) return;
        if (room.Session.IsAwaited) room.EmptySince ??= Now;
        else Close(room);
    }

    private void Close(Room room)
    {
        if (!_rooms.Remove(room)) return;
        room.Session.End();
        ListRooms();
    }

    private void CloseForgotten(TimeSpan now)
    {
        var forgotten = EmptyRooms.FindForgotten(_rooms, now);
        foreach (var room in forgotten) Close(room);
    }

    private void ListRooms() => _openRooms = [.. _rooms.Select(room => room.Address.Name).Distinct()];
}
