using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Covers the way into a raid, and shows which raid it is, who comes along, and how long the search takes.</summary>
public sealed class MatchIntroScreen : UIScreen
{
    /// <summary>How wide a modifier's name and its description may be: each has one line.</summary>
    public const float RoomForModifier = 860;

    /// <summary>How long a raid may load before the screen says for whom it waits.</summary>
    private const float SecondsOfCalm = 5;

    private const float BannerHidden = 600, BannerSeconds = .3f, Disc = 92, Ring = 34, Place = 30, PlaceStep = 76;

    /// <summary>How far the figures stand from the stage's middle, in its units: <c>Aside</c> for each of two figures, <c>AloneAside</c> for a single one.
    /// <c>WordsAside</c>: how far the text moves to make room for a single figure.</summary>
    private const float Aside = 1.9f, AloneAside = 1.05f, WordsAside = 330;

    private readonly Text _matchTitle = Line(Theme.Display, Theme.Text), _timeSpentText = Line(Theme.Label, Theme.Text);
    private readonly Text _estimatedTimeText = Line(Theme.Caption, Muted), _matchGoal = Line(Theme.Body, Theme.Text);
    private readonly Text _matchPlayers = Line(Theme.Label, Theme.Text);
    private readonly Text _gameModifierNameText = Line(Theme.Title, Theme.Gold), _gameModifierDescriptionText = Line(Theme.Body, Theme.Text);
    private readonly RawImage _yard = new() { Covers = true }, _picture = new() { HitTarget = false };
    private readonly UiRect _words = new("Words", At.Full());
    private readonly UiRect _cancelButton = new("Cancel", At.Bottom(0, 145, 300, 72)), _leaveButton = new("Leave", At.Bottom(0, 145, 300, 72));
    private readonly UiRect _gameModifierBanner = new("Modifier", At.Top(0, 0, 900, 120));

    private FigureStage? _stage;
    private float[] _figures = [];
    private float _seconds;
    private double _foundAt;
    private int _secondRandomMatchmaking, _places, _squad, _team;
    private bool _hasFoundMatch;

    public override bool CanClose => true;
    public override bool TakesStage => true;

    /// <summary>False in a raid: its world must have been drawn once before it is shown. Otherwise, the raid would begin with a stutter.</summary>
    public override bool HidesWorld => !GameManager.IsInRaid;

    /// <summary>Whether the game still searches for players from outside the squad.</summary>
    private bool IsSearching => !_hasFoundMatch && _places > _squad;

    private static Color Muted => Theme.Muted.Lighter(.2f);

    /// <summary>The squad plays without opponents from outside.</summary>
    private static bool IsSquadAlone => GameManager.Instance!.PlayDataInfo.SoloPlay;

    /// <summary>The player is on his way into the raid, and can't cancel it any more.</summary>
    private static bool HasSetOut => SocialManager.Instance is { Matchmaking.IsInMatchOrFakeMatch: true, Matchmaking.CanStay: false };

