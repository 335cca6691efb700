using Draskel.Lockstep;

namespace Draskel.Simulation.Tests;

public sealed class ExtractionTests
{
    [Fact]
    public void A_team_calls_waits_boards_and_is_gone()
    {
        using var raid = new Arena(config => config.PlayerCount = 2);
        raid.Join("ann").Step().Join("bob", player => player.Teammates.Add("ann")).Play(slots: 2);
        var zone = Zone(raid);

        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Single(raid.Raised<EventExtractionTriggered>());
        raid.Step(60);
        Assert.Equal(ExtractionState.READY, raid.Frame.Ref<Extraction>(zone).State);

        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Equal(raid.Character("ann"), Assert.Single(raid.Raised<EventPlayerCommittedExtraction>()).PlayerEntity);
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.Empty(raid.Raised<EventPlayerCommittedExtraction>()); // nobody boards twice

        raid.Send(1, new TriggerExtractionCommand { ExtractionEntity = zone }).Step();
        Assert.False(Assert.Single(raid.Raised<EventExtractionClosed>()).TimedOut);
        Assert.Equal(2, raid.Frame.Heap.List(raid.Frame.Ref<Extraction>(zone).ExtractedPlayers).Count);
    }

    [Fact]
    public void The_helicopter_leaves_without_those_who_are_late()
    {
        using var raid = new Arena();
        raid.Join("ann").Play();
        raid.Send(0, new TriggerExtractionCommand { ExtractionEntity = Zone(raid) }).Step(60 + 119);
        Assert.Equal(ExtractionState.READY, raid.Frame.Ref<Extraction>(Zone(raid)).State);
        raid.Step();
        Assert.True(Assert.Single(raid.Raised<EventExtractionClosed>()).TimedOut);
    }

    private static EntityHandle Zone(Arena raid)
    {
        foreach (var zone in raid.Frame.Each<Extraction>()) return zone;
        return EntityHandle.None;
    }
}
