namespace Draskel.Accounts.Tests;

public class StoryCallTests
{
    [Theory]
    [InlineData("Tutorial.SetIndexStory 2", 0, 2)]
    [InlineData("@0.5 Ftue.SetIndexStory Skills", .5f, 3)]
    [InlineData("Tutorial.AllowedSave false", 0, false)]
    [InlineData("@1 Tutorial.FocusScoreStreak 1.5", 1, 1.5f)]
    [InlineData("Tutorial.ShowTipTutorial Move: W A S D", 0, "Move: W A S D")]
    [InlineData("Tutorial.SpawnSupplyDrop DropPoint", 0, "DropPoint")]
    [InlineData("Gates.ActivateCollider true", 0, true)]
    [InlineData("Gates.Open yard", 0, "yard")]
    public void Content_says_when_what_happens_and_with_what(string text, float delay, object argument)
    {
        var call = StoryCall.Read(text, GameData.Assets);

        // The argument is compared as an object, so its type counts: 2 has to be an int and 1.5 a
        // float. A chapter may be given by name, and Skills becomes 3. Without @, the delay is 0.
        Assert.Equal((delay, argument), (call.Delay, Assert.Single(call.Arguments)));
    }

    [Theory]
    [InlineData("SetIndexStory 2", "it has to begin with")]
    [InlineData("Tutorial.SetIndexSory 2", "Did you mean \"SetIndexStory\"?")]
    [InlineData("Tutorial.SetIndexStory Skils", "Did you mean \"Skills\"?")]
    [InlineData("Tutorial.SetIndexStory", "there is no chapter")]
    [InlineData("Tutorial.ForceSave now", "takes nothing")]
    [InlineData("Tutorial.SetRaid dessert", "Did you mean \"desert\"?")]
    [InlineData("Tutorial.SpawnSupplyDrop Nowhere", "there is no at \"Nowhere\"")]
    [InlineData("Tutorial.FocusBuilding HQ_Shopp", "has to be the name of BuildingData")]
    [InlineData("@soon Tutorial.ForceSave", "after @ come seconds")]
    public void A_call_that_cannot_be_made_is_told_with_its_cure(string text, string cure)
    {
        Assert.False(StoryCall.TryRead(text, GameData.Assets, out _, out var problem));
        // Only the helpful part of the message is compared, so the rest of its wording may change.
        Assert.Contains(cure, problem);
    }
}
