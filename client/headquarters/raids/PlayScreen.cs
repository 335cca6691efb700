/*
 * Shows the player's rating and a single raid card in one panel. Build assembles the screen;
 * OnShow subscribes to the notices and fills in rating and raid, and a change of rating fills them
 * in again. The screen hides when a raid is selected, when the player joins a squad that someone
 * else leads or when the game state becomes Game, and OnHide ends the subscriptions.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Offers the hardest raid that the player's rating allows.</summary>
public sealed class PlayScreen : UIScreen
{
    private readonly Text _rating = new() { Style = Theme.Label, Align = Corner.Right };
    private RaidCard _raidCard = null!;

    /// <summary>Null: all raids on offer.</summary>
    public PlayData[]? PlayData { get; init; }
    public override bool CanClose => true;

    public static UiRect Build(PlayData[]? playData = null)
    {
        // Declared before the panel because the panel's closing action captures this variable,
        // while the screen in turn needs the finished panel as its content. The action reads the
        // variable only when it runs, after the assignment below.
        PlayScreen screen = null!;
        var panel = Panels.Titled("Ranked", RaidCard.Width + 2 * Panels.Margin, 572, () => screen.Hide());
        screen = new()
        {
            PlayData = playData, Content = panel, Overlay = new(), AnimationType = Animation.Slide,
            CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var label = new Text { Value = "Your rating", Style = Theme.Body, Align = Corner.Left };
        panel.Add(new UiRect("Rating", At.Top(0, -Panels.Top - 32, RaidCard.Width, 64))
        {
            new Plate(PlateStyle.Field),
            new UiRect(At.Left(40, 0, 32, 32)) { new Image { Sprite = Sprite.Of(Icon.Trophy), Color = Theme.Gold } },
            new UiRect(At.Full(76, 0, 24, 0)) { label, screen._rating },
        });
        var card = RaidCard.Build("Card", out screen._raidCard);
        card.Place(At.Bottom(0, Panels.Margin + RaidCard.Height / 2, RaidCard.Width, RaidCard.Height));
        panel.Add(card);
        return Frame("Ranked", screen);
    }

    public override void OnShow()
    {
        Tracking.TrackEvent("SCREEN_Raid_Select_Displayed");
        SocialManager.Notices.OnELOChanged.Subscribe(this, Update);
        SocialManager.Notices.OnSquadJoined.Subscribe(this, OnSquadJoined);
        RaidCard.OnRaidSelected.Subscribe(this, SelectRaid);
        GameManager.OnStateChange.Subscribe(this, Leave);
        // Rating changes aren't heard while the screen is hidden, so each showing reads the rating
        // and the offers anew.
        UpdateAvailablePlayData();
    }

    public override void OnHide()
    {
        SocialManager.Notices.OnELOChanged.Unsubscribe(Update);
        SocialManager.Notices.OnSquadJoined.Unsubscribe(OnSquadJoined);
        RaidCard.OnRaidSelected.Unsubscribe(SelectRaid);
        GameManager.OnStateChange.Unsubscribe(Leave);
    }

    public void UpdateAvailablePlayData()
    {
        var elo = SocialManager.Instance!.Rating.Elo;
        _rating.Value = $"{elo:N0}";

        // Offers the raid with the highest rating that the player has reached. If several raids need the same rating, it is the last of them.
        var offered = PlayData ?? GameManager.Instance!.PlayDataInfo.AvailablePlayData;
        // With minimums of 0, 500 and 1000, a rating of 999 gets the raid for 500, and a rating of
        // exactly 1000 gets the last one. Ties keep their order in the offer because OrderBy is
        // stable.
        var best = offered.OrderBy(playData => playData.MinimumElo).LastOrDefault(playData => playData.MinimumElo <= elo);
        // If the rating reaches no minimum or nothing is on offer, the card is left as it was.
        if (best != null) _raidCard.SetRaid(best);
    }

    private void SelectRaid(PlayData playData)
    {
        SelectedPlayDataDisplay.Choose(playData);
        Hide();
    }

    /// <summary>Closes the screen when the player joins another player's squad: there, the leader chooses the raid.</summary>
    private void OnSquadJoined(Online.Party squad)
    {
        // A squad that the player leads himself leaves the screen open, since the choice is still
        // his.
        if (squad.Leader.UserId != SocialManager.Instance!.Account.Id) Hide();
    }

    /// <summary>
    /// Only adapts the notice's signature: the rating is read again from SocialManager, not taken
    /// from the arguments.
    /// </summary>
    private void Update(int before, int after) => UpdateAvailablePlayData();

    private void Leave(GameManager.State state)
    {
        if (state == GameManager.State.Game) Hide();
    }
}
