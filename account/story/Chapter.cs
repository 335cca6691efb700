namespace Draskel.Accounts;

/// <summary>The chapters of the game's story, named after what the player is led to. Saves hold their numbers, which never change:
/// a new one gets the next free number, and its place in <c>Story.Order</c>.</summary>
public enum Chapter
{
    Arrival = 0, Loadout = 1, FirstRaid = 2, Skills = 3, KeyCard = 4, NextMap = 5, NextRaid = 6, Shopping = 7, Over = 8,
}

/// <summary>Marks a parameter that is a chapter's number. Designers write the chapter's name for it: "Ftue.SetIndexStory Skills".</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class ChapterAttribute : Attribute;