    public static UiRect Build()
    {
        var screen = new MatchIntroScreen
        {
            Content = new("Match intro", At.Full()), FillsWindow = true, AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        screen._cancelButton.Add(new JuicyButton { Caption = "Cancel", Style = ButtonStyle.Second, Key = Key.Escape, Clicked = { screen.CancelMatchmaking } });
        screen._leaveButton.Add(new JuicyButton { Caption = "Leave", Style = ButtonStyle.Second, Key = Key.Escape, Clicked = { Leave } });
        screen._gameModifierBanner.Add(new Plate(PlateStyle.Glass) { HitTarget = false });
        screen._gameModifierBanner.Add(new UiRect("Name", At.Top(0, -38, RoomForModifier, 50)) { screen._gameModifierNameText });
        screen._gameModifierBanner.Add(new UiRect("What it does", At.Bottom(0, 32, RoomForModifier, 40)) { screen._gameModifierDescriptionText });
        screen._words.Add(
        [
            new UiRect("Search", At.Top(0, -360, 10, 10)) { HudParts.Drawing(screen.PaintSearch) },
            new UiRect("Title", At.Top(0, -620, 1200, 90)) { screen._matchTitle },
            new UiRect("Time", At.Top(0, -690, 600, 44)) { screen._timeSpentText },
            new UiRect("Estimate", At.Top(0, -732, 600, 36)) { screen._estimatedTimeText },
            new UiRect("Places", At.Top(0, -800, 10, 10)) { HudParts.Drawing(screen.PaintPlaces) },
            new UiRect("Players", At.Top(0, -864, 600, 44)) { screen._matchPlayers }, screen._cancelButton, screen._leaveButton,
        ]);
        screen.Content.Add(
        [
            new UiRect("Yard", At.Full()) { screen._yard, HudParts.Drawing(screen.PaintEvening) },
            new UiRect("Squad", At.Full()) { screen._picture },
            screen._words, new UiRect("Goal", At.Bottom(0, 56, 1200, 44)) { screen._matchGoal }, screen._gameModifierBanner,
        ]);
        return Frame("Match intro", screen);
    }

    public override void OnShow()
    {
        SimulationEvents.Subscribe<EventOnGameStart>(UntilDisabled, _ => Hide());
        SimulationEvents.Subscribe<EventMapDataReceived>(UntilDisabled, _ => OnMapDataReceived());
        SocialManager.Notices.OnMatchmakerFound.Subscribe(UntilDisabled, _ => OnMatchmakerFound());
        GameManager.OnRunningRaidEntered.Subscribe(UntilDisabled, Hide);
        GameManager.OnStateChange.Subscribe(UntilDisabled, state =>
        {
            // The raid was called off before it began.
            if (state == GameManager.State.Lobby) Hide();
        });
        _hasFoundMatch = false;
        _seconds = 0;
        _secondRandomMatchmaking = Engine.ClientRandom.Next(SocialManager.MaxTimeToFindMatch - 1, SocialManager.MaxTimeToFindMatch + 1);
        _yard.Texture = FilmOfWindow();
        Describe(GameManager.Instance!.PlayData);
        TellTime();
        Pose();
        FilmYard();

        // Shows the "Cancel" button only if the player can still stay at home.
        DisplayCancelRaid(SocialManager.Instance is { Matchmaking.CanStay: true });
        _leaveButton.Active = false;
        _gameModifierNameText.Value = "";
        _gameModifierDescriptionText.Value = "";
        _gameModifierBanner.Anchored = new(0, BannerHidden);
        _gameModifierBanner.Active = false;
    }

    public override void OnHide()
    {
        _stage?.Dispose();
        _stage = null;
        _yard.Texture?.Dispose();
        _yard.Texture = null;
    }

    /// <summary>Hides the button at once, so that the player sees that it was pressed: the server may be slow to answer.</summary>
    public void CancelMatchmaking()
    {
        DisplayCancelRaid(false);
        MainThread.Forget(SocialManager.Instance!.Matchmaking.CancelMatchmaking(false), "Calling the search off");
    }

    public void DisplayCancelRaid(bool display) => _cancelButton.Active = display;

    protected override void OnFrame()
    {
        _seconds += Clock.Delta;
        if (_stage != null && _squad != CountSquad()) ShowSquad();
        if (!_hasFoundMatch && HasSetOut) OnMatchmakerFound();
        if (_hasFoundMatch) TellWhoIsLate();
        else if (_stage != null) TellTime();
        _leaveButton.Active = _hasFoundMatch && MultiplayerManager.Instance is { MayLeave: true };
        FilmYard();
    }

    /// <summary>Takes the player home from a raid that hasn't begun: the players for whom it waits may never come.</summary>
    private static void Leave() => MultiplayerManager.Instance!.DisconnectAndReturnToLobby();

    /// <summary>Draws the yard behind the screen. Once the raid is being loaded, the yard's last picture stays.</summary>
    private void FilmYard()
    {
        if (_yard.Texture is not RenderTexture film || !GameManager.IsAtHome) return;
        if (new Vector2(film.Width, film.Height) != Device.Window)
        {
            // The window's size has changed, so the yard's picture gets the new size. The squad is posed again, since its figures could stand outside of a
            // narrower picture.
            film.Dispose();
            _yard.Texture = film = FilmOfWindow();
            Pose();
        }
        CameraRig.Film(film);
    }

    private static RenderTexture FilmOfWindow() => new((int)Device.Window.X, (int)Device.Window.Y);

    private void TellTime()
    {
        var social = SocialManager.Instance!;
        var most = SocialManager.MaxTimeToFindMatch;
        _timeSpentText.Value = IsSearching ? $"{(int)_seconds / 60:D2}:{(int)_seconds % 60:D2}" : "Setting out…";

        // No search takes this long. So the leader's game hangs, or her connection is slow.
        var isLeaderSilent = !social.Squad.IsLeader && _seconds > most + SecondsOfCalm;
        _estimatedTimeText.Value = isLeaderSilent ? $"Waiting for {social.Squad.LeaderName}…"
            : IsSearching ? $"Estimated Time: {most / 60:D2}:{_secondRandomMatchmaking:D2}" : "";
    }

    private void TellWhoIsLate()
    {
        var late = Clock.SinceStart > _foundAt + SecondsOfCalm ? AwaitedPlayers.Describe() : null;
        var atHome = SocialManager.Instance!.Squad.Members.FirstOrDefault(static mate => mate.StaysHome);
        _estimatedTimeText.Value = late ?? (atHome != null ? $"{atHome.DisplayName} stays at home" : "");
    }

    /// <summary>How many players of the squad come along.</summary>
    private static int CountSquad() => Math.Max(1, SocialManager.Instance!.Squad.Members.Count(static member => !member.StaysHome));

    /// <summary>Poses the squad again after a change. Once the raid is being loaded, the yard with the figures to copy is gone.</summary>
    private void ShowSquad()
    {
        if (!GameManager.IsAtHome) return;
        Describe(GameManager.Instance!.PlayData);
        Pose();
    }

    private void OnMatchmakerFound()
    {
        _hasFoundMatch = true;
        _foundAt = Clock.SinceStart;
        _timeSpentText.Value = _places <= _squad ? "Setting out…" : "Match Found!";
        _estimatedTimeText.Value = "";
        DisplayCancelRaid(false);
    }

    private void OnMapDataReceived()
    {
        foreach (var modifier in RaidManager.Modifiers)
        {
            _gameModifierBanner.Active = true;
            _gameModifierBanner.Anchored(new(0, -90), BannerSeconds).Ease(Ease.OutBack);
            _gameModifierNameText.Value = modifier.DisplayName;
            _gameModifierDescriptionText.Value = modifier.Description;
        }
    }

    private void Describe(PlayData raid)
    {
        _squad = CountSquad();
        _places = IsSquadAlone ? _squad : raid.GetMaxPlayers();
        _team = IsSquadAlone ? _squad : raid.TeamSize;
        _matchTitle.Value = raid.Title;
        _matchPlayers.Value = $"{_places} player{(_places == 1 ? "" : "s")} · {raid.Duration:mm\\:ss}";
        _matchGoal.Value = raid.ScoreMode == ScoreMode.Gold ? $"Collect {raid.GetLimitScore()}<sprite name=gold>" : "Find loot, fight enemies, and Draskel";
    }

    /// <summary>Poses copies of the squad's figures, and a stranger if the team has a place left.</summary>
    private void Pose()
    {
        _stage?.Dispose();
        _stage = new(_picture, PlayerView.RenderingLayer, from: FigureStage.BeforeOne);

        // The raid's map is loaded behind this screen, which would destroy the stage.
        Scenes.KeepAlive(_stage.Floor);
        var isAlone = Math.Max(_squad, _team) == 1;
        var facing = new Vector3(0, 180, 0);
        var aside = isAlone ? AloneAside : MathF.Min(Aside, _stage.Width / 2 - .6f);
        _figures = isAlone ? [-aside] : [-aside, aside];
        _words.Anchored = new(isAlone ? WordsAside : 0, 0);
        foreach (var figure in _figures) _stage.AddDisc(new(figure, 0, 0));
        _stage.Floor.SetLayer(PlayerView.RenderingLayer, withChildren: true);
        var setup = new MatchIntroRenderSetupController
        {
            PlayerOnePivot = new("One") { LocalPosition = new(-aside, 0, 0), LocalEuler = facing },
            PlayerTwoPivot = new("Two") { LocalPosition = new(aside, 0, 0), LocalEuler = facing },
        };
        _stage.Floor.Add(new Node("Squad") { setup, setup.PlayerOnePivot, setup.PlayerTwoPivot });
        if (Scenes.Find<SquadLobbyPreview>(inactive: true) is not { SquadMemberPreviews: [var first, var second, ..] } yard) return;
        yard.Refresh();
        setup.SetPlayer(1, first.PlayerView);
        if (!isAlone) setup.SetPlayer(2, _squad > 1 ? second.PlayerView : null);
    }

    private static Text Line(TextStyle style, Color color) => new() { Style = style, Color = color, Wraps = false, HitTarget = false };

    /// <summary>Darkens the yard, with a light under each figure.</summary>
    private void PaintEvening(Painter paint, Rect area)
    {
        paint.Fill(area, 0, new Ramp(Theme.Room.Top.Fade(.86f), Theme.Room.Bottom.Fade(.94f)));
        foreach (var figure in _figures) FigureStage.PaintFloorLight(paint, area, figure);
    }

    /// <summary>Draws a disc with a helicopter on it. During a search, rings spread from the disc.</summary>
    private void PaintSearch(Painter paint, Rect area)
    {
        for (var i = 0; i < 4 && IsSearching; i++)
        {
            var way = (_seconds / 2 + i / 4f) % 1;
            paint.Ring(area.Centre, Disc + way * 4 * Ring, Theme.Border, Theme.Accent.Fade(1 - way));
        }
        paint.Disc(area.Centre, Disc, Theme.Accent);
        paint.Icon(Icon.Helicopter, Disc, area.Centre, Theme.OnAccent);
    }

    /// <summary>Draws the squad's places, and those of the other players. Once a match is found, all are taken.</summary>
    private void PaintPlaces(Painter paint, Rect area)
    {
        var ours = _hasFoundMatch ? Math.Max(_squad, _team) : _squad;
        for (var i = 0; i < _places; i++)
        {
            var centre = area.Centre + new Vector2((i - (_places - 1) / 2f) * PlaceStep, 0);
            if (i < ours || _hasFoundMatch) paint.Disc(centre, Place, i < ours ? Theme.Own : Theme.Scraps);
            else paint.Ring(centre, Place, Theme.Border, Theme.Muted);
            paint.Icon(Icon.Person, Theme.SmallIcon, centre, i < ours ? Theme.OnOwn : _hasFoundMatch ? Theme.Ink : Theme.Muted);
        }
    }
}
