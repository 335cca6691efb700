namespace Draskel.Client.Tests;

public sealed class StoryTriggerTests : PlayedTest
{
    /// <summary>A player who walks through the place is noticed once as he enters and once as he leaves.</summary>
    [Theory]
    [InlineData(2, 0, 0)]
    [InlineData(0, 1, 0)]
    [InlineData(0, 1, 4)]
    public void A_place_of_the_map_notices_the_player(int size, int radius, int height)
    {
        StartRaid();
        Frame(200);
        var (chapters, place) = (new List<int>(), Q.FP.Ref<Transform3D>(Q.Me).Position + new FixedVector3(0, 1, 3));
        GameManager.Instance!.OnStoryIndexSet.Subscribe(null, chapters.Add);
        var volume = new MapDefinition.Volume { Name = "here", At = place, Size = FixedVector3.One * size, Radius = radius, Height = height };
        Add(TriggerAction.TriggerKind.OnVolumeEnter, 1);
        Add(TriggerAction.TriggerKind.OnVolumeExit, 2);
        Input.Keys.Add(Key.W);
        for (var i = 0; i < 300 && chapters.Count < 2; i++) Frame();
        Assert.Equal([1, 2], chapters);

        void Add(TriggerAction.TriggerKind moment, int chapter)
        {
            var action = new TriggerEvent { TypeTrigger = moment, EventStart = [$"Tutorial.SetIndexStory {chapter}"] };
            Scenes.Add(new Node("Place") { LocalPosition = place.ToVector(), Components = { new StoryTrigger { Action = action }, StoryTrigger.Area(volume) } });
        }
    }
}
