using Draskel.Lockstep;

namespace Draskel.Online;

// Compares the members' raids with the relay's own. Members whose raid differs get the relay's frame.
public sealed partial class RoomSession
{
    /// <summary>How many ticks a member has to confirm a frame. Then it is sent again.</summary>
    private const int TicksToTakeFrame = 600;

    /// <summary>At most how many frames a member is sent before it confirms one. If it can use none of them, it can't play.</summary>
    private const int MostFrames = 10;

    /// <summary>How many ticks the relay's own frame may be behind until the raid waits for it. If it fell behind without limit, members could no longer be
    /// given a right frame, or come back.</summary>
    private const int MostTicksBehindRaid = 600;

    private readonly ulong[] _checksums = new ulong[KeptTicks / NetworkedSession.ChecksumInterval];

    /// <summary>Members' checksums of ticks that the relay's own simulation hasn't run yet. They are compared with its checksums as soon as it has.</summary>
    private readonly List<(SessionMember Member, int Tick, ulong Checksum)> _claims = [];

    private SteppedRaid? _raid;

    /// <summary>The newest report on the raid by the relay's own simulation.</summary>
    private RefereeReport? _newestReport;

    /// <summary>Called with what the raid leaves a user, so that it can be kept.</summary>
    internal Action<Slot, byte[]>? Ended { get; set; }

    /// <summary>The relay's own frame. Only for trials, which run the relay by hand.</summary>
    public Frame? Frame => _raid?.Frame;

    /// <summary>How many of the raid's ticks the relay's own simulation still has to run.</summary>
    internal int Behind => _raid?.Behind ?? 0;

    /// <summary>The raid is over for this slot's user, who may stay as a spectator.</summary>
    internal bool IsOver(Slot slot) => !slot.IsTaken || _newestReport?.IsOver(slot.Index) == true;

    private void TakeRefereeReport(RefereeReport report)
    {
        _newestReport = report;
        _slots.FindAll(slot => report.IsOver(slot.Index)).ForEach(TellFate);
        _checksums[PlaceOf(report.Tick)] = report.Baseline.Checksum;
        foreach (var (member, tick, checksum) in _claims.Where(claim => claim.Tick <= report.Tick)) Judge(member, tick, checksum);
        _claims.RemoveAll(claim => claim.Tick <= report.Tick);
        if (IsEarly) return;

        // Drops commands and player data that the newest report includes: players who join from now on get a frame that was stepped with them.
        foreach (var slot in _slots)
        {
            slot.Commands.Forget(report.Baseline.Commands[slot.Index]);
            slot.PlayerData.Forget(report.Baseline.Players[slot.Index]);
        }
    }

    /// <summary>What the raid leaves a user who goes now, by the newest report, which may be half a second old. Null: there is no report yet, or he loses
    /// nothing.</summary>
    internal byte[]? FateOf(string userId)
    {
        if (SlotOf(userId) is not { } slot || _newestReport?.Ends[slot.Index] is not { } end) return null;
        return _members.Count == 0 ? end.Last : end.Among;
    }

    private void TellFate(Slot slot)
    {
        if (FateOf(slot.UserId) is { } fate) Ended?.Invoke(slot, fate);
    }

    private static int PlaceOf(int tick) => tick / NetworkedSession.ChecksumInterval % (KeptTicks / NetworkedSession.ChecksumInterval);

    private void TakeChecksum(SessionMember member, int tick, ulong checksum)
    {
        // Each checksum comes twice, and no honest player has one of a future tick.
        if (tick <= member.ClaimedTick || tick > _tick || tick % NetworkedSession.ChecksumInterval != 0) return;
        member.ClaimedTick = tick;
        if (tick > (_newestReport?.Tick ?? 0)) _claims.Add((member, tick, checksum));
        else Judge(member, tick, checksum);
    }

    private void Judge(SessionMember member, int tick, ulong checksum)
    {
        if (member.NextFrame != null || !_members.Contains(member)) return;
        if (tick <= _newestReport!.Tick - KeptTicks || _checksums[PlaceOf(tick)] == checksum) return;
        member.OwesReport = true;
        member.NextFrame = _tick + (member.Slot.TryGetFrame(_now) ? 0 : TicksToTakeFrame);
        member.Connection.Send(_out.Begin(MessageKind.Differs).Tick(tick).Written, MessageChannel.Reliable);
    }

    private void AskForFrames()
    {
        if (_newestReport != null && _members.Exists(NeedsFrame)) _raid!.RequestFrame();
    }

    private bool NeedsFrame(SessionMember member) => _tick >= member.NextFrame;

    private void SendFrame(SentFrame frame)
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
            member.Connection.Send(_out.Written, MessageChannel.Bulk);
        }
    }

    private static void TakeFrameConfirmation(SessionMember member)
    {
        member.NextFrame = null;
        member.Frames = 0;
    }
}
