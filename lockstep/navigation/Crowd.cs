using System.Numerics;

namespace Draskel.Lockstep;

/// Pushes agents gently out of each other, each in its turn, and never off the mesh.
/// Whoever finds his target surrounded by others waits beside them.
internal sealed class Crowd
{
    private const int Buckets = 1024;

    /// Units a second.
    private static readonly Fixed PushSpeed = 2;

    /// Who stands or wants to be this near to somebody's target takes up the room there.
    private const int AroundTarget = 3 << (Fixed.FractionBits - 1);

    /// Farther off nobody waits for room.
    private const int NearTarget = 8 << Fixed.FractionBits;

    /// Bodies this near to each other touch. More than a step, so that a waiting agent doesn't start again at once.
    private const int Touching = 1 << (Fixed.FractionBits - 3);

    private readonly int[] _first = new int[Buckets];
    private Body[] _bodies = new Body[256];
    private int _count;
    private int _cellBits;
    private int _largest;

    public void Clear() => (_count, _largest) = (0, 1);

    public void Add(EntityHandle entity, NavMesh mesh, GroundPoint place, Fixed radius, FixedVector2 velocity, in NavMeshPathfinder path)
    {
        if (radius <= 0) return;
        if (_count == _bodies.Length) Array.Resize(ref _bodies, _count * 2);
        _bodies[_count++] = new Body
        {
            Entity = entity,
            Mesh = mesh,
            Place = place,
            Target = GroundPoint.Of(path.Target),
            Radius = (int)radius.Raw,
            Velocity = velocity,
            IsNearTarget = path.HasGoal && GroundPoint.Distance(place, GroundPoint.Of(path.Target)) < NearTarget,
            IsStanding = velocity == default && !path.NeedsWay,
            HadNoRoom = path.HasNoRoom,
        };
        _largest = Math.Max(_largest, (int)radius.Raw);
    }

    public void KeepApart(Frame frame)
    {
        // Whoever touches a body stands in its square or in one of the eight around it.
        _cellBits = BitOperations.Log2((uint)(_largest + Touching)) + 2;
        Array.Fill(_first, -1);
        for (var i = _count - 1; i >= 0; i--)
        {
            ref var first = ref _first[Bucket(_bodies[i].Place.X >> _cellBits, _bodies[i].Place.Z >> _cellBits)];
            (_bodies[i].Next, first) = (first, i);
        }

        for (var i = 0; i < _count; i++)
        {
            ref var body = ref _bodies[i];
            var (push, isAtTarget, hasNoRoom) = LookAround(i);
            if (push == default && !body.IsNearTarget) continue;

            ref var path = ref frame.Ref<NavMeshPathfinder>(body.Entity);
            path.HasNoRoom = hasNoRoom;
            if (push == default) continue;

            // Walkers keep at least half their speed, so that no crowd can stop them for good, but for the one around their target.
            var most = body.Velocity == default || isAtTarget ? PushSpeed * frame.DeltaTime : body.Velocity.Length * frame.DeltaTime / 2;
            if (isAtTarget) most = Fixed.Max(most, body.Velocity.Length * frame.DeltaTime);
            if (push.Length > most) push = push.Normalized * most;
            var aside = new GroundPoint(body.Place.X + (int)push.X.Raw, body.Place.Z + (int)push.Y.Raw);
            path.Triangle = body.Mesh.FindNearest(aside, path.Triangle, out body.Place);
            frame.Ref<Transform3D>(body.Entity).Position = body.Place.ToVector();
        }
    }

    private (FixedVector2 Push, bool IsAtTarget, bool HasNoRoom) LookAround(int index)
    {
        ref readonly var body = ref _bodies[index];
        int column = body.Place.X >> _cellBits, row = body.Place.Z >> _cellBits;
        FixedVector2 push = default;
        bool isOneLeft = false, isOneRight = false;
        for (var z = row - 1; z <= row + 1; z++)
        {
            for (var x = column - 1; x <= column + 1; x++)
            {
                for (var i = _first[Bucket(x, z)]; i >= 0; i = _bodies[i].Next)
                {
                    ref readonly var other = ref _bodies[i];
                    var reach = (long)body.Radius + other.Radius + Touching;
                    if (i == index || GroundPoint.SqrDistance(body.Place, other.Place) >= reach * reach) continue;
                    push += PushBetween(body, other, index < i);
                    if (!body.IsNearTarget || !IsInTheWay(body, other)) continue;

                    // On the target itself, or one on each side. Who waits already goes on waiting behind a single one.
                    var isOnTarget = body.HadNoRoom || GroundPoint.SqrDistance(other.Place, body.Target) < reach * reach / 2;
                    var side = GroundPoint.Side(body.Place, body.Target, other.Place);
                    isOneLeft |= isOnTarget || side >= 0;
                    isOneRight |= isOnTarget || side <= 0;
                }
            }
        }

        return (push, isOneLeft || isOneRight, isOneLeft && isOneRight);
    }

    /// The other one has come to stay at the target and stands nearer to it. Who is almost there leaves everybody in his place.
    private static bool IsInTheWay(in Body body, in Body other)
    {
        if (!other.IsStanding) return false;
        int mine = GroundPoint.Distance(body.Place, body.Target), others = GroundPoint.Distance(other.Place, body.Target);
        if (mine >= body.Radius && !IsAhead(body, other)) return false;
        return others < AroundTarget || GroundPoint.Distance(other.Target, body.Target) < AroundTarget;
    }

    /// No more than 45 degrees off the way to the target.
    private static bool IsAhead(in Body body, in Body other)
    {
        long x = body.Target.X - body.Place.X, z = body.Target.Z - body.Place.Z;
        var along = x * (other.Place.X - body.Place.X) + z * (other.Place.Z - body.Place.Z);
        return along >= Math.Abs(GroundPoint.Side(body.Place, body.Target, other.Place));
    }

    /// Half the way that the two are too near to each other.
    private static FixedVector2 PushBetween(in Body body, in Body other, bool isFirst)
    {
        long x = body.Place.X - other.Place.X, z = body.Place.Z - other.Place.Z;
        long distance = GroundPoint.Distance(body.Place, other.Place), tooNear = body.Radius + other.Radius - distance;
        if (tooNear <= 0) return default;

        // In the very same place one goes to each side.
        if (distance == 0) (x, distance) = (isFirst ? 1 : -1, 1);
        var away = new FixedVector2(Fixed.FromRaw(x * tooNear / (2 * distance)), Fixed.FromRaw(z * tooNear / (2 * distance)));

        // Who runs against somebody passes on the right.
        return FixedVector2.Dot(body.Velocity, away) < 0 ? away + new FixedVector2(-away.Y, away.X) : away;
    }

    private static int Bucket(int column, int row) => (column * 31 + row) & (Buckets - 1);

    private struct Body
    {
        public EntityHandle Entity;
        public NavMesh Mesh;
        public GroundPoint Place;
        public GroundPoint Target;
        public int Radius;
        public FixedVector2 Velocity;
        public bool IsNearTarget;
        public bool IsStanding;
        public bool HadNoRoom;

        /// The next one in the same bucket.
        public int Next;
    }
}
