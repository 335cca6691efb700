using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Offers the hardest raid that the player's rating allows.</summary>
public sealed class PlayScreen : UIScreen
{
    readonly Text rating = new() { Style = Theme.Label, Align = Corner.Right };
    RaidCard raidCard = null!;

    /// <summary>Null: all raids on offer.</summary>
    public PlayData[]? playDatas { get; init; }
    public override bool CanClose => true;

    public static UiRect Build(PlayData[]? playDatas = null)
    {
        PlayScreen screen = null!;
        var panel = Panels.Titled("Ranked", RaidCard.Width + 2 * Panels.Margin, 572, () => screen.Hide());
        screen = new()
        {
            playDatas = playDatas, _content = panel, _overlay = new(), AnimationType = Animation.Slide,
            CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var label = new Text { Value = "Your rating", Style = Theme.Body, Align = Corner.Left };
        panel.Add(new UiRect("Rating", At.Top(0, -Panels.Top - 32, RaidCard.Width, 64))
        {
            new Plate(Ground.Field),
            new UiRect(At.Left(40, 0, 32, 32)) { new Image { Sprite = Sprite.Of(Icon.Trophy), Color = Theme.Gold } },
            new UiRect(At.Full(76, 0, 24, 0)) { label, screen.rating },
        });
        var card = RaidCard.Build("Card", out screen.raidCard);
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
        UpdateAvailablePlayDatas();
    }

    public override void OnHide()
    {
        SocialManager.Notices.OnELOChanged.Unsubscribe(Update);
        SocialManager.Notices.OnSquadJoined.Unsubscribe(OnSquadJoined);
        RaidCard.OnRaidSelected.Unsubscribe(SelectRaid);
        GameManager.OnStateChange.Unsubscribe(Leave);
    }

    public void UpdateAvailablePlayDatas()
    {
        var elo = SocialManager.Instance!.Rating.Elo;
        rating.Value = $"{elo:N0}";

        // Offers the raid with the highest rating that the player has reached. If several raids need the same rating, it is the last of them.
        var offered = playDatas ?? GameManager.Instance!.PlayDataInfo.availablePlayDatas;
        var best = offered.OrderBy(playData => playData.minimumElo).LastOrDefault(playData => playData.minimumElo <= elo);
        if (best != null) raidCard.SetRaid(best);
    }

    void SelectRaid(PlayData playData)
    {
        SelectedPlayDataDisplay.Choose(playData);
        Hide();
    }

    /// <summary>Closes the screen when the player joins another player's squad: there, the leader chooses the raid.</summary>
    void OnSquadJoined(Online.Party squad)
    {
        if (squad.Leader.UserId != SocialManager.Instance!.Account.Id) Hide();
    }

    void Update(int before, int after) => UpdateAvailablePlayDatas();

    void Leave(GameManager.State state)
    {
        if (state == GameManager.State.Game) Hide();
    }
}
