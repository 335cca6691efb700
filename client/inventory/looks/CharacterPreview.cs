namespace Draskel.Client;

/// <summary>The player's character on a lit disc, with the weapon and the outfit that he wears now. A drag turns him.</summary>
public sealed class CharacterPreview : Component, IPointerHandler
{
    const int StageLayer = 8;
    const float DegreesPerScreen = 360;

    /// <summary>Degrees. How far the character is turned, so that the longest barrel stays in the picture.</summary>
    const float Front = 178;

    readonly RawImage picture = new();
    FigureStage? stage;
    Node? turntable;
    PlayerView? figure;
    bool standsAside;
    float finger, turned;

    /// <summary><c>standsAside</c>: another figure stands beside the character.</summary>
    public static UiRect Build(At at, bool standsAside = false)
    {
        var preview = new CharacterPreview { standsAside = standsAside };
        return new("Character", at) { preview, HudParts.Drawing(FigureStage.PaintLight), preview.picture };
    }

    public void Down(PointerEvent e) => finger = e.Position.X;

    public void Drag(PointerEvent e)
    {
        turned -= (e.Position.X - finger) / Device.Window.X * DegreesPerScreen;
        finger = e.Position.X;
    }

    public void Up(PointerEvent? e) { }

    protected override void OnEnabled()
    {
        stage = new(picture, StageLayer, from: FigureStage.BeforeOne);
        stage.Floor.Add(turntable = new("Turntable"));
        stage.AddDisc();
        figure = PlayerView.BuildPreview().Get<PlayerView>()!;
        turntable.Add(figure.Node);
        OnFrame();
        stage.Floor.SetLayer(StageLayer, withChildren: true);
    }

    protected override void OnDisabled() => stage?.Dispose();

    protected override void OnFrame()
    {
        Dress();
        turntable!.LocalEuler = new(0, turned + (standsAside ? FigureStage.Aside(figure!.CharacterView.WeaponView) : Front), 0);
    }

    void Dress()
    {
        if (!Q.IsRunning || GameManager.Instance?.GetPlayerView(Q.Me) is not { } original) return;
        var look = original.CharacterView;
        figure!.CharacterView.SetLooks(look.Gender, look.SkinToneIndex, look.HairColorIndex, look.HairStyleIndex, look.HideHelmet);
        figure.DisplayEquippedWeapon(ViewIn(EquipmentSlotType.Weapon) as WeaponView);
        figure.DisplayEquippedOutfit(ViewIn(EquipmentSlotType.Outfit) as OutfitView);

        static ItemView? ViewIn(EquipmentSlotType slot) => ItemManager.GetItem(PlayerDataManager.Worn(slot).Config.Id);
    }
}
