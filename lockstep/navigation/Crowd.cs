using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Keeps agents from running into each other and into other solid bodies. Agents walk around bodies that can't move, push other agents gently aside,
/// and wait if their target is surrounded. The bodies are collected anew in each tick.</summary>
internal sealed class Crowd
{
    /// <summary>The ground is divided into squares of 2 units. No body counts as wider than that, so a body only touches others in its own square and in the
    /// eight around it.</summary>
    private const int CellBits = Fixed.FractionBits + 1;
    private const int WidestRadius = 1 << Fixed.FractionBits;
    private const int Buckets = 1024;

    /// <summary>How far apart the buckets of two neighbouring columns are. The buckets of two neighbouring rows lie side by side.</summary>
    private const int ToNextColumn = 31;

    /// <summary>Units a second.</summary>
    private static readonly Fixed PushSpeed = 2;

    /// <summary>A standing body takes up room at an agent's target if it stands nearer to that target than this. It also does so if the point to which it was
    /// sent is nearer to that target than this.</summary>
    private const int AroundTarget = 3 << (Fixed.FractionBits - 1);

    /// <summary>Agents farther than this from their target don't wait for room.</summary>
    private const long NearTarget = 8 << Fixed.FractionBits;

    /// <summary>Bodies touch if the gap between them is smaller than this. At walking speed, an agent moves less in a tick, so a waiting agent doesn't start to
    /// walk again at once.</summary>
    private const int Touching = 1 << (Fixed.FractionBits - 3);

    private readonly int[] _first = new int[Buckets];
    private Body[] _bodies = new Body[512];
    private int _count;
    private int _firstAgent;

    /// <summary>Starts a new tick: removes all bodies, and adds those that aren't agents.</summary>
    public void Begin(Frame frame)
    {
        _count = 0;
        Array.Fill(_first, -1);
        foreach (var entity in frame.Each<PhysicsCollider3D, Transform3D>())
        {
            ref readonly var collider = ref frame.Read<PhysicsCollider3D>(entity);
            if (!IsSolid(collider) || frame.Has<NavMeshPathfinder>(entity)) continue;
            var shape = collider.Shape;
            var place = GroundPoint.Of(frame.Read<Transform3D>(entity).Position);
            Add(new Body
            {
                Place = place,
                Target = place,
                Radius = RadiusOf(shape.Type == ColliderShape.Box ? Fixed.Max(shape.Extents.X, shape.Extents.Z) : shape.Radius),
                IsFixed = !Layers.Characters.Contains(collider.Layer),
                IsStanding = true,
            });
        }

        _firstAgent = _count;
    }

    /// <summary>Adds an agent, unless its collider is disabled, as a dead one's is.</summary>
    public void Add(
        Frame frame, EntityHandle entity, NavMesh mesh, GroundPoint place, Fixed radius, FixedVector2 velocity, in NavMeshPathfinder path)
    {
        if (frame.Has<PhysicsCollider3D>(entity) && !IsSolid(frame.Read<PhysicsCollider3D>(entity))) return;
        var target = GroundPoint.Of(path.Target);
        Add(new Body
        {
            Entity = entity,
            Mesh = mesh,
            Place = place,
            Target = target,
            Radius = RadiusOf(radius),
            Velocity = velocity,
            IsNearTarget = path.HasGoal && GroundPoint.SqrDistance(place, target) < NearTarget * NearTarget,
            IsStanding = velocity == default && !path.NeedsWay,
            HadNoRoom = path.HasNoRoom,
            IsSqueezing = path.HeldUp < 0,
        });
    }

