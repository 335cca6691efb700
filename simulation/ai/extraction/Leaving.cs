namespace Draskel.Simulation;

/// <summary>Lets a bot decide to leave. The longer the raid lasts, the likelier it does. A decision is never taken back.</summary>
public sealed class CheckForExtraction : LeafAction
{
    /// <summary>How many seconds pass between two checks whether the bot decides to leave. Fractions are rounded up.</summary>
    [WithoutConfig, Allowed(1, 10000)] public Param<Fixed> DelayBetweenExtractionChecks;

    /// <summary>The chance, in percent, that a check at the raid's start makes the bot leave. It rises from then on.</summary>
    [Allowed(0, 100)] public Param<Fixed> InitialChanceOfBeingWillingToExtract;

    /// <summary>After this many seconds of the raid, every check succeeds.</summary>
    [Allowed(0, 100000)] public Param<Fixed> TimeUntilSureToBeWillingToExtract;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.IsVerified || !frame.Has<PlayerCharacter>(entity)) return;
        ref var bot = ref frame.Ref<PlayerCharacter>(entity);
        if (DelayBetweenExtractionChecks.Resolve(null) > (frame.Clock - bot.LastExtractCheckFrameNumber) / frame.UpdateRate) return;

        bot.LastExtractCheckFrameNumber = frame.Clock;
        var sure = TimeUntilSureToBeWillingToExtract.Resolve(context);
        var initial = InitialChanceOfBeingWillingToExtract.Resolve(context);
        Fixed seconds = (frame.Clock - frame.Global.GameStartFrame) / frame.UpdateRate;
        var chance = Fixed.Lerp(initial, 100, sure > 0 ? seconds / sure : 1);
        if (frame.RNG.Next(0, (Fixed)100) < chance) bot.WantToExtract = true;
    }
}

public sealed class MoveTowardExtraction : MoveTowardGoal
{
    protected override bool TryFindGoal(Frame frame, EntityHandle entity, in AgentContext context, out FixedVector3 goal) =>
        TryGetPlace(frame, ExtractionZones.FindOwn(frame, entity), out goal);
}

/// <summary>Calls the helicopter of the bot's team. A helicopter that a bot has called never comes within the raid's first minute.</summary>
public sealed class CallHelicopter : LeafAction
{
    private const int EarliestCall = 60;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.TryGetPlayerTeam(entity, out var team)) return;
        foreach (var place in frame.Each<Extraction, Transform3D>())
        {
            ref var zone = ref frame.Ref<Extraction>(place);
            if (zone.TeamId != team || zone.State != ExtractionState.Waiting) continue;
            zone.State = ExtractionState.Triggered;
            zone.ElapsedTimeSinceTriggered = 0;
            zone.DelayBeforeReady += Fixed.Max(0, EarliestCall - frame.Global.TimeSpentInRaid);
            RaidSpawner.HearNoise(frame, entity, place);
            frame.Events.ExtractionTriggered(place, entity, zone);
        }
    }
}

/// <summary>Takes the bot out of the raid. The helicopter goes on waiting for other characters.</summary>
public sealed class BoardHelicopter : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        var place = ExtractionZones.FindOwn(frame, entity);
        if (place.IsNone) return;

        var zone = frame.Ref<Extraction>(place);
        zone.RemovePlayer(frame, entity);
        frame.Remove<PhysicsCollider3D>(entity);
        frame.Remove<HFSMAgent>(entity);
        frame.Remove<NavMeshPathfinder>(entity);
        frame.Remove<Target>(entity);
        frame.Events.PlayerCommittedExtraction(place, entity, zone);
        frame.Heap.List(zone.ExtractedPlayers).Add(entity);
        if (frame.Has<PlayerCharacter>(entity)) frame.Ref<PlayerCharacter>(entity).Extracted = true;
    }
}

internal static class ExtractionZones
{
    /// <summary>The place where the helicopter picks up the character's team, whatever state the helicopter is in. It may even have left already.</summary>
    public static EntityHandle FindOwn(Frame frame, EntityHandle character)
    {
        if (!frame.TryGetPlayerTeam(character, out var team)) return EntityHandle.None;
        foreach (var place in frame.Each<Extraction, Transform3D>())
        {
            if (frame.Ref<Extraction>(place).TeamId == team) return place;
        }

        return EntityHandle.None;
    }

    /// <summary>Whether the character stands where the helicopter picks up its team. If a supply drop or other characters are in its way, a little farther off
    /// is near enough.</summary>
    public static bool IsBesideOwn(Frame frame, EntityHandle character, ExtractionState state)
    {
        var isHeldOff = frame.TryGet(character, out NavMeshPathfinder path) && path.HasNoRoom;
        return HasOwn(frame, character, state, isHeldOff ? 3 : 1);
    }

    /// <summary>Whether the place where the helicopter picks up the character's team is in this state, and within <c>reach</c> of the character.</summary>
    public static bool HasOwn(Frame frame, EntityHandle character, ExtractionState state, Fixed reach)
    {
        if (!frame.TryGetPlayerTeam(character, out var team) || !frame.TryGet(character, out Transform3D here)) return false;
        foreach (var place in frame.Each<Extraction, Transform3D>())
        {
            ref var zone = ref frame.Ref<Extraction>(place);
            if (zone.TeamId != team || zone.State != state) continue;
            if (Targeting.IsWithin(frame.Ref<Transform3D>(place).Position, here.Position, reach)) return true;
        }

        return false;
    }
}
