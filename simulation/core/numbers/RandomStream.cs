namespace Draskel.Simulation;

/// <summary>Decisions of the raid that players must not influence. Each has random numbers of its own. The common random numbers also serve every shot and
/// every dropped item, so a modified client could compute a decision beforehand, and change it by shooting a tick earlier.</summary>
internal enum RandomStream { Content, Start, Boss, Enemy, Summons, Schedule, Wave, Packs, Ambush, Supplies, IsHeard, Noise, Reward }

internal static class RandomStreams
{
    extension(Frame frame)
    {
        /// <summary>Gives one decision random numbers of its own: <c>frame.RNG</c> draws them until the result is disposed. They are derived from the raid's
        /// seed, the kind of decision, and <c>number</c>, which tells the decision from others of its kind. <c>number</c> must be nothing that players can
        /// choose.</summary>
        public SeparateRandom DrawApart(RandomStream decision, long number)
        {
            var ofKind = new RandomGenerator((ulong)(uint)frame.RuntimeConfig.Seed | ((ulong)decision << 32)).Split();
            return new(frame, new RandomGenerator(ofKind.State ^ (ulong)number).Split());
        }

        /// <summary>Until the result is disposed, random numbers come from another generator. However many are drawn, the usual one moves on by one step, so later
        /// draws don't depend on them.</summary>
        public SeparateRandom DrawApart() => new(frame, frame.RNG.Split());
    }

    /// <summary>Makes a number from a position, without its height. No other point of a map, seen from above, gives the same number.</summary>
    public static long Number(this FixedVector3 place) => (place.X.Raw << 32) ^ place.Z.Raw;
}

internal readonly ref struct SeparateRandom
{
    private readonly Frame _frame;
    private readonly RandomGenerator _before;

    public SeparateRandom(Frame frame, RandomGenerator own)
    {
        _frame = frame;
        _before = frame.RNG;
        frame.RNG = own;
    }

    public void Dispose() => _frame.RNG = _before;
}
