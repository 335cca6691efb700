namespace Draskel.Client;

/// <summary>A feed of news, such as kills: entries come and go by themselves, the newest on top.</summary>
public class AnnouncementFeedUI : Component
{
    public enum TypeFeedInfo
    {
        Killed, InfoBuild, AllyDown, AllyDie, CallExtractEnemy, CallExtractAlly, ExtractEnemy, ExtractAlly, SupplyDrop,
        FalloutINFONormal, FalloutINFOUrgent, KillHimSelf, GoalReached, EnemyDown, KeyCard, AllyLeft,
    }

    /// <summary>A kind of news and how its entries are built. <c>Template</c> builds an entry on a rectangle of its own.</summary>
    public sealed record FeedInfo(TypeFeedInfo Type, Func<AnnouncementFeedDisplayer> Template);

    private readonly List<AnnouncementFeedDisplayer> _listFeedInfoDisplay = [];

    /// <summary>Raised with each new entry: the entity that the news is about, the kind of news, and the entry.</summary>
    public static Notice<EntityHandle, TypeFeedInfo, AnnouncementFeedDisplayer> OnFeedInfoDisplayed { get; } = new();

    /// <summary>How each kind of news is shown. If a kind has several rows, the first one counts.</summary>
    public required FeedInfo[] ListFeedInfo { get; init; }

    /// <summary>How long an entry takes to come, and to go.</summary>
    public float TimeEffect { get; init; } = .25f;
    public Ease EaseStart { get; init; } = Ease.OutSine;
    public Ease EaseEnd { get; init; } = Ease.InSine;

    /// <summary>The entries that are visible now, the oldest first.</summary>
    public IReadOnlyList<AnnouncementFeedDisplayer> Entries => _listFeedInfoDisplay;

    public void DisplayFeedInfo(TypeFeedInfo type, string[]? listText, EntityHandle subject = default)
    {
        if (GameManager.Instance?.PlayDataInfo.CurrentPlayData?.GameMode == GameMode.FTUE) return;

        // Once the raid is over for the player, his result covers the news: he would only hear it.
        if (RaidEndManager.Instance is { IsOver: true }) return;
        if (Array.Find(ListFeedInfo, row => row.Type == type) is not { } found)
        {
            Log.Error("Feed not found");
            return;
        }
        var entry = found.Template();
        Node.Add(entry.Node);
        entry.Node.Index = 0;
        entry.DisplayAnnouncement(listText, this);
        _listFeedInfoDisplay.Add(entry);
        OnFeedInfoDisplayed.Raise(subject, type, entry);
    }

    public void CleanFeedDisplayer()
    {
        foreach (var entry in _listFeedInfoDisplay) entry.Node.Destroy();
        _listFeedInfoDisplay.Clear();
    }

    public void RemoveFeed(AnnouncementFeedDisplayer entry) => _listFeedInfoDisplay.Remove(entry);

    /// <summary>Shows an entry with sample words, for the testers' options.</summary>
    public void PlayAnnouncement(TypeFeedInfo type) =>
        DisplayFeedInfo(type, type == TypeFeedInfo.Killed ? ["Player1", "Player2"] : ["Test Text bla bla"]);
}

public sealed class KillFeedUI : AnnouncementFeedUI;