    /// <summary>The point to walk to now, so that the agent gets past obstacles on its way to <c>next</c>. Only obstacles near <c>place</c> count.
    /// <c>distance</c>: how far it is from <c>place</c> to <c>next</c>.</summary>
    public GroundPoint SteerPast(GroundPoint place, GroundPoint next, long distance, Fixed radius, NavMesh mesh)
    {
        long x = next.X - place.X, z = next.Z - place.Z;
        var nearest = -1;
        var nearestAlong = distance;
        foreach (var i in Around(place))
        {
            ref readonly var thing = ref _bodies[i];
            if (!thing.IsFixed) continue;
            long toX = thing.Place.X - place.X, toZ = thing.Place.Z - place.Z, reach = RadiusOf(radius) + thing.Radius;
            long along = (toX * x + toZ * z) / distance, aside = (toZ * x - toX * z) / distance;
            if (along <= 0 || along >= nearestAlong || Math.Abs(aside) >= reach) continue;

            // An obstacle that covers `next` can't be avoided: the agent walks up to it.
            if (GroundPoint.SqrDistance(thing.Place, next) < reach * reach) continue;
            nearest = i;
            nearestAlong = along;
        }

        if (nearest < 0) return next;

        // Chooses the side with the smaller detour. A step to that side makes the detour smaller still, so the agent doesn't change its mind in the next tick.
        var (right, left) = (Beside(1), Beside(-1));
        var isRightFree = mesh.Contains(right.ToVector());
        if (!mesh.Contains(left.ToVector())) return isRightFree ? right : next;
        return isRightFree && Math.Abs(GroundPoint.Side(place, next, right)) < Math.Abs(GroundPoint.Side(place, next, left)) ? right : left;

        // The point beside the obstacle. If it lies in another obstacle, the agent has to pass that one on the same side, too.
        GroundPoint Beside(int toRight)
        {
            var thing = nearest;
            var result = place;
            for (var step = 0; step < 6 && thing >= 0; step++)
            {
                var room = toRight * (RadiusOf(radius) + _bodies[thing].Radius + Touching / 2);
                result = new(_bodies[thing].Place.X + (int)(z * room / distance), _bodies[thing].Place.Z - (int)(x * room / distance));
                thing = ThingAt(result, RadiusOf(radius));
            }

            return result;
        }
    }

    public void KeepApart(Frame frame)
    {
        for (var i = _firstAgent; i < _count; i++)
        {
            ref var body = ref _bodies[i];
            var (push, hasNoRoom) = LookAround(i);
            if (push == default && !body.IsNearTarget) continue;

            ref var path = ref frame.Ref<NavMeshPathfinder>(body.Entity);
            path.HasNoRoom = hasNoRoom;
            if (push == default) continue;

            // Limits the push. An agent that walks keeps at least half of its speed, so that no crowd can stop it for good.
            var most = body.Velocity == default ? PushSpeed * frame.DeltaTime : body.Velocity.Length * frame.DeltaTime / 2;
            if (push.Length > most) push = push.Normalized * most;
            var aside = new GroundPoint(body.Place.X + (int)push.X.Raw, body.Place.Z + (int)push.Y.Raw);
            path.Triangle = body.Mesh.FindNearest(aside, path.Triangle, out body.Place);
            frame.Ref<Transform3D>(body.Entity).Position = body.Place.ToVector();
        }
    }

