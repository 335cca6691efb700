namespace Draskel.Lockstep;

/// <summary>Finds the ways of all agents, moves the agents along them and keeps them apart.</summary>
public sealed class NavigationSystem : TickSystem, ISignalOnMapChanged, IAdded<NavMeshSteeringAgent>
{
    /// <summary>At most this many ways around corners are searched in one tick. The other agents wait for the next ticks. An agent that can walk straight to
    /// its target doesn't wait.</summary>
    private const int SearchesPerTick = 8;

    /// <summary>An agent that was pushed farther than this off its target walks back. Less counts as still being there.</summary>
    private static readonly Fixed AtTarget = Fixed.Ratio(20, 100);

    /// <summary>For how many ticks an agent walks without progress before it ignores obstacles. It then does so for as many ticks, so nothing can hold it for
    /// good.</summary>
    private const int Patience = 90;

    // The agents that wait for a way. Like `_crowd`, it is only used within one update.
    private readonly List<EntityHandle> _waiting = [];
    private readonly Crowd _crowd = new();

    public override void Update(Frame frame)
    {
        if (frame.DeltaTime <= 0) return;

        _waiting.Clear();
        _crowd.Begin(frame);
        foreach (var entity in frame.Each<NavMeshPathfinder, NavMeshSteeringAgent, Transform3D>())
        {
            ref var path = ref frame.Ref<NavMeshPathfinder>(entity);
            if (frame.FindAsset<NavMesh>(path.Mesh) is not { } mesh) continue;
            ref var agent = ref frame.Ref<NavMeshSteeringAgent>(entity);
            ref var transform = ref frame.Ref<Transform3D>(entity);

            // Jumps, pushes and doors may have moved the agent since the last tick.
            path.Triangle = mesh.FindNearest(GroundPoint.Of(transform.Position), path.Triangle, out var place);
            var radius = frame.FindAsset<NavAgentConfig>(path.Config)?.Radius ?? 0;
            if (path.HasGoal) place = Walk(frame, mesh, ref path, ref agent, place, radius);
            else path.Target = place.ToVector();
            transform.Position = place.ToVector();
            if (agent.Velocity == default) path.HeldUp = 0;

            if (path.NeedsWay) _waiting.Add(entity);
            _crowd.Add(frame, entity, mesh, place, radius, agent.Velocity, path);
        }

        FindWays(frame);
        _crowd.KeepApart(frame);
    }

    /// <summary>Stops all agents: the meshes on which they walked belong to the old map.</summary>
    public void OnMapChanged(Frame frame, AssetGuid previousMap)
    {
        foreach (var entity in frame.Each<NavMeshPathfinder>())
        {
            ref var path = ref frame.Ref<NavMeshPathfinder>(entity);
            path.Stop(frame, entity);
            path.Mesh = default;
        }
    }

    public void OnAdded(Frame frame, EntityHandle entity, ref NavMeshSteeringAgent agent)
    {
        if (frame.TryGet<NavMeshPathfinder>(entity, out var path) && frame.FindAsset<NavAgentConfig>(path.Config) is { } config)
            agent.MaxSpeed = config.Speed;
    }

