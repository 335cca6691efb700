using Draskel.Lockstep;
using Draskel.Simulation;
using Behaviour = Draskel.Lockstep.Behaviour<Draskel.Simulation.HFSMAgent>;

namespace Draskel.Trials.Agents;

/// Looks at all agents now and then: how they spend their time, and who hangs.
public sealed class AgentWatch
{
    public const int TicksBetweenLooks = 15;

    private const int SecondsInOneState = 60;
    private const int SecondsOnTheSpot = 20;
    private const int SecondsAwakeAlone = 30;

    /// A helicopter still takes along who boards while the clock shows zero.
    private const int SecondsOfGrace = 4;

    /// The helicopter alone needs 20. Whose way out opens later than that can't leave any more.
    private const int LeastSecondsToLeave = 30;

    /// Units that count as having moved.
    private static readonly Fixed Step = 2;
    private static readonly Fixed Stroll = Fixed.Half;

    /// Players farther away than this aren't the reason why an enemy is awake.
    private const int FarAway = 25;

    private readonly Dictionary<EntityHandle, Trace> _traces = [];

    /// Looks at which agents of a kind were in a state.
    public SortedDictionary<string, SortedDictionary<string, int>> Looks { get; } = [];

    /// Who hung, where and in which state. Each agent once for each reason.
    public List<string> Complaints { get; } = [];

    /// What an enemy is, as his prototype is called, and others as their configuration is.
    public static string KindOf(Frame frame, EntityHandle entity) =>
        frame.Has<Enemy>(entity) && frame.TryGet(entity, out View view) ? frame.FindAsset<EntityPrototype>(view.Template)?.Name ?? "?"
        : frame.Has<HFSMAgent>(entity) ? frame.FindAsset<AgentConfig>(frame.Ref<HFSMAgent>(entity).State.Config)?.Name.Replace("_ai", "")
            ?? "?"
        : frame.Has<PlayerCharacter>(entity) ? "player" : frame.Exists(entity) ? "something" : "nobody";

    public void Look(Frame frame)
    {
        if (!frame.Global.Playing) return;
        foreach (var entity in frame.Each<HFSMAgent, Transform3D>())
        {
            var (kind, state) = (KindOf(frame, entity), Behaviour.StateName(frame, entity));
            if (!Looks.TryGetValue(kind, out var states)) Looks.Add(kind, states = []);
            states[state] = states.GetValueOrDefault(state) + 1;

            // Sleep and pauses don't count.
            if (!_traces.TryGetValue(entity, out var trace) || frame.Number - trace.LastLook > 2 * TicksBetweenLooks)
                _traces[entity] = trace = new Trace
                {
                    StateSince = frame.Number, PlaceSince = frame.Number, AloneSince = frame.Number, InTimeSince = frame.Number,
                };
            trace.LastLook = frame.Number;
            if (frame.Ref<Health>(entity).IsDead) continue;
            Follow(frame, entity, trace, kind, state);
        }
    }

    private void Follow(Frame frame, EntityHandle entity, Trace trace, string kind, string state)
    {
        var place = frame.Ref<Transform3D>(entity).Position;
        if (trace.State != state || Behaviour.IsInInitialState(frame, entity)) (trace.State, trace.StateSince) = (state, frame.Number);

        // Strollers may stay around one spot, but they walk. Who finds others around his goal waits beside them.
        var step = Behaviour.IsInInitialState(frame, entity) ? Stroll : Step;
        var wantsToMove = frame.TryGet(entity, out NavMeshPathfinder way) && way is { CornersLeft: > 0 } && way.HasGoal && !way.HasNoRoom;
        if (!wantsToMove || FixedVector3.Distance(place, trace.Place) > step) (trace.Place, trace.PlaceSince) = (place, frame.Number);
        if (!frame.Has<Enemy>(entity) || Behaviour.IsInInitialState(frame, entity) || IsAnybodyNear(frame, place))
            trace.AloneSince = frame.Number;

        if (frame.Global.RaidTimer > LeastSecondsToLeave) trace.HadWayOut = HasWayOut(frame, entity);
        if (frame.Global.RaidTimer > 0 || !trace.HadWayOut || !HasWayOut(frame, entity)) trace.InTimeSince = frame.Number;
        Complain(trace.InTimeSince, SecondsOfGrace, "missed the end");
        Complain(trace.StateSince, SecondsInOneState, "stays in one state");
        Complain(trace.PlaceSince, SecondsOnTheSpot, "wants to move and doesn't");
        Complain(trace.AloneSince, SecondsAwakeAlone, "is busy with nobody near");

        void Complain(int since, int seconds, string what)
        {
            if (frame.Number - since < seconds * frame.UpdateRate || !trace.Complaints.Add(what)) return;
            Complaints.Add($"{kind} #{entity.Index} {what}: {state} at ({place.X.ToInt()}, {place.Z.ToInt()}), tick {frame.Number}");
        }
    }

    private static bool IsAnybodyNear(Frame frame, FixedVector3 place)
    {
        foreach (var player in frame.Each<PlayerCharacter, Transform3D>())
        {
            if (FixedVector3.Distance(frame.Ref<Transform3D>(player).Position, place) < FarAway) return true;
        }

        return false;
    }

    /// Whoever hasn't earned it can't leave in time.
    private static bool HasWayOut(Frame frame, EntityHandle entity)
    {
        if (!frame.TryGetPlayerTeam(entity, out var team)) return false;
        foreach (var exit in frame.Each<Extraction>())
        {
            var zone = frame.Ref<Extraction>(exit);
            if (zone.TeamID == team && zone.State is not (ExtractionState.HIDDEN or ExtractionState.CLOSED)) return true;
        }

        return false;
    }

    private sealed class Trace
    {
        public int LastLook;
        public string State = "";
        public int StateSince;
        public FixedVector3 Place;
        public int PlaceSince;
        public int AloneSince;
        public int InTimeSince;
        public bool HadWayOut;
        public HashSet<string> Complaints { get; } = [];
    }
}
