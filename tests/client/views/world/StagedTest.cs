namespace Draskel.Client.Tests;

/// <summary>A real raid with nothing in it but the local player and the exits. He stands in the middle of open ground.</summary>
public abstract class StagedTest : PlayedTest
{
    protected StagedTest()
    {
        Robot.SkipLessons();
        StartRaid(TestRaidSetup.Mode);
        Seconds(4);
        Stage = new();
        Seconds(.5f);
    }

    protected TestRaidSetup Stage { get; }

    /// <summary>What the contextual button offers. Empty: it is hidden.</summary>
    protected static string Offer => InteractionPrompts.Instance!.ContextualActionButton is { IsShown: true } button
        ? $"{button.ActionText} {button.ContextText}".Trim()
        : "";

    protected static float Xp(string line) =>
        LevelManager.Instance!.GetXPBonus().Where(bonus => bonus.IdBonus == line).Sum(bonus => bonus.Xp);

    protected static Node NodeOf(EntityHandle entity) => EntityViews.Find(entity)!.Node;

    protected static bool Plays(Node node, EffectLook look) =>
        node.AllInChildren<ParticleEffect>().Any(effect => effect.Look == look && effect.IsPlaying);

    protected static bool Flashes(Node node) => node.InChildren<Flickerer>() is { } flickerer
        && flickerer.MaterialController.GetRenderers()[0].SharedMaterials[0] == flickerer.FlickerMaterial;

    protected void Seconds(float seconds) => Frame((int)MathF.Round(seconds * 60), 1f / 60);

    /// <summary>Puts an entity there, and returns once it has a view.</summary>
    protected EntityHandle Put(string prototype, float x, float z, params string[] items)
    {
        var entity = Stage.Put(prototype, x, z, items);
        Frame(2);
        return entity;
    }

    /// <summary>The ticks in which <c>notice</c> is raised from now on.</summary>
    protected List<int> Count(Notice notice)
    {
        var times = new List<int>();
        notice.Subscribe(Q.Game, () => times.Add(Q.FV.Number));
        return times;
    }
}
