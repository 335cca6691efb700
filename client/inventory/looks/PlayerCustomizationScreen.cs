using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Lets the player choose his character's looks: body and hair on the left, outfits on the right, and the character in the middle.</summary>
public sealed class PlayerCustomizationScreen : UIScreen
{
    private const float Side = 632, Beside = 624;

    private readonly JuicyButton _done = new() { Caption = "Done", Style = ButtonStyle.Next };

    /// <summary>True: this is the first lesson, in which the player chooses his name after his looks, unless he has one.</summary>
    private bool _isTutorial;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new PlayerCustomizationScreen { Content = new("Content", At.Full()), FillsWindow = true };
        var room = MenuBackdrop.Build("Character", screen.Leave, light: new(0, 140));
        room.Add(CharacterPreview.Build(At.Middle(0, 0, 616, 860)));
        room.Add(new PlayerCharacterCustomizationDisplayer().Dress(MenuBackdrop.Column(-Beside, Side)));
        room.Add(new OutfitList().Dress(MenuBackdrop.Column(Beside, Side)));
        room.Add(new UiRect("Done", At.Bottom(0, 92, 400, 88)) { screen._done });
        screen._done.Clicked.Subscribe(screen, screen.OnValidateOutfit);
        screen.Content.Add(room);
        return Frame("Character", screen);
    }

    public void ShowTutorial()
    {
        _isTutorial = true;
        Show();
    }

    public override void InitScreen() => GameManager.OnStateChange.Subscribe(this, static state =>
    {
        if (state == GameManager.State.Lobby) OutfitList.Preload();
    });

    public override void OnShow() => Tracking.TrackEvent("SCREEN_Outfit_Displayed");
    public override void OnHide() => SaveManager.Instance?.TrySave();

    /// <summary>Leaves the screen. In the first lesson, the player is asked for his name next.</summary>
    private void Leave()
    {
        if (_isTutorial) OnValidateOutfit();
        else Hide();
    }

    private void OnValidateOutfit()
    {
        var isFirst = _isTutorial;
        _isTutorial = false;
        Hide();
        if (isFirst && !SocialManager.Instance!.HasChosenName) UIManager.Instance!.ShowPopup<ChooseNameScreen>();
    }
}