    /// <summary>Moves an agent along its way by the distance of one tick, and returns where it is then.</summary>
    private GroundPoint Walk(
        Frame frame, NavMesh mesh, ref NavMeshPathfinder path, ref NavMeshSteeringAgent agent, GroundPoint place, Fixed radius)
    {
        if (path.CornersLeft == 0 && FixedVector3.Distance(path.Target, place.ToVector()) > AtTarget)
        {
            path.NeedsWay = true;
            path.CornersLeft = 1;
            path.SteeringPoint = place.ToVector();
        }

        if (path.NeedsWay) TakeStraightWay(mesh, ref path, place);

        agent.Velocity = default;
        if (path.HasNoRoom) return place;

        var left = agent.Speed * frame.DeltaTime;
        while (path.CornersLeft > 0)
        {
            var next = GroundPoint.Of(path.SteeringPoint);
            var distance = Fixed.FromRaw(GroundPoint.Distance(place, next));
            if (distance > left)
            {
                if (!IsSqueezing(ref path, place)) next = _crowd.SteerPast(place, next, distance.Raw, radius, mesh);
                var direction = new FixedVector2(Fixed.FromRaw(next.X - place.X), Fixed.FromRaw(next.Z - place.Z)).Normalized;
                agent.Velocity = direction * agent.Speed;
                var ahead = new GroundPoint(place.X + (int)(direction.X * left).Raw, place.Z + (int)(direction.Y * left).Raw);
                path.Triangle = mesh.FindNearest(ahead, path.Triangle, out place);
                // If the straight line to the next point leaves the mesh, the agent has been pushed behind a corner and needs a new way.
                if (place != ahead) path.NeedsWay = true;
                return place;
            }

            path.Triangle = mesh.FindNearest(next, path.Triangle, out place);
            left -= distance;
            if (path.NeedsWay) break;
            TakeNextBend(mesh, ref path);
        }

        return place;
    }

    private static bool IsSqueezing(ref NavMeshPathfinder path, GroundPoint place)
    {
        path.HeldUp++;
        var here = place.ToVector().XZ;
        if (path.HeldUp > Patience)
        {
            path.HeldUp = -Patience;
        }
        else if (path.HeldUp >= 0 && FixedVector2.Distance(here, path.GotOnAt) > Fixed.Half)
        {
            path.GotOnAt = here;
            path.HeldUp = 0;
        }

        return path.HeldUp < 0;
    }

    private static void TakeNextBend(NavMesh mesh, ref NavMeshPathfinder path)
    {
        path.CornersLeft--;
        if (path.CornersLeft == 0) return;
        if (path.CornersLeft == 1)
        {
            path.SteeringPoint = path.Target;
            return;
        }

        path.SteeringPoint = mesh.Bends[path.Bends[path.BendsUsed++]].Point.ToVector();
        // The agent is on its way to the last bend that it remembers. The rest of the way is searched while it walks there.
        if (path.BendsUsed == PathBends.Length && path.CornersLeft > 2) path.NeedsWay = true;
    }

    private static void TakeStraightWay(NavMesh mesh, ref NavMeshPathfinder path, GroundPoint place)
    {
        if (!mesh.Search.IsStraight(place, path.Triangle, GroundPoint.Of(path.Target))) return;
        path.NeedsWay = false;
        path.CornersLeft = 1;
        path.SteeringPoint = path.Target;
    }

    /// <summary>Finds ways for waiting agents. It goes on where the last tick stopped, so that none waits for ever.</summary>
    private void FindWays(Frame frame)
    {
        ref var next = ref frame.State.Navigation.NextToAnswer;
        if (_waiting.Count <= SearchesPerTick) next = 0;
        var first = 0;
        while (first < _waiting.Count && _waiting[first].Index < next) first++;
        for (var i = 0; i < _waiting.Count; i++)
        {
            var entity = _waiting[(first + i) % _waiting.Count];
            if (i == SearchesPerTick)
            {
                next = entity.Index;
                return;
            }

            FindWay(frame, ref frame.Ref<NavMeshPathfinder>(entity), frame.Ref<Transform3D>(entity).Position);
        }
    }

    private static void FindWay(Frame frame, ref NavMeshPathfinder path, FixedVector3 position)
    {
        var mesh = frame.FindAsset<NavMesh>(path.Mesh)!;
        var target = GroundPoint.Of(path.Target);
        var bends =
            mesh.Search.Find(GroundPoint.Of(position), path.Triangle, target, mesh.FindNearest(target, path.Triangle, out _), path.Bends);
        path.NeedsWay = false;
        if (bends == PathSearch.NoWay)
        {
            // No way leads to the target: the agent has been teleported to a part of the mesh that isn't connected with it.
            path.HasGoal = false;
            path.CornersLeft = 0;
            return;
        }

        path.BendsUsed = 0;
        path.CornersLeft = bends + 2;
        path.SteeringPoint = position;
        TakeNextBend(mesh, ref path);
    }
}
