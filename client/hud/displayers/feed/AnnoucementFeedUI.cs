namespace Draskel.Client;

/// A feed of news, such as kills: entries come and go by themselves, the newest on top.
public class AnnoucementFeedUI : Component
{
    public enum TypeFeedInfo
    {
        killed, InfoBuild, AllyDown, AllyDie, CallExtractEnemy, CallExtractAlly, ExtractEnemy, ExtractAlly, SupplyDrop,
        FalloutINFONormal, FalloutINFOUrgent, KillHimSelf, GoalReached, EnemyDown, KeyCard, AllyLeft,
    }

    /// `template` builds an entry on a rectangle of its own.
    public sealed record FeedInfo(TypeFeedInfo type, Func<AnnoucementFeedDisplayer> template);

    readonly List<AnnoucementFeedDisplayer> _listFeedInfoDisplay = [];

    /// The entity that the news is about, its kind, and the new entry.
    public static Notice<EntityHandle, TypeFeedInfo, AnnoucementFeedDisplayer> OnFeedInfoDisplayed { get; } = new();

    /// If a kind has several rows, the first counts.
    public required FeedInfo[] _listFeedInfo { get; init; }

    /// How long an entry takes to come, and to go.
    public float TimeEffect { get; init; } = .25f;
    public Ease EaseStart { get; init; } = Ease.OutSine;
    public Ease EaseEnd { get; init; } = Ease.InSine;

    /// The oldest first.
    public IReadOnlyList<AnnoucementFeedDisplayer> Entries => _listFeedInfoDisplay;

    public void DisplayFeedInfo(TypeFeedInfo type, string[]? listText, EntityHandle subject = default)
    {
        if (GameManager.Instance?.PlayDataInfo.currentPlayData?.gameMode == GameMode.FTUE) return;
        if (Array.Find(_listFeedInfo, row => row.type == type) is not { } found)
        {
            Log.Error("Feed not found");
            return;
        }
        var entry = found.template();
        Node.Add(entry.Node);
        entry.Node.Index = 0;
        entry.DisplayAnnoucement(listText, this);
        _listFeedInfoDisplay.Add(entry);
        OnFeedInfoDisplayed.Raise(subject, type, entry);
    }

    public void CleanFeedDisplayer()
    {
        foreach (var entry in _listFeedInfoDisplay) entry.Node.Destroy();
        _listFeedInfoDisplay.Clear();
    }

    public void RemoveFeed(AnnoucementFeedDisplayer entry) => _listFeedInfoDisplay.Remove(entry);

    /// Shows a sample, for the page of options.
    public void PlayAnnoucement(TypeFeedInfo type) =>
        DisplayFeedInfo(type, type == TypeFeedInfo.killed ? ["Player1", "Player2"] : ["Test Text bla bla"]);
}

public sealed class KillFeedUI : AnnoucementFeedUI;
