using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// The player's character on a lit disc, in what he wears now. A drag turns him.
public sealed class CharacterPreview : Component, IPointer
{
    const int StageLayer = 8;
    const float DegreesPerScreen = 360;

    static readonly Mesh disc = Mesh.Built(static shape =>
    {
        const float radius = .56f;
        shape.Paint(0x3A4963, Gloss.Enamel).At(0, -.07f, 0).Cylinder(radius, .14f, .03f, 48);
        shape.Light(Palette.TealLight, 1.2f).At(0, -.13f, 0).Cylinder(radius + .03f, .05f, .01f, 48);
    });

    readonly RawImage picture = new();
    Node? stage, turntable;
    PlayerView? figure;
    float finger, angle = 166;

    public static UiRect Build(At at)
    {
        var preview = new CharacterPreview();
        return new("Character", at) { preview, preview.picture };
    }

    public void Down(PointerEvent e) => finger = e.Position.X;

    public void Drag(PointerEvent e)
    {
        angle -= (e.Position.X - finger) / Device.Window.X * DegreesPerScreen;
        finger = e.Position.X;
        turntable?.LocalEuler = new(0, angle, 0);
    }

    public void Up(PointerEvent? e) { }

    protected override void OnEnabled()
    {
        var rect = (UiRect)Node;
        var pixels = Node.InParents<Canvas>()?.ScaleFactor ?? 1;
        var target = new RenderTexture(Math.Max(1, (int)(rect.Size.X * pixels)), Math.Max(1, (int)(rect.Size.Y * pixels)));
        picture.Texture = target;

        // Far below every map, where no other camera looks.
        stage = new("Stage") { LocalPosition = new(100, -1000, 0) };
        stage.Add(turntable = new("Turntable") { LocalEuler = new(0, angle, 0) });
        stage.Add(new Node("Disc") { new Renderer { Mesh = disc } });
        var camera = new Camera { FieldOfView = 19.5f, Mask = 1 << StageLayer, Target = target };
        stage.Add(new Node("Camera") { LocalPosition = new(0, 1.9f, -9), LocalEuler = new(6, 0, 0), Components = { camera } });
        Scenes.Add(stage);
        figure = PlayerView.BuildPreview().Get<PlayerView>()!;
        turntable.Add(figure.Node);
        Dress();
        stage.SetLayer(StageLayer, withChildren: true);
    }

    protected override void OnDisabled()
    {
        stage?.Destroy();
        picture.Texture?.Dispose();
        picture.Texture = null;
    }

    protected override void OnFrame() => Dress();

    void Dress()
    {
        if (!Q.IsRunning || GameManager.Instance?.GetPlayerView(Q.Me) is not { } original) return;
        var look = original.CharacterView;
        figure!.CharacterView.SetLooks(look.Gender, look.SkinToneIndex, look.HairColorIndex, look.HairStyleIndex, look.HideHelmet);
        figure.DisplayEquippedWeapon(ViewIn(EquipmentSlotType.Weapon) as WeaponView);
        figure.DisplayEquippedOutfit(ViewIn(EquipmentSlotType.Outfit) as OutfitView);

        static ItemView? ViewIn(EquipmentSlotType slot) => ItemManager.GetItem(EquipmentSlots.ItemOf(Q.FP, Q.Me, slot).Config.Id);
    }
}
