using Draskel.Lockstep;

namespace Draskel.Online;

// Handles what members send. No member is trusted: messages that can't be read are dropped, and a member can send inputs, commands and player data only for his
// own slot.
public sealed partial class RoomSession
{
    /// <summary>At most how many bytes a player's data may have. The fullest backpack makes 1.5 kB, with the best skills and all squad mates.</summary>
    private const int MostPlayerBytes = 2048;

    /// <summary>At most how many bytes a command may have, since a long one delays all players' ticks. The longest command in a raid with other players has 66
    /// bytes, and the one that learns a skill during a raid has 133.</summary>
    public const int MostCommandBytes = 256;

    /// <summary>At most how many bytes of a member's report, on where its raid differs, are logged and passed on. The rest is cut off.</summary>
    private const int MostReportBytes = 800;

    private const int MostTwiceSentBytes = 900;

    public void Receive(SessionMember member, ReadOnlySpan<byte> bytes, TimeSpan now)
    {
        _now = now;

        // The message was on its way when the member was dropped.
        if (member.Slot.Member != member) return;
        if (!member.Slot.TrySpeak(_now))
        {
            LockOut(member, "It says more than any game does.");
            return;
        }

        var message = new MessageReader(bytes);
        switch (message.Kind)
        {
            case MessageKind.Join:
                TakeJoin(member, ref message);
                break;
            case MessageKind.Input when member.IsPlaying:
                TakeInput(member, message);
                break;
            case MessageKind.Command when member.IsPlaying && member.Slot.IsExpected:
                TakeCommand(member, message.Rest());
                break;
            case MessageKind.PlayerData when member.IsPlaying:
                TakePlayerData(member, message.Rest());
                break;
            case MessageKind.Checksum when member.IsPlaying:
                TakeChecksum(member, message.Tick(), message.Long());
                break;
            case MessageKind.SnapshotRefused:
                TakeRefusal(member);
                break;
            case MessageKind.SnapshotTaken:
                TakeFrameConfirmation(member);
                break;
            case MessageKind.Report:
                TakeReport(member, message.Rest());
                break;
            case MessageKind.Leave:
                // The member has left the raid, so its connection is no longer needed.
                Kick(member, why: null);
                break;
        }
    }

    private void TakeJoin(SessionMember member, ref MessageReader message)
    {
        var updateRate = message.Byte();
        var mode = message.Text();
        if (member.IsPlaying || message.IsCorrupt || mode.Length > RaidPlan.LongestMode) return;

        if (updateRate != SessionArguments.GameRate)
        {
            Kick(member, $"Its raid has {updateRate} ticks a second.");
            return;
        }

        if (!member.Slot.TryJoin(_now))
        {
            LockOut(member, "It comes and goes all the time.");
            return;
        }

        // If the server hasn't said what is played, the first player's wish counts for all.
        if (_plan == null)
        {
            _plan = _slots[0].Pass.Plan ?? new(mode);
            _raid = new(() => Referee.Begin(_rules, _plan, _slotCount, _seed), _run, TakeRefereeReport, SendFrame);
        }

        if (IsTooLate(member.Slot))
        {
            SendHome(member, DisconnectCause.BegunWithout);
            return;
        }

        // A player who joins early runs the raid from its first tick. A player who was there before gets a frame instead, if the relay has stepped the raid far
        // enough to send one. If it hasn't, he begins with the first tick, too, and his session raises no events for the ticks that he has seen.
        var beginsAtStart = _newestReport == null || (IsEarly && !member.Slot.WasHere);
        if (beginsAtStart) Start(member, Baseline.Empty(_slotCount), present: member.Slot.WasHere ? _tick : 0);
        else member.NextFrame = _tick;
    }

    private void TakeRefusal(SessionMember member)
    {
        var inOneSecond = _tick + SessionArguments.GameRate;
        if (member.NextFrame > inOneSecond && member.Slot.TryGetFrame(_now)) member.NextFrame = inOneSecond;
    }

    /// <summary>Sends the member all that has come after <c>from</c>. <c>present</c>: up to this tick its session raises no events.</summary>
    private void Start(SessionMember member, Baseline from, int present)
    {
        member.Slot.WasHere = true;
        member.IsPlaying = true;
        member.Have = from.Tick;
        member.HeardAt = _tick;
        _out.Begin(MessageKind.Start).Byte(member.Slot.Index).Byte(_slotCount).Byte(SessionArguments.GameRate);
        _out.Tick(from.Tick).Tick(present).Long((uint)_seed);
        _plan!.Write(_out);
        member.Connection.Send(_out.Written, MessageChannel.Reliable);

        foreach (var slot in _slots)
        {
            for (var i = from.Commands[slot.Index] + 1; i <= slot.Commands.Newest; i++)
                SendItem(member, MessageKind.SlotCommand, slot, i, slot.Commands[i]);
            for (var i = from.Players[slot.Index] + 1; i <= slot.PlayerData.Newest; i++)
                SendItem(member, MessageKind.SlotPlayerData, slot, i, slot.PlayerData[i]);
        }

        SendTicks(member, from.Tick + 1, MessageChannel.Reliable);
    }

