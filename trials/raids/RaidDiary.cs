using Draskel.Trials.Agents;
using Draskel.Lockstep;
using Draskel.Simulation;
using Behaviour = Draskel.Lockstep.Behaviour<Draskel.Simulation.HFSMAgent>;

namespace Draskel.Trials.Raids;

/// <summary>Describes a raid's events in words: who fell to whom, who was helped, what was opened and who got away.</summary>
public static class RaidDiary
{
    /// <summary>Describes one event. Null: it isn't worth a line.</summary>
    public static string? Describe(Frame frame, EventBase raised)
    {
        var line = raised switch
        {
            EventLastStandStarted fall =>
                $"{Who(fall.Source)} goes down, hit by {Who(frame.Ref<PlayerCharacter>(fall.Source).LastDamageSource)}",
            EventKilled death when frame.Has<PlayerCharacter>(death.Character) => $"{Who(death.Character)} dies by {Who(death.Killer)}",
            EventRecoverAlly help => $"{Who(help.Source)} has helped a mate up",
            EventContainerOpened box => $"box #{box.Container.Index} is opened, {ItemsIn(box.Container)} items",
            EventContainerEmpty box => $"box #{box.Container.Index} is empty",
            EventExtractionChangedState { State: ExtractionState.Waiting } exit =>
                $"the way out of team {TeamOf(exit.ExtractionEntity)} is open",
            EventExtractionTriggered call => $"{Who(call.PlayerEntity)} calls the helicopter",
            EventExtractionReady exit => $"the helicopter of team {TeamOf(exit.ExtractionEntity)} is there",
            EventPlayerCommittedExtraction left => $"{Who(left.PlayerEntity)} leaves",
            _ => null,
        };
        return line == null ? null : $"{frame.Number / frame.UpdateRate,4} s  {line}";

        string Who(EntityHandle entity) => frame.TryGet(entity, out PlayerLink link)
            ? $"{link.Username} #{entity.Index} of team {link.TeamId} ({Behaviour.StateName(frame, entity)})"
            : $"{AgentWatch.KindOf(frame, entity)} #{entity.Index}";
        int TeamOf(EntityHandle exit) => frame.Ref<Extraction>(exit).TeamId;
        int ItemsIn(EntityHandle box) => frame.Has<Inventory>(box) ? frame.Heap.List(frame.Ref<Inventory>(box).InventoryItems).Count : 0;
    }
}
