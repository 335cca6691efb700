namespace Draskel.Client;

// How the robot walks.
public sealed partial class Robot
{
    private const float TooNear = 3, StuckSeconds = 1, EscapeSeconds = .3f, LongestStroll = 20;

    /// <summary>The robot fights from a distance between these shares of its weapon's range.</summary>
    private const float Closest = .4f, Farthest = .8f;

    private static readonly (Key Key, Vector2 Way)[] Keys = [(Key.W, new(0, 1)), (Key.S, new(0, -1)), (Key.D, new(1, 0)), (Key.A, new(-1, 0))];

    private readonly Route _route = new();
    private Vector2 _lastPlace, _escape, _stroll;
    private float _stuckFor, _strollsUntil;

    /// <summary>Moves from side to side all the time, and away from an enemy that comes too near.</summary>
    private void Dodge(EntityHandle foe)
    {
        Doing = "fighting";
        input.Keys.Add(Key.Shift);
        var away = Here - Place(foe);
        var aside = new Vector2(-away.Y, away.X) * (Clock.Time % 1 < .5f ? 1 : -1);
        var weapon = EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).Config.Find(Q.FP) as WeaponConfig;
        var range = weapon?.Range.ToFloat() ?? 0;
        if (Distance(foe) < Math.Max(TooNear, range * Closest)) Walk(away + aside * .3f);
        else if (Distance(foe) > range * Farthest) Walk(aside - away * .5f);
        else Walk(aside);
    }

    /// <summary>Walks to random places, since enemies appear only near players.</summary>
    private void Roam()
    {
        Doing = "searching";
        if (Q.FP.FindAsset<NavMesh>(Q.FP.Global.CurrentNavMeshRef) is not { } ground) return;
        if (Clock.Time < _strollsUntil && Vector2.Distance(Here, _stroll) > Reach && WalkTo(_stroll)) return;
        _stroll = ground.Triangle(Engine.ClientRandom.Next(0, ground.TriangleCount)).A.ToVector().XZ();
        _strollsUntil = Clock.Time + LongestStroll;
    }

    /// <summary>Takes the next step on the way to a place. False: there is no way.</summary>
    private bool WalkTo(Vector2 goal)
    {
        if (Vector2.Distance(Here, _lastPlace) > 1)
        {
            _lastPlace = Here;
            _stuckFor = 0;
        }
        _stuckFor += Clock.Delta;

        // If the robot is stuck, it steps aside, and plans its route again.
        if (_stuckFor > StuckSeconds + EscapeSeconds)
        {
            _stuckFor = 0;
            _escape = Engine.ClientRandom.InCircle();
            _route.Forget();
        }
        var direction = _route.Direction(Here, goal);
        Walk(_stuckFor > StuckSeconds ? _escape : direction ?? Vector2.Zero);
        return direction != null;
    }

    private void Walk(Vector2 direction)
    {
        if (direction.Length() < .05f) return;
        foreach (var (key, way) in Keys)
            if (Vector2.Dot(Vector2.Normalize(direction), way) > .38f) input.Keys.Add(key);
    }
}
