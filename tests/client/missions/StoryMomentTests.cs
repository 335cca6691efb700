using static Draskel.Accounts.TriggerAction;

namespace Draskel.Client.Tests;

public sealed class StoryMomentTests : MenuTest
{
    /// <summary><c>times</c>: how often the action runs by itself. The place to which it belongs is created, and then switched off and on again
    /// twice.</summary>
    [Theory]
    [InlineData(TriggerKind.OnStart, false, 1)]
    [InlineData(TriggerKind.OnActivation, false, 3)]
    [InlineData(TriggerKind.OnActivation, true, 1)]
    [InlineData(TriggerKind.OnUpdate, false, 1)]   // until it has happened
    [InlineData(TriggerKind.OnManualCheck, false, 0)]
    public void Things_happen_at_their_moment(TriggerKind moment, bool isOneTime, int times)
    {
        var happened = Count(new() { TypeTrigger = moment, IsOneTime = isOneTime, EventStart = ["Tutorial.SetIndexStory 1"] }, out var place);
        Frame(100);
        for (var i = 0; i < 2; i++)
        {
            place.Active = false;
            place.Active = true;
            Frame(100);
        }
        Assert.Equal(times, happened.Count);
    }

    /// <summary>A requirement that isn't met at first may be met later, also for an action that runs only once.</summary>
    [Fact]
    public void Requirements_are_asked_again_each_time()
    {
        var requirement = new RequirementProgressStory { CompareData = new() { Value = (Chapter)4 } };
        var happened = Count(new() { IsOneTime = true, Requirements = [requirement], EventStart = ["Tutorial.SetIndexStory 4"] }, out var place);
        var trigger = place.Get<StoryTrigger>()!;
        trigger.CheckIfCanAction();
        Assert.Empty(happened);
        GameManager.Instance!.SetStoryIndex(4);
        happened.Clear();
        trigger.CheckIfCanAction();
        trigger.CheckIfCanAction();
        Assert.Equal([4], happened);
    }

    private static List<int> Count(TriggerEvent action, out Node place)
    {
        List<int> happened = [];
        GameManager.Instance!.OnStoryIndexSet.Subscribe(null, happened.Add);
        Scenes.Add(place = new Node("Place") { new StoryTrigger { Action = action } });
        return happened;
    }
}
