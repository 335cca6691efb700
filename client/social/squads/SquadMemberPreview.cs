using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// One place of the squad in the yard: who stands there, in what he shows of himself, and whether he is ready.
public sealed class SquadMemberPreview : Component
{
    const float OverHead = 2.35f, PillHeight = 52, Padding = 20;

    /// Beside the player himself, who stands in the middle.
    static readonly Vector3 beside = new(-1.5f, 0, -.3f);

    readonly Text _usernameText = HudParts.Label(Theme.Label), _statusText = HudParts.Label(Theme.Caption);
    readonly Node figure;

    SquadMemberPreview(Node figure) => (this.figure, PlayerView) = (figure, figure.Get<PlayerView>()!);

    public PlayerView PlayerView { get; }
    public SquadMember? SquadMember { get; private set; }

    public static Node Build()
    {
        var figure = PlayerView.BuildPreview();
        figure.LocalEuler = new(0, 180, 0);
        figure.SetLayer(PlayerView.RenderingLayer, withChildren: true);
        var preview = new SquadMemberPreview(figure);
        var words = HudParts.Above("Who", OverHead, new(10, 10));
        words.Add(HudParts.Pill("Name", At.Size(10, PillHeight), preview._usernameText, Corner.Bottom, Padding));
        words.Add(HudParts.Pill("Status", At.Middle(0, -8, 10, 40), preview._statusText, Corner.Top));
        return new Node("Member") { preview, figure, words }.Inactive();
    }

    /// None: nobody stands there.
    public void SetSquadMember(SquadMember? member)
    {
        Node.Active = member != null;
        SquadMember = member;
        if (member == null) return;

        // The player's own character is there already.
        var isMe = member.Id == SocialManager.Instance!.Account.Id;
        Node.Position = isMe ? GameManager.Instance?.LocalView.OrNone()?.Node.Position ?? default : beside;
        figure.Active = !isMe;
        _usernameText.Value = isMe ? "You" : member.DisplayName;
        OnUpdatedEquipment(member.Id, member.Loadout);
        SetReady(member.IsReady, member.Status);
    }

    public void SetReady(bool ready, SocialManager.PlayerStatusCode statusCode) => _statusText.Value = statusCode switch
    {
        SocialManager.PlayerStatusCode.InRaid => "<color=orange>In Match</color>",
        SocialManager.PlayerStatusCode.Offline => "<color=red>Offline</color>",
        _ => ready ? "<color=green>Ready</color>" : "<color=orange>Preparing</color>",
    };

    protected override void OnEnabled()
    {
        SocialManager.OnSquadMemberUpdatedEquipment.Subscribe(this, OnUpdatedEquipment);
        SocialManager.OnSquadMemberReadyStatusChanged.Subscribe(this, OnReadyChanged);
        SocialManager.OnSquadMemberStatusChanged.Subscribe(this, OnStatusChanged);
        PlayerView.ForwardPointer.Active = false;
    }

    protected override void OnDisabled()
    {
        SocialManager.OnSquadMemberUpdatedEquipment.Unsubscribe(OnUpdatedEquipment);
        SocialManager.OnSquadMemberReadyStatusChanged.Unsubscribe(OnReadyChanged);
        SocialManager.OnSquadMemberStatusChanged.Unsubscribe(OnStatusChanged);
    }

    void OnUpdatedEquipment(string userId, SquadMemberLoadout worn)
    {
        if (SquadMember?.Id != userId) return;

        // What this game doesn't know changes nothing.
        if (Find(worn.outfit_id, out var outfit)) PlayerView.DisplayEquippedOutfit(outfit as OutfitView);
        if (Find(worn.weapon_id, out var weapon)) PlayerView.DisplayEquippedWeapon(weapon as WeaponView);
        if (worn.cosmeticInfo is { } looks) PlayerView.SetCosmetics(looks);

        static bool Find(string? id, out ItemView? item)
        {
            item = string.IsNullOrEmpty(id) ? null : ItemManager.GetItem(id);
            return item != null || string.IsNullOrEmpty(id);
        }
    }

    void OnReadyChanged(string userId, bool ready) => Show(userId);
    void OnStatusChanged(string userId, SocialManager.PlayerStatusCode status) => Show(userId);

    void Show(string userId)
    {
        if (SquadMember?.Id == userId && SocialManager.Instance?.GetSquadMember(userId) is { } member) SetReady(member.IsReady, member.Status);
    }
}
