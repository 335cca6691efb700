namespace Draskel.Simulation;

/// <summary>Wanders off to a point around the agent.</summary>
public sealed class StartRoaming : LeafAction
{
    [Allowed(0, 1000, IsRange = true)] public Param<FixedVector2> RoamingRadiusBounds;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity) && !frame.Has<PlayerCharacter>(entity)) return;
        if (RoamingPoint.TryFind(frame, entity, RoamingRadiusBounds.Resolve(context), out var point)) frame.SendTo(entity, point);
    }
}

/// <summary>Wanders from point to point with pauses. A bot that a player leads stays around that player. All of it happens on verified frames.</summary>
public sealed class Roam : LeafAction
{
    private static readonly Fixed Arrived = Fixed.Ratio(1, 4);
    private static readonly Fixed LookAgain = Fixed.Ratio(1, 4);

    /// <summary>A bot that roams at least this far leaves its house first. With a smaller radius it stays inside.</summary>
    private static readonly Fixed FarFromHome = 8;

    /// <summary>A pause is counted only when the bot looks for its way, four times a second, so it lasts some fifteen times as long as given here.</summary>
    [Allowed(0, 1000, IsRange = true)] public Param<FixedVector2> RoamingRadiusBounds, RoamingBreaksDurationBounds;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.IsVerified || !frame.Has<PlayerCharacter>(entity)) return;
        ref var bot = ref frame.Ref<PlayerCharacter>(entity);
        if (bot.TimeSinceLastDestinationUpdate >= LookAgain)
        {
            if (frame.Has<NavMeshPathfinder>(entity) && frame.Has<Transform3D>(entity)) GoOn(frame, entity, ref bot, context);
            bot.TimeSinceLastDestinationUpdate = 0;
        }

        bot.TimeSinceLastDestinationUpdate += frame.DeltaTime;
    }

    private void GoOn(Frame frame, EntityHandle entity, ref PlayerCharacter bot, in AgentContext context)
    {
        ref var path = ref frame.Ref<NavMeshPathfinder>(entity);
        if (bot.CurrentRoamingDestination == default || IsFarFromPlayer(frame, entity, bot, context))
            Choose(frame, entity, ref bot, context);
        else if (bot.CurrentRoamingDestination != path.Target)
            Send(frame, entity, bot.CurrentRoamingDestination, context);

        // `HasNoRoom` counts as arrived: a bot never quite reaches a point where other characters stand.
        if (!path.HasNoRoom && FixedVector3.Distance(frame.Ref<Transform3D>(entity).Position, path.Target) >= Arrived) return;
        if (bot.TimeSinceRoamingBreakStarted < bot.CurrentRoamingBreakDuration)
        {
            bot.TimeSinceRoamingBreakStarted += frame.DeltaTime;
            return;
        }

        var pause = RoamingBreaksDurationBounds.Resolve(context);
        bot.CurrentRoamingBreakDuration = frame.RNG.Next(pause.X, pause.Y);
        bot.TimeSinceRoamingBreakStarted = 0;
        Choose(frame, entity, ref bot, context);
    }

    /// <summary>Whether the bot's goal lies too far from the player who leads it. On the way there the bot would be called back to him, and then set out again,
    /// without end.</summary>
    private bool IsFarFromPlayer(Frame frame, EntityHandle entity, in PlayerCharacter bot, in AgentContext context) =>
        frame.TryGet(Teammates.FindPlayerInLead(frame, entity), out Transform3D player)
        && !Targeting.IsWithin(player.Position, bot.CurrentRoamingDestination, 2 * RoamingRadiusBounds.Resolve(context).Y);

    private void Choose(Frame frame, EntityHandle entity, ref PlayerCharacter bot, in AgentContext context)
    {
        var player = Teammates.FindPlayerInLead(frame, entity);
        if (!RoamingPoint.TryFind(frame, player.IsNone ? entity : player, RoamingRadiusBounds.Resolve(context), out var point)) return;
        Send(frame, entity, point, context);
        bot.CurrentRoamingDestination = point;
    }

    private void Send(Frame frame, EntityHandle entity, FixedVector3 point, in AgentContext context)
    {
        if (RoamingRadiusBounds.Resolve(context).X >= FarFromHome && !frame.IsOpenGround(frame.Ref<Transform3D>(entity).Position))
            frame.SendThroughDoors(entity, point);
        else
            frame.SendTo(entity, point);
    }
}

/// <summary>Lets an enemy wander: after every pause to another point near its spawn point.</summary>
public sealed class RoamAroundSpawnPoint : LeafAction
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> RoamingRadius, RoamingMinDistance;
    [WithoutConfig, Allowed(0, 1000, IsRange = true)] public Param<FixedVector2> RoamingBreaksDurationBounds;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity)) return;
        ref var enemy = ref frame.Ref<Enemy>(entity);
        if (enemy.TimeSinceRoamingBreakStarted < enemy.CurrentRoamingBreakDuration)
        {
            enemy.TimeSinceRoamingBreakStarted += frame.DeltaTime;
            return;
        }

        var pause = RoamingBreaksDurationBounds.Resolve(null);
        var radius = RoamingRadius.Resolve(null);
        var least = RoamingMinDistance.Resolve(null);
        enemy.CurrentRoamingBreakDuration = frame.RNG.Next(pause.X, pause.Y);
        enemy.TimeSinceRoamingBreakStarted = 0;
        var x = frame.RNG.Next(-radius, radius);
        var z = frame.RNG.Next(-radius, radius);
        var way = new FixedVector3(x, 0, z);
        if (way.Length < least) way = way.Normalized * least;
        if (frame.Has<Transform3D>(entity) && frame.SendTo(entity, enemy.SpawnPoint + way))
            enemy.CurrentRoamingDestination = enemy.SpawnPoint + way;
    }
}

internal static class RoamingPoint
{
    /// <summary>Draws a random point around a character. Its distance along X and its distance along Z are both within <c>bounds</c>. If the mesh doesn't reach
    /// there, it is a point of the mesh nearby. False: there is no mesh.</summary>
    public static bool TryFind(Frame frame, EntityHandle entity, FixedVector2 bounds, out FixedVector3 point)
    {
        point = default;
        if (frame.FindAsset<NavMesh>(frame.FindNavMesh()) is not { } mesh || !frame.TryGet(entity, out Transform3D here)) return false;

        var right = frame.RNG.Next(0, 2) == 1;
        var ahead = frame.RNG.Next(0, 2) == 1;
        var x = frame.RNG.Next(bounds.X, bounds.Y);
        var z = frame.RNG.Next(bounds.X, bounds.Y);
        point = here.Position + new FixedVector3(right ? x : -x, 0, ahead ? z : -z);
        if (!mesh.Contains(point)) point = mesh.RandomPoint(point, bounds.Y, ref frame.RNG);
        return true;
    }
}
