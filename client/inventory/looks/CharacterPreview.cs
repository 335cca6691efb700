namespace Draskel.Client;

/// <summary>The player's character on a lit disc, with the weapon and the outfit that he wears now. A drag turns him.</summary>
public sealed class CharacterPreview : Component, IPointerHandler
{
    private const int StageLayer = 8;
    private const float DegreesPerScreen = 360;

    /// <summary>Degrees. How far the character is turned, so that the longest barrel stays in the picture.</summary>
    private const float Front = 178;

    private readonly RawImage _picture = new();
    private FigureStage? _stage;
    private Node? _turntable;
    private PlayerView? _figure;
    private bool _standsAside;
    private float _finger, _turned;

    /// <summary><c>standsAside</c>: another figure stands beside the character.</summary>
    public static UiRect Build(At at, bool standsAside = false)
    {
        var preview = new CharacterPreview { _standsAside = standsAside };
        return new("Character", at) { preview, HudParts.Drawing(FigureStage.PaintLight), preview._picture };
    }

    public void Down(PointerEvent e) => _finger = e.Position.X;

    public void Drag(PointerEvent e)
    {
        _turned -= (e.Position.X - _finger) / Device.Window.X * DegreesPerScreen;
        _finger = e.Position.X;
    }

    public void Up(PointerEvent? e) { }

    protected override void OnEnabled()
    {
        _stage = new(_picture, StageLayer, from: FigureStage.BeforeOne);
        _stage.Floor.Add(_turntable = new("Turntable"));
        _stage.AddDisc();
        _figure = PlayerView.BuildPreview().Get<PlayerView>()!;
        _turntable.Add(_figure.Node);
        OnFrame();
        _stage.Floor.SetLayer(StageLayer, withChildren: true);
    }

    protected override void OnDisabled() => _stage?.Dispose();

    protected override void OnFrame()
    {
        Dress();
        _turntable!.LocalEuler = new(0, _turned + (_standsAside ? FigureStage.Aside(_figure!.CharacterView.WeaponView) : Front), 0);
    }

    private void Dress()
    {
        if (!Q.IsRunning || GameManager.Instance?.GetPlayerView(Q.Me) is not { } original) return;
        var look = original.CharacterView;
        _figure!.CharacterView.SetLooks(look.Gender, look.SkinToneIndex, look.HairColorIndex, look.HairStyleIndex, look.HideHelmet);
        _figure.DisplayEquippedWeapon(ViewIn(EquipmentSlotType.Weapon) as WeaponView);
        _figure.DisplayEquippedOutfit(ViewIn(EquipmentSlotType.Outfit) as OutfitView);

        static ItemView? ViewIn(EquipmentSlotType slot) => ItemManager.GetItem(PlayerDataManager.Worn(slot).Config.Id);
    }
}