    private int ThingAt(GroundPoint place, int radius)
    {
        foreach (var i in Around(place))
        {
            long reach = radius + _bodies[i].Radius;
            if (_bodies[i].IsFixed && GroundPoint.SqrDistance(_bodies[i].Place, place) < reach * reach) return i;
        }

        return -1;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static bool IsSolid(in PhysicsCollider3D collider) =>
        !collider.Disabled && !collider.IsTrigger && Layers.Solid.Contains(collider.Layer);

    private static int RadiusOf(Fixed radius) => (int)Math.Min(radius.Raw, WidestRadius);

    private (FixedVector2 Push, bool HasNoRoom) LookAround(int index)
    {
        ref readonly var body = ref _bodies[index];
        FixedVector2 push = default;
        bool isOneLeft = false, isOneRight = false;
        foreach (var i in Around(body.Place))
        {
            ref readonly var other = ref _bodies[i];
            var reach = (long)body.Radius + other.Radius + Touching;
            if (i == index || (other.IsFixed && body.IsSqueezing)) continue;
            if (GroundPoint.SqrDistance(body.Place, other.Place) >= reach * reach) continue;
            push += PushBetween(body, other, index < i);
            if (!body.IsNearTarget || !IsInTheWay(body, other)) continue;

            // There is no room if a body stands on the target itself, or if bodies stand both to the left and to the right of the way. For an agent that is
            // already waiting, one body in its way is enough.
            var isOnTarget = body.HadNoRoom || GroundPoint.SqrDistance(other.Place, body.Target) < reach * reach / 2;
            var side = GroundPoint.Side(body.Place, body.Target, other.Place);
            isOneLeft |= isOnTarget || side >= 0;
            isOneRight |= isOnTarget || side <= 0;
        }

        return (push, isOneLeft && isOneRight);
    }

    /// <summary>Whether the other body stands ahead of this agent, and takes up room at this agent's target (see <c>AroundTarget</c>). If the agent has almost
    /// reached its target, the other body may also stand beside or behind it.</summary>
    private static bool IsInTheWay(in Body body, in Body other)
    {
        if (!other.IsStanding) return false;
        int mine = GroundPoint.Distance(body.Place, body.Target), others = GroundPoint.Distance(other.Place, body.Target);
        if (mine >= body.Radius && !IsAhead(body, other)) return false;
        return others < AroundTarget || GroundPoint.Distance(other.Target, body.Target) < AroundTarget;
    }

    /// <summary>Whether the other body stands no more than 45 degrees off the way to the target.</summary>
    private static bool IsAhead(in Body body, in Body other)
    {
        long x = body.Target.X - body.Place.X, z = body.Target.Z - body.Place.Z;
        var along = x * (other.Place.X - body.Place.X) + z * (other.Place.Z - body.Place.Z);
        return along >= Math.Abs(GroundPoint.Side(body.Place, body.Target, other.Place));
    }

    /// <summary>How far and in which direction the other body pushes this one: by half of their overlap, or by all of it if the other body can't
    /// move.</summary>
    private static FixedVector2 PushBetween(in Body body, in Body other, bool isFirst)
    {
        long x = body.Place.X - other.Place.X, z = body.Place.Z - other.Place.Z;
        long distance = GroundPoint.Distance(body.Place, other.Place), tooNear = body.Radius + other.Radius - distance;
        if (tooNear <= 0) return default;

        // Two bodies in the very same place are pushed to opposite sides.
        if (distance == 0)
        {
            x = isFirst ? 1 : -1;
            distance = 1;
        }

        var part = other.IsFixed ? distance : 2 * distance;
        var away = new FixedVector2(Fixed.FromRaw(x * tooNear / part), Fixed.FromRaw(z * tooNear / part));

        // An agent that runs against another one passes it on the right.
        return !other.IsFixed && FixedVector2.Dot(body.Velocity, away) < 0 ? away + new FixedVector2(-away.Y, away.X) : away;
    }

    private void Add(in Body body)
    {
        if (body.Radius <= 0) return;
        if (_count == _bodies.Length) Array.Resize(ref _bodies, _count * 2);
        _bodies[_count] = body;
        ref var first = ref _first[Bucket(body.Place.X >> CellBits, body.Place.Z >> CellBits)];
        _bodies[_count].Next = first;
        first = _count++;
    }

    private static int Bucket(int column, int row) => (column * ToNextColumn + row) & (Buckets - 1);

    private Neighbours Around(GroundPoint place) => new(this, place);

    private struct Body
    {
        public EntityHandle Entity;
        public NavMesh Mesh;
        public GroundPoint Place;
        public GroundPoint Target;
        public int Radius;
        public FixedVector2 Velocity;
        public bool IsFixed;
        public bool IsStanding;
        public bool IsNearTarget;
        public bool HadNoRoom;
        public bool IsSqueezing;

        /// <summary>The next body in the same bucket, or -1.</summary>
        public int Next;
    }

    /// <summary>Visits the bodies in a place's square and in the eight around it. Some bodies from farther away may be among them, since squares share
    /// buckets.</summary>
    private struct Neighbours(Crowd crowd, GroundPoint place)
    {
        private readonly int _middle = Bucket(place.X >> CellBits, place.Z >> CellBits);
        private int _square = -1;

        /// <summary>The nine buckets, as distances from the middle one.</summary>
        private static ReadOnlySpan<sbyte> Squares =>
            [-ToNextColumn - 1, -ToNextColumn, -ToNextColumn + 1, -1, 0, 1, ToNextColumn - 1, ToNextColumn, ToNextColumn + 1];

        public int Current { get; private set; } = -1;

        public readonly Neighbours GetEnumerator() => this;

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public bool MoveNext()
        {
            if (Current >= 0) Current = crowd._bodies[Current].Next;
            while (Current < 0 && ++_square < 9) Current = crowd._first[(_middle + Squares[_square]) & (Buckets - 1)];
            return Current >= 0;
        }
    }
}
