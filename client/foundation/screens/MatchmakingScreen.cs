using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Who comes along, and whether he is ready.
public sealed class MatchmakingScreen : UIScreen
{
    readonly Text name = new() { Style = Theme.Label };

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var content = new UiRect("Squad", At.Full());
        var screen = new MatchmakingScreen { _content = content, AllowOverlayClose = false, DontPlaySound = true };
        content.Add(new UiRect("Name", At.Middle(0, 70, 300, 52)) { new Plate(Ground.Glass) { Radius = 26 }, screen.name });
        return Frame("Matchmaking", screen);
    }

    /// Behind all others: it stays while they come and go.
    public override void Show()
    {
        base.Show();
        ((UiRect)Node).SetFirst();
    }

    public override void OnShow()
    {
        SocialManager.OnSquadMemberReadyStatusChanged.Subscribe(this, Write);
        Write("", false);
    }

    public override void OnHide() => SocialManager.OnSquadMemberReadyStatusChanged.Unsubscribe(Write);

    void Write(string id, bool ready)
    {
        var me = SocialManager.Instance!.SquadMembers[0];
        name.Value = me.IsReady ? $"<sprite name=check> {me.DisplayName}" : me.DisplayName;
    }
}
