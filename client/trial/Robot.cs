/*
 * Each Step releases the keys and the mouse button, then presses what fits the moment. An open
 * screen goes to Answer, the lobby gets Enter, and a living player goes to Play, which picks
 * Fight, GoTo or Roam. These steer through Walk and Tap, which add keys to hands. The timers grow
 * by Clock.Delta, so Step has to run once a frame.
 */
namespace Draskel.Client;

/// Plays by itself, with keys and mouse as a person would: for tests and pictures. It loots, fights, and leaves when it can.
public sealed class Robot(WindowInput hands)
{
    const float Sight = 9, TooNear = 3, Reach = 1.2f, PlanSeconds = .5f, LongestWay = 25, EscapeSeconds = .7f;
    const int EnoughItems = 3;

    static readonly (Key Key, Vector2 Way)[] keys = [(Key.W, new(0, 1)), (Key.S, new(0, -1)), (Key.D, new(1, 0)), (Key.A, new(-1, 0))];

    readonly List<FixedVector3> way = [];
    /// <summary>
    /// Targets that took too long or had no way to them. Nothing is taken out again, and Play skips
    /// such enemies, boxes and items; exits aren't checked against it.
    /// </summary>
    readonly HashSet<EntityHandle> finished = [];
    EntityHandle goal;
    float planned, spentOnGoal, stuckFor;
    int escapes;
    Vector2 escape;
    Vector3 lastPlace;

    /// In a word.
    public string Doing { get; private set; } = "";

    /// Before each frame.
    public void Step()
    {
        // A key stays down only if it is added again in each frame. Without this, the presses of
        // Tap would never end.
        hands.Keys.Clear();
        (hands.LeftButton, Doing) = (false, "");
        if (UIManager.Instance?.GetVisibleScreen() is { } screen) Answer(screen);
        else if (GameManager.Instance is { currentState: GameManager.State.Lobby } && Q.IsRunning && Q.FP.Exists(Q.Me)) Strike("at home", Key.Enter);
        else if (Q.IsPlaying && Q.FP.TryGet(Q.Me, out Transform3D here) && Q.FP.TryGet(Q.Me, out Health health) && !health.IsDead) Play(here.Position, health);
    }

    void Answer(UIScreen screen)
    {
        // Whoever can't take more goes on.
        if (screen is InventoryScreen) Strike("looting", (spentOnGoal += Clock.Delta) % 4 < 2 ? Key.F : Key.Tab);
        else Doing = screen is ExploreSuccessPopup ? "extracted" : screen is HUDGameOver ? "dead" : "reading";
    }

    void Play(FixedVector3 here, in Health health)
    {
        var frame = Q.FP;
        // Below half: 49 of 100 heals, 50 doesn't. The turn goes on, so the key is tapped along
        // with whatever follows, which also replaces Doing.
        if (health.CurrentValue * 2 < health.GetMaxHealth(frame, Q.Me)) Strike("healing", Key.D1);
        var enemy = Nearest<Enemy>(here, entity => !frame.Ref<Health>(entity).IsDead && !finished.Contains(entity));
        if (Distance(here, enemy) < Sight)
        {
            Fight(here, enemy);
            return;
        }

        var exit = Nearest<Extraction>(here, entity => frame.Ref<Extraction>(entity) is var zone && GameManager.Instance!.IsInSameTeamAsLocal(zone.TeamID)
            && zone.State is ExtractionState.WAITING or ExtractionState.TRIGGERED or ExtractionState.READY);
        var carried = frame.Heap.List(frame.Ref<Inventory>(Q.Me).InventoryItems).Count;
        var box = carried >= EnoughItems ? EntityHandle.None
            : Nearest<Container>(here, entity => !finished.Contains(entity) && frame.Heap.List(frame.Ref<Inventory>(entity).InventoryItems).Count > 0);
        var item = Nearest<Pickable>(here, entity => frame.Ref<Pickable>(entity).InventoryItem.Config.Find(frame) is not (CoinConfig or HealConfig) && !finished.Contains(entity));
        if (carried < EnoughItems && Distance(here, item) < Sight) GoTo(here, item, "picking up");
        else if (!box.IsNone) GoTo(here, box, "to a box");
        else if (!exit.IsNone) GoTo(here, exit, frame.Ref<Extraction>(exit).State == ExtractionState.WAITING ? "to the exit" : "waiting");
        else if (!enemy.IsNone) GoTo(here, enemy, "hunting");
        else Roam(here);
    }

    void Fight(FixedVector3 here, EntityHandle enemy)
    {
        Doing = "fighting";
        var place = Q.FP.Ref<Transform3D>(enemy).Position;
        var seen = CameraRig.Game.ToViewport(place.ToVector() + Vector3.UnitY);
        hands.Mouse = new Vector2(seen.X, seen.Y) * hands.Window;
        hands.LeftButton = true;

        // Never still: from side to side, and away from who comes too near.
        var away = (here - place).ToVector().XZ();
        // The vector away turned by 90 degrees, changing sides every second: (2, 0) gives (0, 2),
        // then (0, -2).
        var aside = new Vector2(-away.Y, away.X) * (Clock.Time % 2 < 1 ? 1 : -1);
        Walk(Distance(here, enemy) < TooNear ? away + aside * .3f : aside);
    }

