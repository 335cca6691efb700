namespace Draskel.Simulation;

/// <summary>Runs the teams' helicopters: they are called, arrive, are boarded and leave.</summary>
public sealed class ExtractionSystem : EntitySystem<Extraction>,
    ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D, ISignalOnKilled, IAdded<Extraction>, IRemoved<Extraction>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Extraction zone) => zone.Init(frame);

    public void OnRemoved(Frame frame, EntityHandle entity, ref Extraction zone) => zone.Free(frame);

    /// <summary>Handles the players' calls for a helicopter. This comes before <c>Update</c>, so that the waiting time of a new call includes this
    /// tick.</summary>
    public override void BeforeEntities(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            var link = frame.Ref<PlayerLink>(player);
            if (frame.GetPlayerCommand<TriggerExtractionCommand>(link.Player) is not { ExtractionEntity: var entity }
                || !frame.Has<Extraction>(entity)) continue;

            ref var zone = ref frame.Ref<Extraction>(entity);
            if (link.TeamId == zone.TeamId && frame.HasFreeHands(player) && zone.Holds(frame, player))
                Answer(frame, entity, ref zone, player);
        }
    }

    public override void Update(Frame frame, EntityHandle entity, ref Extraction zone)
    {
        switch (zone.State)
        {
            case ExtractionState.Ready:
                zone.ElapsedTimeSinceReady += frame.DeltaTime;
                if (zone.DelayBeforeLeaving > 0 && zone.ElapsedTimeSinceReady >= zone.DelayBeforeLeaving)
                    Close(frame, entity, ref zone, timedOut: true);
                break;
            case ExtractionState.Triggered:
                zone.ElapsedTimeSinceTriggered += frame.DeltaTime;
                if (zone.ElapsedTimeSinceTriggered < zone.DelayBeforeReady) break;
                zone.SetState(frame, entity, ExtractionState.Ready);
                frame.Events.ExtractionReady(entity, zone);
                break;
        }
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (!IsOwnZone(frame, contact)) return;
        ref var zone = ref frame.Ref<Extraction>(contact.Entity);
        zone.AddPlayer(frame, contact.Other);
        frame.Events.PlayerEnteredExtractionZone(contact.Entity, contact.Other, zone);
    }

    public void OnTriggerExit3D(Frame frame, TriggerContact contact)
    {
        if (!IsOwnZone(frame, contact)) return;
        ref var zone = ref frame.Ref<Extraction>(contact.Entity);
        zone.RemovePlayer(frame, contact.Other);
        frame.Events.PlayerExitedExtractionZone(contact.Entity, contact.Other, zone);
    }

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (!frame.TryGet(character, out PlayerLink link)) return;
        foreach (var entity in frame.Each<Extraction>())
        {
            // A helicopter leaves only once. It may have left without this character, or long before this wall of the team fell.
            ref var zone = ref frame.Ref<Extraction>(entity);
            if (zone.TeamId != link.TeamId || zone.State == ExtractionState.Closed) continue;
            if (!IsAnybodyLeft(frame, zone.TeamId)) Close(frame, entity, ref zone, timedOut: false);
        }
    }

    private static void Answer(Frame frame, EntityHandle entity, ref Extraction zone, EntityHandle character)
    {
        if (zone.State == ExtractionState.Waiting)
        {
            zone.SetState(frame, entity, ExtractionState.Triggered);
            zone.ElapsedTimeSinceTriggered = 0;
            RaidSpawner.HearNoise(frame, character, entity);
            frame.Events.ExtractionTriggered(entity, character, zone);
        }
        else if (zone.State == ExtractionState.Ready)
        {
            Board(frame, entity, ref zone, character);
        }
    }

    /// <summary>Lets a character board, bots included. It can't if it is dead, down or aboard already.</summary>
    internal static void Board(Frame frame, EntityHandle entity, ref Extraction zone, EntityHandle character)
    {
        if (!frame.Has<PlayerCharacter>(character) || !frame.CanAct(character)) return;

        zone.RemovePlayer(frame, character);
        frame.Remove<PhysicsCollider3D>(character);
        frame.Remove<CustomCharacterController3D>(character);
        frame.Remove<Target>(character);
        frame.Events.PlayerCommittedExtraction(entity, character, zone);
        frame.Heap.List(zone.ExtractedPlayers).Add(character);
        frame.Ref<PlayerCharacter>(character).Extracted = true;
        HealthSystem.EndEffects(frame, character);
        if (!IsAnybodyLeft(frame, zone.TeamId)) Close(frame, entity, ref zone, timedOut: false);
    }

    private static void Close(Frame frame, EntityHandle entity, ref Extraction zone, bool timedOut)
    {
        zone.SetState(frame, entity, ExtractionState.Closed);
        frame.Events.ExtractionClosed(entity, zone, timedOut);
    }

    private static bool IsAnybodyLeft(Frame frame, int team)
    {
        foreach (var entity in frame.Each<PlayerLink, PlayerCharacter, Health>())
        {
            if (frame.Ref<PlayerLink>(entity).TeamId != team || frame.Ref<PlayerCharacter>(entity).Extracted) continue;

            // The helicopter waits for a dead character that is about to be revived.
            if (!frame.IsDeadForGood(entity) || Revival.IsAtHand(frame, entity)) return true;
        }

        return false;
    }

    private static bool IsOwnZone(Frame frame, TriggerContact contact) =>
        frame.TryGet(contact.Entity, out Extraction zone) && frame.Has<PlayerCharacter>(contact.Other)
        && frame.TryGet(contact.Other, out PlayerLink link) && link.TeamId == zone.TeamId;
}
