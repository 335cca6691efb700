using System.Diagnostics;
using Draskel.Lockstep;

namespace Draskel.Headless.Raids;

/// What a raid cost. Only its simulation counts: neither the first seconds, in which the runtime compiles it, nor the recording.
internal sealed record MeasuredRaid(int Ticks, double TicksPerSecond, double AllocatedBytesPerTick, int FrameBytes, string Checksum)
{
    private const int WarmUp = 600;

    public static MeasuredRaid Play(SessionArguments arguments, int ticks, ITickRecorder? recorder)
    {
        var meter = new Meter(recorder);
        var session = new LocalSession(arguments with { Recorder = meter });
        session.Step(WarmUp);
        meter.Start();
        session.Step(ticks - WarmUp);
        meter.Stop();

        var frame = session.Game!.Verified;
        var measured = (double)(ticks - WarmUp);
        var speed = Math.Round(measured / meter.Elapsed.TotalSeconds);
        return new(ticks, speed, Math.Round(meter.AllocatedBytes / measured, 2), frame.UsedBytes, frame.Checksum().ToString("x16"));
    }

    /// Stands still while a tick is written down.
    private sealed class Meter(ITickRecorder? recorder) : ITickRecorder
    {
        private readonly Stopwatch _clock = new();
        private long _before;

        public long AllocatedBytes { get; private set; }
        public TimeSpan Elapsed => _clock.Elapsed;

        public void Start()
        {
            _before = GC.GetAllocatedBytesForCurrentThread();
            _clock.Start();
        }

        public void Stop()
        {
            _clock.Stop();
            AllocatedBytes += GC.GetAllocatedBytesForCurrentThread() - _before;
        }

        public void Started(Frame frame) => recorder?.Started(frame);

        public void Stepped(Frame frame, TickData data)
        {
            if (recorder == null) return;
            var runs = _clock.IsRunning;
            if (runs) Stop();
            recorder.Stepped(frame, data);
            if (runs) Start();
        }
    }
}
