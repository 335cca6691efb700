using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>One place of the squad: the member's figure with outfit and weapon, his name, and whether he is ready.</summary>
public sealed class SquadMemberPreview : Component
{
    /// <summary>What the place waits for, or whether a player has come.</summary>
    public enum Status { PendingInvite = 0, LookingForPlayer = 1, PlayerFound = 2, UnknownPlayerFound = 3 }

    private const int StageLayer = 8;
    private const float OverHead = 2.35f, PillHeight = 52, Padding = 20;

    /// <summary>How wide a name may be: between two figures that stand beside each other in the yard, and over one place of a screen.</summary>
    private const float RoomInYard = 340, RoomOnScreen = 390;

    private readonly Text _usernameText = HudParts.Label(Theme.Label), _statusText = HudParts.Label(Theme.Caption);
    private Vector3 _place;
    private UiRect _statusPlate = null!;
    private FigureStage? _stage;

    public PlayerView PlayerView { get; private set; } = null!;
    public SquadMember? SquadMember { get; private set; }
    public Status CurrentStatus { get; private set; }

    /// <summary>The figure is drawn on a picture of its own. False: it stands in the yard.</summary>
    public bool UseRenderTexture { get; private init; } = true;
    public RawImage Render { get; } = new() { HitTarget = false };

    /// <summary>Builds a place in the yard. <c>place</c>: where another member stands. The player's own name follows his character.</summary>
    public static Node Build(Vector3 place)
    {
        var preview = new SquadMemberPreview { UseRenderTexture = false, _place = place };
        preview.TakeFigure();
        var words = HudParts.Above("Who", OverHead, new(10, 10));
        words.Get<Canvas>()!.TakesHits = true;
        var name = HudParts.Pill("Name", At.Size(10, PillHeight), preview._usernameText, Corner.Bottom, Padding);
        name.Add(new Button { TakesRing = false, Clicked = { preview.InvitePlayer } });
        words.Add(name);
        words.Add(preview._statusPlate = HudParts.Pill("Status", At.Middle(0, -8, 10, 40), preview._statusText, Corner.Top));
        return new Node("Member") { preview, preview.PlayerView.Node, words }.Inactive();
    }

    /// <summary>Builds a place on a screen, with the member's name over his figure.</summary>
    public static UiRect BuildPicture()
    {
        var preview = new SquadMemberPreview();
        preview._statusPlate = new("Status", At.Top(0, -90, 260, 32)) { preview._statusText };
        return new UiRect("Member", At.Full())
        {
            preview, HudParts.Drawing(FigureStage.PaintLight), preview.Render,
            new UiRect("Name", At.Top(0, -54, 260, 40)) { preview._usernameText }, preview._statusPlate,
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
        _statusPlate.Active = true;
        ShowName(IsMe ? "You" : member.DisplayName);
        OnUpdatedEquipment(member.Id, member.Loadout);
        SetReady(member.IsReady, member.Status);
    }

    /// <summary>Shows a player who is in no squad. For each item that is null, the figure keeps the one that it has.</summary>
    public void SetPreview(string userId, string username, int level, Status status, string? outfitId, string? weaponId, CosmeticInfo cosmeticInfo)
    {
        SquadMember = null;
        Node.Active = PlayerView.Node.Active = true;
        _statusPlate.Active = false;
        ShowName(username);
        Dress(outfitId, weaponId, cosmeticInfo, isWhole: false);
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
        _stage = new(Render, StageLayer, from: FigureStage.BeforeOne);
        _stage.Floor.Add(PlayerView.Node);
        _stage.AddDisc();
        _stage.Floor.SetLayer(StageLayer, withChildren: true);
        if (SquadMember is { } member) OnUpdatedEquipment(member.Id, member.Loadout);
    }

    protected override void OnDisabled()
    {
        _stage?.Dispose();
        _stage = null;
    }

    protected override void OnFrame()
    {
        if (!UseRenderTexture) Node.Position = IsMe ? GameManager.Instance?.LocalView.OrNone()?.Node.Position ?? default : _place;
    }

    private bool IsMe => SquadMember != null && SquadMember.Id == SocialManager.Instance?.Account.Id;

    private void ShowName(string name) => _usernameText.Value = TextMeasure.Cut(Theme.Label, name, UseRenderTexture ? RoomOnScreen : RoomInYard);

    private void TakeFigure()
    {
        var figure = PlayerView.BuildPreview();
        figure.LocalEuler = new(0, UseRenderTexture ? FigureStage.Aside(null) : 180, 0);
        figure.SetLayer(PlayerView.RenderingLayer, withChildren: true);
        PlayerView = figure.Get<PlayerView>()!;
    }

    private void OnUpdatedEquipment(string userId, SquadMemberLoadout worn)
    {
        if (SquadMember?.Id == userId) Dress(worn.OutfitId, worn.WeaponId, worn.CosmeticInfo, isWhole: true);
    }

    /// <summary>Dresses the figure. <c>isWhole</c>: an item whose id is missing is taken off. False: the figure keeps it. Items that this game doesn't know
    /// never change anything.</summary>
    private void Dress(string? outfitId, string? weaponId, CosmeticInfo? looks, bool isWhole)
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

    private void ShowReady(string userId)
    {
        if (SquadMember?.Id != userId) return;
        if (SocialManager.Instance?.Squad.GetSquadMember(userId) is { } member) SetReady(member.IsReady, member.Status);
    }
}
