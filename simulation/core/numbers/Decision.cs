namespace Draskel.Simulation;

/// What the raid decides, and no player. Each decision has chances of its own: every shot and every thing that falls draws from the
/// common ones, and a changed client that tries out beforehand what comes next would shoot a tick earlier, and so choose it.
internal enum Decision { Content, Start, Boss, Enemy, Summons, Schedule, Wave, Packs, Ambush, Supplies, IsHeard, Noise, Reward }

internal static class Decisions
{
    extension(Frame frame)
    {
        /// Until it is disposed, everything draws from what the raid's seed says about this decision. `number` tells it from others of
        /// its kind, and must be nothing that players can choose.
        public DrawingApart DrawApart(Decision decision, long number)
        {
            var ofKind = new RandomGenerator((ulong)(uint)frame.RuntimeConfig.Seed | ((ulong)decision << 32)).Split();
            return new(frame, new RandomGenerator(ofKind.State ^ (ulong)number).Split());
        }

        /// However much is drawn until it is disposed, it costs the present chances one step. What comes afterwards doesn't depend on it.
        public DrawingApart DrawApart() => new(frame, frame.RNG.Split());
    }

    /// Tells one place of a map from all others.
    public static long Number(this FixedVector3 place) => (place.X.Raw << 32) ^ place.Z.Raw;
}

internal readonly ref struct DrawingApart
{
    private readonly Frame _frame;
    private readonly RandomGenerator _before;

    public DrawingApart(Frame frame, RandomGenerator own) => (_frame, _before, frame.RNG) = (frame, frame.RNG, own);

    public void Dispose() => _frame.RNG = _before;
}
