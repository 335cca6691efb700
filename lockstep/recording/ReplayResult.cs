/*
 * Replays a recording on this build's simulation and stops at the first entry whose checksum
 * differs. Run reads one entry at a time and applies it to a single frame, which carries the state
 * forward, so the entries must run in recorded order. After a mismatch, Causes explains it from
 * the recording's hashes and Compare lists the values that differ.
 */
namespace Draskel.Lockstep;

/// <summary>The result of running a recorded session again: how many ticks have run, and what was different from the recording.</summary>
public sealed record ReplayResult(int Ticks, IReadOnlyList<string> Differences)
{
    /// <summary>Runs a recorded session again, until its end or until a tick has another result than in the recording. In <c>Differences</c>, the recorded
    /// value comes first, then the new one: <c>recorded | replayed</c>.</summary>
    public static ReplayResult Run(RecordingReader recording, SimulationDefinition definition, AssetDatabase assets)
    {
        var config = definition.CreateConfig();
        if (!recording.TryReadConfig(config)) return new(0, ["The recording's configuration can't be read by this build."]);

        var context = new SessionContext(definition, config, new AssetDatabase(assets), recording.Slots, recording.UpdateRate);
        var frame = new Frame(context, verified: true);
        try
        {
            var data = new TickData(recording.Slots);
            while (recording.Read(data, context))
            {
                context.Events.Drop();
                if (recording.Start == null) Simulator.Step(frame, data);
                else if (recording.Start.Length == 0) Simulator.Start(frame);
                else if (!TryLoad(frame, recording)) return new(frame.Number, [.. Causes(recording, context, assets)]);
                // Starts are checked like ticks, so a wrong first state is reported before any
                // step builds on it.
                if (frame.Checksum() != recording.Checksum)
                    return new(frame.Number, [.. Causes(recording, context, assets), .. Compare(recording, frame)]);
            }

            // Read also returns false for a cut or damaged file, so an empty list proves only that
            // the entries read so far matched. IsWhole and IsDamaged tell the rest.
            return new(frame.Number, []);
        }
        finally
        {
            frame.Dispose();
        }
    }

    /// <summary>
    /// Read has checked only the snapshot's length. If unpacking fails, Run returns just the
    /// causes, possibly none, and IsDamaged is what reveals the failure.
    /// </summary>
    private static bool TryLoad(Frame frame, RecordingReader recording)
    {
        if (FrameSnapshot.Unpack(frame.Context, recording.Start) is not { } snapshot)
        {
            recording.IsDamaged = true;
            return false;
        }

        snapshot.TakeOver(frame);
        snapshot.Frame.Dispose();
        return true;
    }

    private static IEnumerable<string> Causes(RecordingReader recording, SessionContext context, AssetDatabase assets)
    {
        if (recording.SchemaHash != RecordingReader.HashOf(context.Schema))
            yield return "It was recorded with other components, so its frames can't be the same.";
        if (recording.ContentHash != assets.Hash) yield return "It was recorded with other designers' data.";
    }

    private static IEnumerable<string> Compare(RecordingReader recording, Frame frame)
    {
        // Recorded bytes can be compared by field only if both schemas hash alike; otherwise the
        // checksums have to do.
        if (!recording.HasFrames || recording.SchemaHash != RecordingReader.HashOf(frame.Context.Schema))
            return [$"tick {frame.Number}   checksum   {recording.Checksum:x16} | {frame.Checksum():x16}"];

        var recorded = new Frame(frame.Context, verified: true);
        // The spread copies all lines into an array before the recorded frame is disposed.
        string[] lines = recorded.TryLoad(recording.FrameBytes)
            ? [.. FrameDump.Differences(recorded, frame)]
            : [$"tick {frame.Number}   can't be compared: the recorded frame is damaged"];
        recorded.Dispose();
        return lines;
    }
}
