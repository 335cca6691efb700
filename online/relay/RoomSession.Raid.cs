using Draskel.Lockstep;

namespace Draskel.Online;

// What the relay sees of the raid, and how everybody comes to see the same.
public sealed partial class RoomSession
{
    /// In ticks. If no thanks have come by then, the frame goes out again.
    private const int TicksToTakeFrame = 600;

    /// Whoever can use none of so many frames can't play.
    private const int MostFrames = 10;

    /// The raid waits for the relay's own machine before it is further behind: nobody could be set right, or come back.
    private const int MostTicksBehindRaid = 600;

    private readonly ulong[] _checksums = new ulong[KeptTicks / NetworkedSession.ChecksumInterval];

    /// What members have said of ticks that aren't stepped here yet.
    private readonly List<(SessionMember Member, int Tick, ulong Checksum)> _claims = [];

    private SteppedRaid? _raid;

    /// The newest one.
    private RefereeReport? _sight;

    /// What the raid leaves a user. For whoever keeps it.
    internal Action<Slot, byte[]>? Ended { get; set; }

    /// What is true. Only for trials, whose relay steps by hand.
    public Frame? Frame => _raid?.Frame;

    /// So many ticks aren't stepped yet.
    internal int Behind => _raid?.Behind ?? 0;

    /// Nothing can become of him any more. He may look on.
    internal bool IsOver(Slot slot) => !slot.IsTaken || _sight?.IsOver(slot.Index) == true;

    private void See(RefereeReport sight)
    {
        _sight = sight;
        _slots.FindAll(slot => sight.IsOver(slot.Index)).ForEach(TellFate);
        _checksums[PlaceOf(sight.Tick)] = sight.Baseline.Checksum;
        foreach (var (member, tick, checksum) in _claims.Where(claim => claim.Tick <= sight.Tick)) Judge(member, tick, checksum);
        _claims.RemoveAll(claim => claim.Tick <= sight.Tick);
        if (IsEarly) return;

        // Whoever comes now gets a frame that holds them.
        foreach (var slot in _slots)
        {
            slot.Commands.Forget(sight.Baseline.Commands[slot.Index]);
            slot.PlayerData.Forget(sight.Baseline.Players[slot.Index]);
        }
    }

    /// What the raid leaves a user who goes now, as it was seen last: it may be half a second old.
    internal byte[]? FateOf(string userId) =>
        SlotOf(userId) is { } slot && _sight?.Ends[slot.Index] is { } end ? _members.Count == 0 ? end.Last : end.Among : null;

    private void TellFate(Slot slot)
    {
        if (FateOf(slot.UserId) is { } fate) Ended?.Invoke(slot, fate);
    }

    private static int PlaceOf(int tick) => tick / NetworkedSession.ChecksumInterval % (KeptTicks / NetworkedSession.ChecksumInterval);

    private void TakeChecksum(SessionMember member, int tick, ulong checksum)
    {
        // It comes twice, and nobody knows a tick that hasn't been.
        if (tick <= member.ClaimedTick || tick > _tick || tick % NetworkedSession.ChecksumInterval != 0) return;
        member.ClaimedTick = tick;
        if (tick > (_sight?.Tick ?? 0)) _claims.Add((member, tick, checksum));
        else Judge(member, tick, checksum);
    }

    private void Judge(SessionMember member, int tick, ulong checksum)
    {
        if (member.NextFrame != null || !_members.Contains(member) || tick <= _sight!.Tick - KeptTicks || _checksums[PlaceOf(tick)] == checksum) return;
        member.OwesReport = true;
        member.NextFrame = _tick + (member.Slot.TryGetFrame(_now) ? 0 : TicksToTakeFrame);
        member.Line.Send(_out.Begin(MessageKind.Differs).Tick(tick).Written, MessageChannel.Certain);
    }

    private void AskForFrames()
    {
        if (_sight != null && _members.Exists(NeedsFrame)) _raid!.Want();
    }

    private bool NeedsFrame(SessionMember member) => _tick >= member.NextFrame;

    private void Give(SentFrame frame)
    {
        foreach (var member in _members.FindAll(NeedsFrame))
        {
            if (++member.Frames > MostFrames)
            {
                Kick(member, "It can't use the raid's frame.");
                continue;
            }

            if (!member.IsPlaying) Start(member, frame.Baseline, _tick);
            member.NextFrame = _tick + TicksToTakeFrame;
            frame.Write(_out);
            member.Line.Send(_out.Written, MessageChannel.Bulk);
        }
    }

    private static void TakeThanks(SessionMember member) => (member.NextFrame, member.Frames) = (null, 0);
}
