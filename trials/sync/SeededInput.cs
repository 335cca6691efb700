using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>Input without a person: two sticks that turn and rest as if held by hands, and a trigger.</summary>
public sealed class SeededInput(ITrialPlayer player, int seed) : ISessionCallbacks
{
    private readonly Random _random = new(seed);
    private (double Angle, double Turn, int Length) _move;
    private (double Angle, double Turn, int Length) _aim;
    private bool _fires;

    /// <summary>The input that was given for each of the latest ticks.</summary>
    private readonly (int Tick, ulong Bits)[] _given = new (int, ulong)[256];

    public int Resyncs { get; private set; }

    /// <summary>The largest delay of an input so far, in ticks: from the tick for which the input was given to the tick in which it counted.</summary>
    public int Latest { get; private set; }

    /// <summary>Reports of differences in this machine's frames.</summary>
    public List<string> Reports { get; } = [];

    public void OnGameStarted(Game game) => player.Begin(game);

    public void OnResynced(Game game) => Resyncs++;

    public void OnChecksumError(Game game, string report) => Reports.Add(report);

    public PlayerInput PollInput(Game game, int slot)
    {
        player.Act(game);

        // The stick for walking changes its direction about twice a second. The stick for aiming turns most of the time.
        if (_random.Next(30) == 0) _move = (_random.Next(8) * Math.PI / 4, 0, _random.Next(4) == 0 ? 0 : 63);
        if (_random.Next(20) == 0)
            _aim = (_aim.Angle, _random.Next(3) == 0 ? 0 : (_random.NextDouble() - 0.5) / 5, _random.Next(5) == 0 ? 0 : 63);
        if (_random.Next(40) == 0) _fires = !_fires;
        _aim.Angle += _aim.Turn;
        var bits = (_fires ? 2UL : 0) | (Pack(_aim) << 4) | (Pack(_move) << 36);
        var tick = game.Predicted.Number + 1;
        _given[tick & 255] = (tick, bits);
        return new PlayerInput(bits, Repeatable: true);
    }

    /// <summary>Measures how late an input counted. <c>input</c>: what the verified tick holds for this player.</summary>
    public void SeeConfirmed(int tick, PlayerInput input)
    {
        if (input.Absent) return;
        for (var late = 0; late < 256; late++)
        {
            var (given, bits) = _given[(tick - late) & 255];
            if (given != tick - late || bits != input.Bits) continue;
            Latest = Math.Max(Latest, late);
            return;
        }
    }

    /// <summary>Packs a stick as the game does: ten bits for its angle, and six for how far it is pushed.</summary>
    private static ulong Pack((double Angle, double Turn, int Length) stick) =>
        ((ulong)(long)(stick.Angle / Math.Tau * 1024) & 1023) | ((ulong)stick.Length << 10);
}