    /// Over the ground, round the corners. What can't be reached for long is given up.
    void GoTo(FixedVector3 here, EntityHandle target, string doing)
    {
        Doing = doing;
        if (target.IsNone) return;
        (spentOnGoal, goal) = (target == goal ? spentOnGoal + Clock.Delta : 0, target);
        // A new target has set the time back to zero, so the 25 seconds count for one target in a
        // row. Exits are exempt, because the robot waits there.
        if (spentOnGoal > LongestWay && !Q.FP.Has<Extraction>(target)) finished.Add(target);
        if (Distance(here, target) <= Reach)
        {
            Strike(doing, Key.F);
            return;
        }

        if ((planned -= Clock.Delta) <= 0 && Q.FP.FindAsset<NavMesh>(Q.FP.Global.CurrentNavMeshRef) is { } ground)
        {
            planned = PlanSeconds;
            way.Clear();
            if (!ground.TryFindWay(here, Q.FP.Ref<Transform3D>(target).Position, way)) finished.Add(target);
        }
        while (way.Count > 1 && FixedVector3.SqrDistance(way[0].XOZ, here.XOZ) < Fixed.Ratio(1, 4)) way.RemoveAt(0);
        if (way.Count > 0) Walk((way[0] - here).ToVector().XZ());
        if (Distance(here, target) < 2.5f) Tap(Key.F);
    }

    /// Enemies show themselves only to those who come near.
    void Roam(FixedVector3 here)
    {
        Doing = "searching";
        if (Q.FP.FindAsset<NavMesh>(Q.FP.Global.CurrentNavMeshRef) is not { } ground) return;
        while (way.Count > 0 && FixedVector3.SqrDistance(way[0].XOZ, here.XOZ) < Fixed.Ratio(1, 4)) way.RemoveAt(0);
        // The loop above drops corners within half a unit (1/4 is the square), here even the last
        // one, and a random triangle then becomes the next aim. GoTo keeps its last corner, to
        // have something to walk to until Reach.
        if (way.Count == 0) ground.TryFindWay(here, ground.Triangle(Engine.ClientRandom.Next(0, ground.TriangleCount)).A, way);
        if (way.Count > 0) Walk((way[0] - here).ToVector().XZ());
    }

    void Walk(Vector2 direction)
    {
        if (direction.Length() < .05f) return;

        // Whoever hangs on a corner tries other ways, until he is well clear of it.
        var here = Q.FP.Ref<Transform3D>(Q.Me).Position.ToVector();
        if (Vector3.Distance(here, lastPlace) > 1.5f) (lastPlace, stuckFor, escapes) = (here, 0, 0);
        stuckFor += Clock.Delta;
        // Within 1.5 units of lastPlace, the first random direction comes after 1 second, the next
        // after 1.7 and 2.4. Each replaces the wanted direction until the robot gets farther away.
        if (stuckFor > 1 + escapes * EscapeSeconds)
        {
            escapes++;
            escape = Engine.ClientRandom.InCircle();
        }
        if (escapes > 0) direction = escape;
        direction = Vector2.Normalize(direction);
        // A key counts up to about 68 degrees from its direction, so a diagonal holds two: (.6,
        // .8) presses D and W, (.3, .95) only W.
        foreach (var (key, way) in keys)
            if (Vector2.Dot(direction, way) > .38f) hands.Keys.Add(key);
    }

    void Strike(string doing, Key key)
    {
        Doing = doing;
        Tap(key);
    }

    /// Down and up again, a few times a second.
    void Tap(Key key)
    {
        // Ten frames down, twenty up: frames 0 to 9 press the key, 10 to 29 don't.
        if (Clock.Frame / 10 % 3 == 0) hands.Keys.Add(key);
    }

    /// <summary>
    /// Height is ignored. None is infinitely far, so callers can compare distances without checking
    /// for it first.
    /// </summary>
    static float Distance(FixedVector3 here, EntityHandle entity) =>
        entity.IsNone ? float.PositiveInfinity : (Q.FP.Ref<Transform3D>(entity).Position - here).ToVector().XZ().Length();

    static EntityHandle Nearest<T>(FixedVector3 here, Predicate<EntityHandle> fits) where T : unmanaged, IComponent<T>
    {
        var (nearest, least) = (EntityHandle.None, float.PositiveInfinity);
        foreach (var entity in Q.FP.Each<T, Transform3D>())
            if (fits(entity) && Distance(here, entity) is var distance && distance < least) (nearest, least) = (entity, distance);
        return nearest;
    }
}
