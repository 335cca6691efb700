using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Explains to a new player what he needs next, and leads on into the raid.</summary>
public sealed class HelperScreen : UIScreen
{
    public enum TypeHelper
    {
        Extract = 0, KeyCard = 1,

        /// <summary>The controls, for players who get no lessons.</summary>
        Controls = 2,
    }

    public sealed record Helper(TypeHelper Type, HelperDisplayer Parent);

    private static readonly (TypeHelper Type, string Title, (int Icon, string Text)[] Steps)[] Lessons =
    [
        (TypeHelper.Extract, "How to get out",
        [
            (Icon.Skull, "Defeat enemies until the way out opens"),
            (Icon.Helicopter, "Call the helicopter at the landing site, and hold out"),
            (Icon.Exit, "Board, or lose what you carry"),
        ]),
        (TypeHelper.KeyCard, "The keycard",
        [
            (Icon.Skull, "Defeat enemies to fill the gauge"), (Icon.KeyCard, "Open the key pod"),
            (Icon.Map, "Carry the card out to open the next map"),
        ]),
        (TypeHelper.Controls, "How to play", []),
    ];

    private readonly List<Helper> _helpers = [];
    private readonly UiRect _exitNormal, _exitFTUE, _exitControls;

    private HelperScreen()
    {
        _exitNormal = Exit("Play", Continue);
        _exitFTUE = Exit("Start", ContinueFTUE);
        _exitControls = Exit("Start", ContinueFTUE);
    }

    public override bool CanClose => true;
    private UiRect[] Exits => [_exitNormal, _exitFTUE, _exitControls];

    public static UiRect Build()
    {
        var panel = new UiRect("Panel", At.Middle(0, 0, 1240, 620)) { new Plate() };
        var screen = new HelperScreen
        {
            Content = panel, Overlay = new(), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        foreach (var (type, title, steps) in Lessons)
        {
            var exit = type switch
            {
                TypeHelper.Extract => screen._exitFTUE,
                TypeHelper.KeyCard => screen._exitNormal,
                _ => screen._exitControls,
            };
            var lesson = HelperDisplayer.Build(title, steps, exit, out var displayer);
            if (type == TypeHelper.Controls) lesson.Add(HowToPlay.Build());
            panel.Add(lesson);
            screen._helpers.Add(new(type, displayer));
        }
        panel.Add(Panels.Cross(() => screen.Hide()));
        return Frame("Help", screen);
    }

    public void DisplayHelper(TypeHelper type)
    {
        foreach (var exit in Exits) exit.LocalScale = Vector3.Zero;
        NameExits();
        foreach (var helper in _helpers) helper.Parent.Node.Active = helper.Type == type;
        Show();
        _helpers.Find(helper => helper.Type == type)?.Parent.Display();
    }

    public void Continue()
    {
        HUDManager.Instance!.SetOut();
        Hide();
    }

    /// <summary>Leads into the raid. The player's first raid on a map may be an easier version.</summary>
    public void ContinueFTUE()
    {
        // The easier raid is for one player: a squad mate would land in it as an opponent.
        if (GameAssets.All.Find<PlayData>(GameManager.Instance!.PlayData.FTUEVersion.Id) is { } easier
            && SocialManager.Instance!.Squad.Members.Count <= Math.Max(1, easier.TeamSize))
            SocialManager.Instance.Choice.SelectRaid(easier.RaidId);
        Prefs.Set("helped_extract", 1);
        Continue();
    }

    /// <summary>The buttons' captions depend on whether the player leads his squad, which may change while he reads.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        SocialManager.Notices.OnSquadChanged.Subscribe(this, NameExits);
        SocialManager.Notices.OnNewLeader.Subscribe(this, _ => NameExits());
    }

    private void NameExits()
    {
        var follows = SocialManager.Instance is { Squad.IsLeader: false };
        foreach (var exit in Exits) exit.InChildren<JuicyButton>(inactive: true)!.Caption = follows ? "Ready" : exit.Name;
    }

    public override void OnShow() { }
    public override void OnHide() { }

    private static UiRect Exit(string caption, Action action) =>
        new(caption, At.Bottom(0, 80, 360, 88)) { new JuicyButton { Caption = caption, Style = ButtonStyle.Next, Clicked = { action } } };
}