    private void TakeInput(SessionMember member, MessageReader message)
    {
        Span<PlayerInput> inputs = stackalloc PlayerInput[InputMessage.Repeated];
        if (_nextClose is not { } nextClose || !InputMessage.TryRead(message, inputs, out var read)) return;

        // Drops inputs that are too far ahead, and messages that claim to know a future tick: an honest player sends neither.
        if (read.Tick > _tick + (2 * NetworkedSession.MostTicksAhead) || read.Newest > _tick) return;
        member.HeardAt = _tick;
        if (read.Tick > 0) TakeInputs(member, read, nextClose - _now);

        // Packets overtake each other: this one is older than the last.
        if (read.Have < member.Have) return;
        member.Have = read.Have;
        member.Missing = read.Missing;
        member.RoundTrip = Math.Clamp(_tick - read.Newest, 2, 60);
    }

    private void TakeInputs(SessionMember member, in InputMessage message, TimeSpan untilNextTick)
    {
        var bringsNews = false;
        for (var i = 0; i < message.Inputs.Length; i++) bringsNews |= member.Slot.TryStore(message.Tick - i, message.Inputs[i]);
        member.HasPlayed = true;
        if (!bringsNews) return;

        // `Early` tells the member's clock how far ahead its inputs arrive. If several inputs have come since the last report, the one that came closest to
        // being too late counts, so that even the slowest packets arrive in time.
        var early = (untilNextTick + ((message.Tick - _tick - 1) * TickLength)).Ticks * 64 / TickLength.Ticks;
        if (early >= (member.Early ?? short.MaxValue)) return;
        member.Early = (short)Math.Max(early, -short.MaxValue);
        member.EarlyTick = message.Tick;
    }

    private void TakeCommand(SessionMember member, ReadOnlySpan<byte> command)
    {
        var slot = member.Slot;
        if (command.Length > MostCommandBytes || !slot.TryAddCommand(command, _now))
            LockOut(member, "It sends more commands than hands can.");
        else
            SendItem(MessageKind.SlotCommand, slot, slot.Commands.Newest, command);
    }

    private void TakePlayerData(SessionMember member, ReadOnlySpan<byte> data)
    {
        // The relay puts the player's id, name and squad in front of the data that he has sent. The squad is written as the number of its first member's slot:
        // a player who knew the squad's own name could join it.
        var slot = member.Slot;
        if (IsTooLate(slot))
        {
            SendHome(member, DisconnectCause.BegunWithout);
            return;
        }

        var isKnown = slot.Pass.IsChecked;
        var squad = isKnown ? 1 + _slots.FindIndex(other => other.Pass.Squad == slot.Pass.Squad) : 0;
        var message = new MessageWriter().Begin(MessageKind.PlayerData).Text(isKnown ? slot.UserId : "").Text(slot.Pass.Name).Byte(squad);
        var item = message.Bytes(data).Written;
        if (item.Length > MostPlayerBytes || !slot.TryAddPlayerData(item, _now))
        {
            LockOut(member, "It says too much of its player.");
            return;
        }

        slot.AppearedAt = Math.Min(slot.AppearedAt, _tick);
        SendItem(MessageKind.SlotPlayerData, slot, slot.PlayerData.Newest, item);

        // The ticks begin once the first player's data is there, so that the first tick holds it. A raid without any player would fill itself with bots.
        _nextClose ??= NextBeat(_now);
        _end ??= _now + LongestRaid;
    }

    private bool IsTooLate(Slot slot) => !slot.HasAppeared && _tick > SecondsToAppear * SessionArguments.GameRate;

    private void TakeReport(SessionMember member, ReadOnlySpan<byte> text)
    {
        if (!member.OwesReport) return;
        member.OwesReport = false;
        text = text[..Math.Min(text.Length, MostReportBytes)];
        _rules.Log?.Invoke($"A player's machine had another raid: {UntrustedText.Line(System.Text.Encoding.UTF8.GetString(text))}");
        foreach (var other in _members.Where(other => other.IsPlaying && other != member))
            other.Connection.Send(_out.Begin(MessageKind.PeerReport).Byte(member.Slot.Index).Bytes(text).Written, MessageChannel.Reliable);
    }

    private void SendItem(MessageKind kind, Slot slot, int number, ReadOnlySpan<byte> item)
    {
        foreach (var member in _members)
        {
            if (member.IsPlaying) SendItem(member, kind, slot, number, item);
        }
    }

    private void SendItem(SessionMember member, MessageKind kind, Slot slot, int number, ReadOnlySpan<byte> item)
    {
        _out.Begin(kind).Byte(slot.Index).Tick(number).Bytes(item);
        member.Connection.Send(_out.Written, MessageChannel.Reliable);

        // A small item is sent twice. If it got lost, all ticks from its own on would wait until it is sent again.
        if (item.Length <= MostTwiceSentBytes) member.Connection.Send(_out.Written, MessageChannel.Quick);
    }

    private void LockOut(SessionMember member, string why)
    {
        member.Slot.LockedUntil = _now + LockTime;
        Kick(member, why);
    }

    /// <summary>Ends the raid for a player, who keeps all that he had brought. The other players go on.</summary>
    internal void SendHome(SessionMember member, DisconnectCause why)
    {
        Leave(member);
        member.Connection.SendHome(why);
    }

    private void Kick(SessionMember member, string? why)
    {
        Leave(member);
        member.Connection.Kick(why);
    }
}
