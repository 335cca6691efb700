using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Who comes along, and whether he is ready.
public sealed class MatchmakingScreen : UIScreen
{
    const float Height = 52;

    readonly Text name = new() { Style = Theme.Label, Wraps = false };

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var content = new UiRect("Squad", At.Full());
        var screen = new MatchmakingScreen { _content = content, AllowOverlayClose = false, DontPlaySound = true };
        content.Add(new UiRect("Name", At.Middle(0, 70, 0, Height)) { new Plate(Ground.Glass) { Radius = Height / 2 }, screen.name });
        return Frame("Matchmaking", screen);
    }

    /// Behind all others: it stays while they come and go.
    public override void Show()
    {
        base.Show();
        ((UiRect)Node).SetFirst();
    }

    /// Behind it the headquarters go on.
    public override bool IsInFront => false;

    public override void InitScreen()
    {
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            if (state == GameManager.State.Lobby) Show();
        });
        SocialManager.OnSquadMemberReadyStatusChanged.Subscribe(this, (id, ready) =>
        {
            if (ready && id == SocialManager.Instance!.Account.Id) Show();
        });
    }

    public override void OnShow()
    {
        SocialManager.OnSquadMemberReadyStatusChanged.Subscribe(this, OnReadyChanged);
        SocialManager.OnAccountUpdated.Subscribe(this, OnAccountUpdated);
        Write();
    }

    public override void OnHide()
    {
        SocialManager.OnSquadMemberReadyStatusChanged.Unsubscribe(OnReadyChanged);
        SocialManager.OnAccountUpdated.Unsubscribe(OnAccountUpdated);
    }

    void OnReadyChanged(string id, bool ready) => Write();
    void OnAccountUpdated(Online.Account account) => Write();

    void Write()
    {
        if (SocialManager.Instance!.SquadMembers is not [var me, ..]) return;
        name.Value = me.IsReady ? $"<sprite name=check> {me.DisplayName}" : me.DisplayName;
        name.Rectangle.SizeDelta = new(name.NaturalSize.X + Height, Height);
    }
}
