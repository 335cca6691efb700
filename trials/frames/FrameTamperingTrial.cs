using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Cheating;

namespace Draskel.Trials.Frames;

/// <summary>Puts odd values into every field of a raid's frame, one field after the other, and steps the raid from there, as machines do that receive the frame.
/// The frame has to be refused, or be harmless.</summary>
public sealed class FrameTamperingTrial(Frame frame, AssetDatabase assets, int seed)
{
    /// <summary>At most how long one tick may take. Nobody may hold up the others' machines for longer.</summary>
    private static readonly TimeSpan MostTime = TimeSpan.FromSeconds(0.1);

    /// <summary>At most how many entities and events one tick may create, however long it takes.</summary>
    private const int MostThings = 20_000;

    private const int Ticks = 12;

    /// <summary>The tick in which everything that has health takes deadly damage, so that the code that handles deaths runs, too.</summary>
    private const int TickOfDeath = 6;

    private static readonly int[] Commands = [.. GameSchema.Commands.Numbers.Order()];

    private readonly byte[] _honest = [.. frame.Bytes];
    private readonly Asset[] _assets = [.. assets.All];
    private readonly Random _random = new(seed);
    private readonly TickData _data = new(frame.PlayerCount);

    public int Played { get; private set; }
    public int Refused { get; private set; }

    /// <summary>What would have harmed other machines, by field and odd value: a slow tick, or too many new entities and events in one tick. If the honest
    /// frame is refused, that is listed, too.</summary>
    public SortedDictionary<string, string> Harm { get; } = new(StringComparer.Ordinal);

    /// <summary>Called before each trial with the field and its odd value.</summary>
    public Action<string>? Trying { get; set; }

    /// <summary>Tries every odd value in every field. <c>outOf</c>: if this is more than 1, only about one in so many of these trials is made, chosen at
    /// random. <c>hasClock</c>: slow ticks count as harm. False: only what a tick creates counts, which doesn't depend on how busy this machine is.</summary>
    public void Run(int outOf = 1, bool hasClock = true, CancellationToken end = default)
    {
        if (!FrameValidator.Of(frame).IsFine) Harm.Add("the honest frame", "is refused");
        foreach (var (owner, walk) in Owners())
        {
            var seen = new FieldForgery(frame, null, default, default);
            walk(seen);
            foreach (var field in seen.Fields.Prepend(FieldForgery.All))
            {
                foreach (var value in Enum.GetValues<OddValue>())
                {
                    if (_random.Next(outOf) == 0 && (Played == 0 || !end.IsCancellationRequested))
                        Try($"{owner}.{field} {value}", new FieldForgery(frame, field, value, AnyAsset()), walk, hasClock);
                }
            }
        }

        frame.CopyFrom(_honest);
    }

    private AssetGuid AnyAsset() => _assets[_random.Next(_assets.Length)].Id;

    /// <summary>All records of the frame that have fields: its own state, the globals, and each type of component. <c>Walk</c> visits all their
    /// fields.</summary>
    private IEnumerable<(string Name, Action<FieldForgery> Walk)> Owners()
    {
        yield return ("Frame", forgery => FrameworkState.Serialize(ref frame.State, forgery));
        yield return ("Globals", forgery => frame.Context.Schema.SerializeGlobals(frame, forgery));
        foreach (var type in frame.Context.Schema.Components.ToArray())
        {
            if (type == null) continue;
            yield return (type.Name, forgery =>
            {
                foreach (var entity in frame.Each())
                {
                    if (!frame.Has(entity, type)) continue;
                    forgery.Entity = entity;
                    type.Serialize(frame, entity, forgery);
                }
            });
        }
    }

    private void Try(string what, FieldForgery forgery, Action<FieldForgery> walk, bool hasClock)
    {
        frame.CopyFrom(_honest);
        walk(forgery);
        if (forgery.Changes == 0) return;

        Trying?.Invoke(what);
        Played++;
        if (!FrameValidator.Of(frame).IsFine)
        {
            Refused++;
            return;
        }

        // If a tick was slow, all ticks are played again, up to 12 times, and the shortest time counts: a measurement may include other work of this process.
        byte[] forged = [.. frame.Bytes];
        var (time, things) = Play();
        for (var attempt = 0; attempt < 12 && hasClock && time > MostTime; attempt++)
        {
            frame.CopyFrom(forged);
            time = TimeSpan.FromTicks(Math.Min(time.Ticks, Play().Time.Ticks));
        }

        if (hasClock && time > MostTime) Harm.Add(what, $"{time.TotalSeconds:n2} s in one tick");
        else if (things > MostThings) Harm.Add(what, $"{things} things in one tick");
    }

    /// <summary>Plays some ticks from the present frame. Returns the processor time of the slowest tick, and the most entities and events that one tick has
    /// created.</summary>
    private (TimeSpan Time, int Things) Play()
    {
        var longest = TimeSpan.Zero;
        var most = 0;
        for (var tick = 0; tick < Ticks; tick++)
        {
            frame.Context.Events.Drop();
            Prepare();
            var timeBefore = Environment.CpuUsage.TotalTime;
            var entitiesBefore = CountEntities();
            if (tick == TickOfDeath) KillAll();
            Simulator.Step(frame, _data);
            var time = Environment.CpuUsage.TotalTime - timeBefore;
            if (time > longest) longest = time;
            most = Math.Max(most, CountEntities() - entitiesBefore + frame.Context.Events.Pending.Count);
        }

        return (longest, most);
    }

    private int CountEntities()
    {
        var count = 0;
        foreach (var _ in frame.Each()) count++;
        return count;
    }

    /// <summary>Gives each player in the raid random input and a random command, so that much of the game's code runs with the odd value.</summary>
    private void Prepare()
    {
        _data.Clear();
        for (var slot = 0; slot < frame.PlayerCount; slot++)
        {
            if (!frame.IsPresent(slot)) continue;
            _data.Inputs[slot] = new PlayerInput((ulong)_random.NextInt64());
            _data.Commands[slot] = new HostileCommands(frame, _random.Next()).Command(Commands[_random.Next(Commands.Length)]);
        }
    }

    private void KillAll()
    {
        foreach (var entity in frame.Each<Health>())
        {
            try
            {
                frame.Signals.OnDamage(new DamageInfo { Target = entity, Value = 1_000_000, IsDirectDamage = true });
            }
            catch (Exception)
            {
                // A system that fails is no harm: the simulator goes on after it, too.
            }
        }
    }
}
