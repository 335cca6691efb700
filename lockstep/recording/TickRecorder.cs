using System.IO.Compression;

namespace Draskel.Lockstep;

/// <summary>Records all inputs of a session, and the frame's checksum after each tick, so that the session can be replayed.
/// <para><c>withFrames</c>: also records the frames themselves. A replay then names the fields that differ.</para></summary>
public sealed class TickRecorder(Stream file, bool withFrames = false) : ITickRecorder, IDisposable
{
    /// <summary>After how many ticks the recording is written to the file. If the program ends suddenly, no more ticks than these are lost.</summary>
    private const int TicksBetweenFlushes = 60;

    private readonly BinaryWriter _out = new(new GZipStream(file, CompressionLevel.Fastest));
    private readonly FrameDeltas? _trail = withFrames ? new() : null;
    private PlayerInput[]? _inputs;

    /// <summary>Records a start. If the frame isn't at tick 0, it came from another machine, and the recording needs a snapshot of it.</summary>
    public void Started(Frame frame)
    {
        var context = frame.Context;
        if (_inputs == null) WriteHead(context);
        _out.Write((byte)TickParts.Start);
        WriteBytes(frame.Number == 0 ? [] : FrameSnapshot.Pack(FrameToCompare.Of(frame)));
        WriteFrame(frame);
    }

    public void Stepped(Frame frame, TickData data)
    {
        var parts = TickParts.None;
        if (!data.Inputs.AsSpan().SequenceEqual(_inputs)) parts |= TickParts.Inputs;
        if (Array.Exists(data.Commands, command => command != null)) parts |= TickParts.Commands;
        if (Array.Exists(data.Players, player => player != null)) parts |= TickParts.Players;

        _out.Write((byte)parts);
        for (var slot = 0; slot < _inputs!.Length; slot++)
        {
            if ((parts & TickParts.Inputs) != 0)
            {
                _inputs[slot] = data.Inputs[slot];
                _out.Write(_inputs[slot].Packed);
            }

            if ((parts & TickParts.Commands) != 0)
                WriteBytes(data.Commands[slot] is { } command ? frame.Context.Definition.Commands.Encode(command) : []);
            if ((parts & TickParts.Players) != 0) WriteBytes(data.Players[slot]?.ToByteArray() ?? []);
        }

        WriteFrame(frame);
        if (frame.Number % TicksBetweenFlushes == 0) _out.Flush();
    }

    public void Dispose()
    {
        if (_inputs != null) _out.Write((byte)TickParts.End);
        _out.Dispose();
    }

    private void WriteHead(SessionContext context)
    {
        _inputs = [.. Enumerable.Repeat(PlayerInput.Nobody, context.PlayerCount)];
        _out.Write(RecordingReader.Mark);
        _out.Write(RecordingReader.HashOf(context.Schema));
        _out.Write(context.Assets.Hash);
        _out.Write(context.PlayerCount);
        _out.Write(context.UpdateRate);
        WriteBytes(context.Config.ToByteArray());
        _out.Write(_trail != null);
    }

    private void WriteFrame(Frame frame)
    {
        _out.Write(frame.Checksum());
        _trail?.Write(_out, frame.Bytes);
    }

    private void WriteBytes(byte[] bytes)
    {
        _out.Write7BitEncodedInt(bytes.Length);
        _out.Write(bytes);
    }
}

/// <summary>What a tick's record holds besides the checksum. After the record of the last tick, only <c>End</c> follows.</summary>
[Flags]
internal enum TickParts { None = 0, Inputs = 1, Commands = 2, Players = 4, Start = 8, End = 16 }
