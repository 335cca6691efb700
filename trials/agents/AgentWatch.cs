using Draskel.Lockstep;
using Draskel.Simulation;
using Behaviour = Draskel.Lockstep.Behaviour<Draskel.Simulation.HFSMAgent>;

namespace Draskel.Trials.Agents;

/// <summary>Looks at all agents now and then: how they spend their time, and which of them are stuck.</summary>
public sealed class AgentWatch
{
    public const int TicksBetweenLooks = 15;

    private const int SecondsInOneState = 60;
    private const int SecondsOnTheSpot = 20;
    private const int SecondsAwakeAlone = 30;

    /// <summary>A character is reported if its team's way out is open, but the character is still in the raid this long after the raid's timer has reached
    /// zero. The raid ends 5 seconds after zero.</summary>
    private const int SecondsOfGrace = 4;

    /// <summary>A team needs at least this long to leave once its way out is open: the helicopter alone takes 20.</summary>
    private const int LeastSecondsToLeave = 30;

    /// <summary>How many units an agent has to walk to count as having moved. <c>Stroll</c>: while it strolls around.</summary>
    private static readonly Fixed Step = 2;
    private static readonly Fixed Stroll = Fixed.Half;

    /// <summary>Players farther away than this aren't the reason why an enemy is awake.</summary>
    private const int FarAway = 25;

    private readonly Dictionary<EntityHandle, Trace> _traces = [];

    /// <summary>How often agents of a kind were seen in a state, by kind and state.</summary>
    public SortedDictionary<string, SortedDictionary<string, int>> Looks { get; } = [];

    /// <summary>Which agents were stuck, where and in which state.</summary>
    public List<string> Complaints { get; } = [];

    /// <summary>What reports call an entity: an enemy by the name of its prototype, and another agent by the name of its configuration.</summary>
    public static string KindOf(Frame frame, EntityHandle entity)
    {
        if (frame.Has<Enemy>(entity) && frame.TryGet(entity, out View view)) return frame.FindAsset<EntityPrototype>(view.Template)?.Name ?? "?";
        if (frame.Has<HFSMAgent>(entity))
            return frame.FindAsset<AgentConfig>(frame.Ref<HFSMAgent>(entity).State.Config)?.Name.Replace("_ai", "") ?? "?";
        if (frame.Has<PlayerCharacter>(entity)) return "player";
        return frame.Exists(entity) ? "something" : "nobody";
    }

    public void Look(Frame frame)
    {
        if (!frame.Global.Playing) return;
        foreach (var entity in frame.Each<HFSMAgent, Transform3D>())
        {
            var kind = KindOf(frame, entity);
            var state = Behaviour.StateName(frame, entity);
            if (!Looks.TryGetValue(kind, out var states)) Looks.Add(kind, states = []);
            states[state] = states.GetValueOrDefault(state) + 1;

            // Starts a new trace if the agent wasn't seen for a while: it slept, or the raid was paused, and this time doesn't count.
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
        var isStrolling = Behaviour.IsInInitialState(frame, entity);
        if (trace.State != state || isStrolling)
        {
            trace.State = state;
            trace.StateSince = frame.Number;
        }

        // A strolling agent may stay near one spot, but has to walk. An agent may stand still if there is no room at its goal.
        var step = isStrolling ? Stroll : Step;
        var wantsToMove = frame.TryGet(entity, out NavMeshPathfinder path) && path is { CornersLeft: > 0 } && path.HasGoal && !path.HasNoRoom;
        if (!wantsToMove || FixedVector3.Distance(place, trace.Place) > step)
        {
            trace.Place = place;
            trace.PlaceSince = frame.Number;
        }

        if (!frame.Has<Enemy>(entity) || isStrolling || IsAnybodyNear(frame, place)) trace.AloneSince = frame.Number;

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

    /// <summary>Whether the character's team has opened its way out. Without one, nobody can leave in time.</summary>
    private static bool HasWayOut(Frame frame, EntityHandle entity)
    {
        if (!frame.TryGetPlayerTeam(entity, out var team)) return false;
        foreach (var exit in frame.Each<Extraction>())
        {
            var zone = frame.Ref<Extraction>(exit);
            if (zone.TeamId == team && zone.State is not (ExtractionState.Hidden or ExtractionState.Closed)) return true;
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
