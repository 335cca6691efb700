using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The chosen raid in the headquarters, with arrows to the others.</summary>
public sealed class SelectedPlayDataDisplay : Component
{
    const float Width = 400, Left = 92, Right = 8;

    readonly Text _nameText = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false };
    readonly Text cost = new() { Style = Theme.Caption, Align = Corner.Left };
    readonly Text alone = new() { Style = Theme.Body, Align = Corner.Left };
    readonly Toggle _toggle = new();
    UiRect _container = null!;

    /// <summary>The player has chosen a raid, by its card or by the arrows. Also raised if only his leader can decide.</summary>
    public static Notice<PlayData> OnChoice { get; } = new();

    /// <summary>How wide a raid's title may be. It has the least room here, behind its number in the list.</summary>
    public static float RoomForTitle => Width - Left - Right - TextMeasure.Width(Theme.Label, "9. ");

    public NotificationDotController _notificationDotController { get; } = new();

    public static UiRect Build()
    {
        var display = new SelectedPlayDataDisplay();
        var badge = new UiRect("New", At.TopRight(-8, -6, 40, 40)) { display._notificationDotController };
        badge.Active = false;
        var list = new JuicyButton { Style = ButtonStyle.Tool, Clicked = { display.DisplayAllRaid } };
        var next = new JuicyButton { Icon = Icon.ChevronRight, Style = ButtonStyle.Tool, Clicked = { display.Next } };
        var previous = new JuicyButton { Icon = Icon.ChevronLeft, Style = ButtonStyle.Tool, Clicked = { display.Previous } };
        display._container = new UiRect("Raid", At.Full())
        {
            new UiRect("Previous", At.TopLeft(32, 44, 64, 64)) { previous },
            new UiRect("Next", At.TopLeft(104, 44, 64, 64)) { next },
            new UiRect("List", At.Full())
            {
                list,
                new UiRect("Map", At.Left(44, 0, 64, 64))
                {
                    HudParts.Drawing(static (paint, area) => MapIcon.Draw(paint, area, GameManager.Instance?.PlayDataInfo.currentPlayData)),
                },
                new UiRect("Name", At.Full(Left, 10, Right, 40)) { display._nameText },
                new UiRect("Cost", At.Full(Left, 48, Right, 8)) { display.cost },
                badge,
            },
            new UiRect("Alone", At.TopRight(-128, 44, 256, 64))
            {
                new Plate(Ground.Glass),
                new UiRect("Words", At.Full(18, 0, 100, 0)) { display.alone },
                new UiRect("Switch", At.Full(0, 0, 8, 0)) { display._toggle },
            },
        };
        display._toggle.Changed.Subscribe(display, _ => display.ToggleSoloPlay());
        return new UiRect("Chosen raid", At.BottomRight(-240, 240, Width, 90)) { display, display._container };
    }

    public void Next() => Step(1);
    public void Previous() => Step(-1);
    public void DisplayAllRaid() => HUDManager.Instance!.DisplayRaidSelection();

    public void ToggleSoloPlay()
    {
        // Does nothing if the switch was only set to the present value: it raises `Changed` then, too.
        var choice = GameManager.Instance!.PlayDataInfo;
        if (choice.soloPlay == _toggle.On) return;
        if (!MayChange("Only the leader can change the solo mode"))
        {
            _toggle.On = choice.soloPlay;
            return;
        }
        choice.soloPlay = _toggle.On;
        SocialManager.Instance!.Choice.SelectRaid(GameManager.Instance.PlayData.id);
    }

    public void OnRaidSelected()
    {
        var manager = GameManager.Instance;
        _container.Active = manager?.PlayDataInfo.currentPlayData is { id: not PlayData.Intro };
        if (!_container.Active) return;
        var current = manager!.PlayData;
        _toggle.On = manager.PlayDataInfo.soloPlay;
        _nameText.Value = RaidCard.NameOf(current);
        ShowCost();

        // Once a raid was chosen, it is no longer marked as new.
        if (!manager.IsCurrentWorldLocked()) manager.UpdateHasSeenNewWorld(current.id);
        ShowNews();
    }

    /// <summary>Chooses a raid for the whole squad, if the player leads it.</summary>
    public static void Choose(PlayData raid)
    {
        OnChoice.Raise(raid);
        if (MayChange("Only the leader can change the map")) SocialManager.Instance!.Choice.SelectRaid(raid.id);
    }

    protected override void OnCreated()
    {
        ResourceManager.onAmountChanged.Subscribe(this, (_, _, _) => ShowCost());
        SocialManager.Notices.OnSquadCreated.Subscribe(this, static _ => LeaveOthersRaid());
        SocialManager.Notices.OnNewLeader.Subscribe(this, static _ => LeaveOthersRaid());

        // The player may just have come home from a match. `Matchmaking` may still know this match, but for him it is over. `comesHome` says so, and another
        // raid can be chosen.
        GameManager.OnStateChange.Subscribe(this, _ =>
        {
            LeaveOthersRaid(comesHome: true);
            ShowNews();
        });
    }

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnRaidSelected.Subscribe(UntilDisabled, OnRaidSelected);
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, FollowSquad);
        OnRaidSelected();
        FollowSquad();
    }

    /// <summary>Updates the text beside the switch for playing alone. A squad always sets out together, so for a squad the switch means a raid without other
    /// squads.</summary>
    void FollowSquad()
    {
        alone.Value = SocialManager.Instance is { Squad.Members.Count: > 1 } ? "Squad only" : "Play alone";
        ShowCost();
    }

    /// <summary>Marks the list while it has a newly unlocked raid at which the player hasn't looked yet.</summary>
    void ShowNews() => _notificationDotController.notificationCount = GameManager.Instance?.HasNewWorld() == true ? 1 : 0;

    /// <summary>Shows what the raid costs, or what unlocks it. The leader pays for all members, and can take them to raids that are locked for them.</summary>
    void ShowCost()
    {
        if (GameManager.Instance is not { PlayDataInfo.currentPlayData: { } current } game) cost.Value = "";
        else if (SocialManager.Instance is { Squad.IsLeader: false } && current.cost > 0) cost.Value = "Your leader pays";
        else if (SocialManager.Instance is { Squad.IsLeader: true } && game.IsCurrentWorldLocked())
            cost.Value = RaidCard.NeedOf(current).Color(Theme.TooDear.ToHexadecimal());
        else cost.Value = RaidCard.EntryOf(current);
    }

    /// <summary>Replaces the chosen raid when the player no longer has another player as his leader, if only that leader could choose this raid. A newcomer's
    /// first raid is replaced, too: it is offered to him again when he sets out.</summary>
    static void LeaveOthersRaid(bool comesHome = false)
    {
        if (GameManager.Instance is not { currentState: GameManager.State.Lobby } game) return;
        if (SocialManager.Instance is not { Squad.IsLeader: true } social) return;
        if (!comesHome && social.Matchmaking.IsInMatchOrFakeMatch) return;
        var raids = game.PlayDataInfo;

        // A raid that isn't in the list is replaced only if a leader chose it. One that a tester has chosen stays.
        var isFoundNowhere = social.Choice.HasLeaderChosen && !raids.availablePlayDatas.Contains(raids.currentPlayData);
        if (isFoundNowhere || game.IsCurrentWorldLocked() || raids.IsForNewcomers) social.Choice.SelectRaid(game.FurthestWorld);
    }

    static bool MayChange(string refusal)
    {
        if (SocialManager.Instance!.Squad.IsLeader) return true;
        UIManager.Toast(refusal, ToastKind.Refused);
        return false;
    }

    /// <summary>Chooses the next or the previous raid; after the last one comes the first. From a raid that isn't in the list, it goes to the nearest end.</summary>
    void Step(int by)
    {
        var worlds = GameManager.Instance!.PlayDataInfo;
        var all = worlds.availablePlayDatas;
        var place = Array.IndexOf(worlds.availablePlayDatas, worlds.currentPlayData);
        if (place >= 0) place = (place + by + all.Length) % all.Length;
        else place = by > 0 ? 0 : all.Length - 1;
        Choose(all[place]);
    }
}
