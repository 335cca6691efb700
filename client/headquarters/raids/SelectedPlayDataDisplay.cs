using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The chosen raid in the headquarters, with arrows to the others.</summary>
public sealed class SelectedPlayDataDisplay : Component
{
    private const float Width = 400, Left = 92, Right = 8;

    private readonly Text _nameText = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false };
    private readonly Text _cost = new() { Style = Theme.Caption, Align = Corner.Left };
    private readonly Text _alone = new() { Style = Theme.Body, Align = Corner.Left };
    private readonly Toggle _toggle = new();
    private UiRect _container = null!;

    /// <summary>The player has chosen a raid, by its card or by the arrows. Also raised if only his leader can decide.</summary>
    public static Notice<PlayData> OnChoice { get; } = new();

    /// <summary>How wide a raid's title may be. It has the least room here, behind its number in the list.</summary>
    public static float RoomForTitle => Width - Left - Right - TextMeasure.Width(Theme.Label, "9. ");

    public NotificationDotController NotificationDotController { get; } = new();

    public static UiRect Build()
    {
        var display = new SelectedPlayDataDisplay();
        var badge = new UiRect("New", At.TopRight(-8, -6, 40, 40)) { display.NotificationDotController };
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
                    HudParts.Drawing(static (paint, area) => MapIcon.Draw(paint, area, GameManager.Instance?.PlayDataInfo.CurrentPlayData)),
                },
                new UiRect("Name", At.Full(Left, 10, Right, 40)) { display._nameText },
                new UiRect("Cost", At.Full(Left, 48, Right, 8)) { display._cost },
                badge,
            },
            new UiRect("Alone", At.TopRight(-128, 44, 256, 64))
            {
                new Plate(PlateStyle.Glass),
                new UiRect("Words", At.Full(18, 0, 100, 0)) { display._alone },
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
        if (choice.SoloPlay == _toggle.On) return;
        if (!MayChange("Only the leader can change the solo mode"))
        {
            _toggle.On = choice.SoloPlay;
            return;
        }
        choice.SoloPlay = _toggle.On;
        SocialManager.Instance!.Choice.SelectRaid(GameManager.Instance.PlayData.RaidId);
    }

    public void OnRaidSelected()
    {
        var manager = GameManager.Instance;
        _container.Active = manager?.PlayDataInfo.CurrentPlayData is { RaidId: not PlayData.Intro };
        if (!_container.Active) return;
        var current = manager!.PlayData;
        _toggle.On = manager.PlayDataInfo.SoloPlay;
        _nameText.Value = RaidCard.NameOf(current);
        ShowCost();

        // Once a raid was chosen, it is no longer marked as new.
        if (!manager.IsCurrentWorldLocked()) manager.UpdateHasSeenNewWorld(current.RaidId);
        ShowNews();
    }

    /// <summary>Chooses a raid for the whole squad, if the player leads it.</summary>
    public static void Choose(PlayData raid)
    {
        OnChoice.Raise(raid);
        if (MayChange("Only the leader can change the map")) SocialManager.Instance!.Choice.SelectRaid(raid.RaidId);
    }

    protected override void OnCreated()
    {
        ResourceManager.OnAmountChanged.Subscribe(this, (_, _, _) => ShowCost());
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
    private void FollowSquad()
    {
        _alone.Value = SocialManager.Instance is { Squad.Members.Count: > 1 } ? "Squad only" : "Play alone";
        ShowCost();
    }

    /// <summary>Marks the list while it has a newly unlocked raid at which the player hasn't looked yet.</summary>
    private void ShowNews() => NotificationDotController.NotificationCount = GameManager.Instance?.HasNewWorld() == true ? 1 : 0;

    /// <summary>Shows what the raid costs, or what unlocks it. The leader pays for all members, and can take them to raids that are locked for them.</summary>
    private void ShowCost()
    {
        if (GameManager.Instance is not { PlayDataInfo.CurrentPlayData: { } current } game) _cost.Value = "";
        else if (SocialManager.Instance is { Squad.IsLeader: false } && current.Cost > 0) _cost.Value = "Your leader pays";
        else if (SocialManager.Instance is { Squad.IsLeader: true } && game.IsCurrentWorldLocked())
            _cost.Value = RaidCard.NeedOf(current).Color(Theme.TooDear.ToHexadecimal());
        else _cost.Value = RaidCard.EntryOf(current);
    }

    /// <summary>Replaces the chosen raid when the player no longer has another player as his leader, if only that leader could choose this raid. A newcomer's
    /// first raid is replaced, too: it is offered to him again when he sets out.</summary>
    private static void LeaveOthersRaid(bool comesHome = false)
    {
        if (GameManager.Instance is not { CurrentState: GameManager.State.Lobby } game) return;
        if (SocialManager.Instance is not { Squad.IsLeader: true } social) return;
        if (!comesHome && social.Matchmaking.IsInMatchOrFakeMatch) return;
        var raids = game.PlayDataInfo;

        // A raid that isn't in the list is replaced only if a leader chose it. One that a tester has chosen stays.
        var isFoundNowhere = social.Choice.HasLeaderChosen && !raids.AvailablePlayData.Contains(raids.CurrentPlayData);
        if (isFoundNowhere || game.IsCurrentWorldLocked() || raids.IsForNewcomers) social.Choice.SelectRaid(game.FurthestWorld);
    }

    private static bool MayChange(string refusal)
    {
        if (SocialManager.Instance!.Squad.IsLeader) return true;
        UIManager.Toast(refusal, ToastKind.Refused);
        return false;
    }

    /// <summary>Chooses the next or the previous raid; after the last one comes the first. From a raid that isn't in the list, it goes to the nearest end.</summary>
    private void Step(int by)
    {
        var worlds = GameManager.Instance!.PlayDataInfo;
        var all = worlds.AvailablePlayData;
        var place = Array.IndexOf(worlds.AvailablePlayData, worlds.CurrentPlayData);
        if (place >= 0) place = (place + by + all.Length) % all.Length;
        else place = by > 0 ? 0 : all.Length - 1;
        Choose(all[place]);
    }
}
