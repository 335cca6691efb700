using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>One place of the squad: the member's figure with outfit and weapon, his name, and whether he is ready.</summary>
public sealed class SquadMemberPreview : Component
{
    /// <summary>What the place waits for, or whether a player has come.</summary>
    public enum Status { PendingInvite = 0, LookingForPlayer = 1, PlayerFound = 2, UnknownPlayerFound = 3 }

    const int StageLayer = 8;
    const float OverHead = 2.35f, PillHeight = 52, Padding = 20;

    /// <summary>How wide a name may be: between two figures that stand beside each other in the yard, and over one place of a screen.</summary>
    const float RoomInYard = 340, RoomOnScreen = 390;

    readonly Text _usernameText = HudParts.Label(Theme.Label), _statusText = HudParts.Label(Theme.Caption);
    Vector3 place;
    UiRect statusPlate = null!;
    FigureStage? stage;

    public PlayerView PlayerView { get; private set; } = null!;
    public SquadMember? SquadMember { get; private set; }
    public Status CurrentStatus { get; private set; }

    /// <summary>The figure is drawn on a picture of its own. False: it stands in the yard.</summary>
    public bool UseRenderTexture { get; private init; } = true;
    public RawImage Render { get; } = new() { HitTarget = false };

    /// <summary>Builds a place in the yard. <c>place</c>: where another member stands. The player's own name follows his character.</summary>
    public static Node Build(Vector3 place)
    {
        var preview = new SquadMemberPreview { UseRenderTexture = false, place = place };
        preview.TakeFigure();
        var words = HudParts.Above("Who", OverHead, new(10, 10));
        words.Get<Canvas>()!.TakesHits = true;
        var name = HudParts.Pill("Name", At.Size(10, PillHeight), preview._usernameText, Corner.Bottom, Padding);
        name.Add(new Button { TakesRing = false, Clicked = { preview.InvitePlayer } });
        words.Add(name);
        words.Add(preview.statusPlate = HudParts.Pill("Status", At.Middle(0, -8, 10, 40), preview._statusText, Corner.Top));
        return new Node("Member") { preview, preview.PlayerView.Node, words }.Inactive();
    }

    /// <summary>Builds a place on a screen, with the member's name over his figure.</summary>
    public static UiRect BuildPicture()
    {
        var preview = new SquadMemberPreview();
        preview.statusPlate = new("Status", At.Top(0, -90, 260, 32)) { preview._statusText };
        return new UiRect("Member", At.Full())
        {
            preview, HudParts.Drawing(FigureStage.PaintLight), preview.Render,
            new UiRect("Name", At.Top(0, -54, 260, 40)) { preview._usernameText }, preview.statusPlate,
        }.Inactive();
    }

    /// <summary>Null: the place is empty.</summary>
    public void SetSquadMember(SquadMember? member)
    {
        Node.Active = member != null;
        SquadMember = member;
        if (member == null) return;

        // In the yard, the player's own character is there already.
        if (!UseRenderTexture) PlayerView.Node.Active = !IsMe;
        statusPlate.Active = true;
        ShowName(IsMe ? "You" : member.DisplayName);
        OnUpdatedEquipment(member.Id, member.Loadout);
        SetReady(member.IsReady, member.Status);
    }

    /// <summary>Shows a player who is in no squad. For each item that is null, the figure keeps the one that it has.</summary>
    public void SetPreview(string userID, string username, int level, Status status, string? outfit_id, string? weapon_id, CosmeticInfo cosmeticInfo)
    {
        SquadMember = null;
        Node.Active = PlayerView.Node.Active = true;
        statusPlate.Active = false;
        ShowName(username);
        Dress(outfit_id, weapon_id, cosmeticInfo, isWhole: false);
    }

    public void SetReady(bool ready, SocialManager.PlayerStatusCode statusCode) => _statusText.Value = statusCode switch
    {
        SocialManager.PlayerStatusCode.InRaid => "<color=orange>In Match</color>",
        SocialManager.PlayerStatusCode.Offline => "<color=red>Offline</color>",
        _ => ready ? "<color=green>Ready</color>" : "<color=orange>Preparing</color>",
    };

    public void SetStatus(Status status) => CurrentStatus = status;

    public void InvitePlayer()
    {
        if (CurrentStatus == Status.PendingInvite) UIManager.Instance!.GetScreen<SocialScreen>()!.Show("prep");
    }

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnSquadMemberUpdatedEquipment.Subscribe(UntilDisabled, OnUpdatedEquipment);
        SocialManager.Notices.OnSquadMemberReadyStatusChanged.Subscribe(UntilDisabled, (id, _) => ShowReady(id));
        SocialManager.Notices.OnSquadMemberStatusChanged.Subscribe(UntilDisabled, (id, _) => ShowReady(id));
        if (!UseRenderTexture) return;
        TakeFigure();
        stage = new(Render, StageLayer, from: FigureStage.BeforeOne);
        stage.Floor.Add(PlayerView.Node);
        stage.AddDisc();
        stage.Floor.SetLayer(StageLayer, withChildren: true);
        if (SquadMember is { } member) OnUpdatedEquipment(member.Id, member.Loadout);
    }

    protected override void OnDisabled()
    {
        stage?.Dispose();
        stage = null;
    }

    protected override void OnFrame()
    {
        if (!UseRenderTexture) Node.Position = IsMe ? GameManager.Instance?.LocalView.OrNone()?.Node.Position ?? default : place;
    }

    bool IsMe => SquadMember != null && SquadMember.Id == SocialManager.Instance?.Account.Id;

    void ShowName(string name) => _usernameText.Value = TextMeasure.Cut(Theme.Label, name, UseRenderTexture ? RoomOnScreen : RoomInYard);

    void TakeFigure()
    {
        var figure = PlayerView.BuildPreview();
        figure.LocalEuler = new(0, UseRenderTexture ? FigureStage.Aside(null) : 180, 0);
        figure.SetLayer(PlayerView.RenderingLayer, withChildren: true);
        PlayerView = figure.Get<PlayerView>()!;
    }

    void OnUpdatedEquipment(string userId, SquadMemberLoadout worn)
    {
        if (SquadMember?.Id == userId) Dress(worn.outfit_id, worn.weapon_id, worn.cosmeticInfo, isWhole: true);
    }

    /// <summary>Dresses the figure. <c>isWhole</c>: an item whose id is missing is taken off. False: the figure keeps it. Items that this game doesn't know
    /// never change anything.</summary>
    void Dress(string? outfitId, string? weaponId, CosmeticInfo? looks, bool isWhole)
    {
        if (Find(outfitId, out var outfit)) PlayerView.DisplayEquippedOutfit(outfit as OutfitView);
        if (Find(weaponId, out var weapon)) PlayerView.DisplayEquippedWeapon(weapon as WeaponView);
        if (looks != null) PlayerView.SetCosmetics(looks);
        if (UseRenderTexture) PlayerView.Node.LocalEuler = new(0, FigureStage.Aside(PlayerView.CharacterView.WeaponView), 0);

        bool Find(string? id, out ItemView? item)
        {
            item = string.IsNullOrEmpty(id) ? null : ItemManager.GetItem(id);
            return item != null || (isWhole && string.IsNullOrEmpty(id));
        }
    }

    void ShowReady(string userId)
    {
        if (SquadMember?.Id != userId) return;
        if (SocialManager.Instance?.Squad.GetSquadMember(userId) is { } member) SetReady(member.IsReady, member.Status);
    }
}
