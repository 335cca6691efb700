namespace Draskel.Client.Subjects;

/// What is earned, spent and learnt.
public static class Economy
{
    public static Node[] Managers() =>
    [
        new("Currencies") { new ResourceManager(), new RaidEntry() },
        new("Level") { new LevelManager(), new KillXp() },
        new("Skills") { new SkillTreeManager() },
    ];

    public static UiRect[] Screens() => [SkillTreeScreen.Build(), LevelUPScreen.Build(), DynamicCurrencyDisplayer.Build()];
}
