/*
 * Shows a case that is opened once and whose look gives away its loot. The kind of loot is read
 * from the frame when the entity is instantiated and again whenever an item is added, and it picks
 * one entry of a settings table, which sets the label, size, lid colour and emblem. An interaction
 * by any player swings the lid, while the notice and the XP are for the local player. A case that
 * is already open when the view starts gets only the open look.
 */
namespace Draskel.Client;

/// <summary>
/// The numbers are used as steps in the scale of the case, so renumbering them would resize the
/// cases.
/// </summary>
public enum ItemContainerSize { Small = 0, Medium = 1, Big = 2 }

/// <summary>A case that is opened once. Its size, the colour of its lid and the emblem on it tell what kind of thing it holds.</summary>
public sealed class ItemContainerSoloView : ContainerView
{
    /// <summary><c>LidEmblem</c>: a model, which lies flat on the lid.</summary>
    public sealed record ItemContainerSettings(ItemType ItemType, string Label, ItemContainerSize ContainerSize, string? LidEmblem,
        Color LidColor);

    private static readonly ItemContainerSettings Plain = new(ItemType.None, "Container", ItemContainerSize.Small, null, new(130, 152, 180));

    private static readonly ItemContainerSettings[] SettingsByType =
    [
        new(ItemType.Weapon, "Weapon Container", ItemContainerSize.Big, "rifle", new(255, 160, 80)),
        new(ItemType.Armor, "Armor Container", ItemContainerSize.Big, "vest", new(150, 200, 255)),
        new(ItemType.Passive, "Gear Container", ItemContainerSize.Medium, "dasher_boots", new(190, 140, 255)),
        new(ItemType.QuickActionItem, "Supply Container", ItemContainerSize.Medium, "grenade", new(170, 225, 130)),
        new(ItemType.Coin, "Gold Container", ItemContainerSize.Small, "coin", new(90, 110, 160)),
    ];

    /// <summary>
    /// Starts as Plain, so that Name has a label before the first preview.
    /// </summary>
    private ItemContainerSettings _currentItemContainerSettings = Plain;

    public static Notice OnOpenSoloContainerLocal { get; } = new();

    public override string Name => _currentItemContainerSettings.Label;
    public required Node Container { get; init; }
    public required Renderer Lid { get; init; }
    public required Renderer LidEmblem { get; init; }
    public ParticleEffect? FocusEffect { get; init; }
    public bool AvoidQuestProgression { get; init; }

    /// <summary>Shows a beam of light that draws the eye to the case.</summary>
    public void DisplayFocus() => FocusEffect?.Play();

    protected override void OnCreated() => EntityView.Instantiated.Subscribe(this, _ => UpdatePreview());

    protected override void OnEnabled()
    {
        Hear<EventInventoryItemAdded>(static e => e.TargetInventory.Owner, _ => UpdatePreview());
        Hear<EventInteraction>(static e => e.Entity, used => Open(Q.IsMe(used.Actor)));
    }

    protected override void OnStarted()
    {
        if (IsOpen) ShowOpen();
    }

    [Template("box_solo")]
    private static Node Build()
    {
        var root = new Node("Case") { new EntityView(), Touchable(1.2f, 1, .8f) };
        var body = root.Model("crate_body");
        var lid = body.Node.Model("case_lid", Containers.Hinge);
        root.Add(new ItemContainerSoloView
        {
            Container = body.Node, Lid = lid, LidEmblem = lid.Node.Pivot("Emblem", new(0, .2f, .38f)).Hang(new Renderer()),
            Outline = Outlined(root, body, lid), AudioSource = root.Speaker(),
            FocusEffect = root.Looping(EffectLooks.LootBeam(RarityLook.Common)),
        });
        return root;
    }

    private void UpdatePreview()
    {
        // A null kind leaves the last settings in place, while a kind without an entry in the
        // table falls back to Plain.
        if (KindOfLoot() is { } type)
            _currentItemContainerSettings = Array.Find(SettingsByType, settings => settings.ItemType == type) ?? Plain;

        var look = _currentItemContainerSettings;
        // Gives .75 for Small, .9 for Medium and 1.05 for Big.
        Container.LocalScale = new(.75f + .15f * (int)look.ContainerSize);
        Lid.SharedMaterials = [ViewPieces.Painted(look.LidColor)];
        LidEmblem.Mesh = look.LidEmblem is { } model ? Mesh.Of(model) : null;
        if (LidEmblem.Mesh is { } emblem) LayFlat(emblem.Bounds);
    }

    /// <summary>What kind of item the case holds, or held before it was emptied. Null: it was never filled.</summary>
    private ItemType? KindOfLoot()
    {
        // The first item speaks for the whole case.
        if (Q.FP.TryGet(Entity, out Inventory inventory) && Q.FP.Heap.List(inventory.InventoryItems) is { Count: > 0 } items)
            return items[0].Config.Find(Q.FP)?.ItemType;
        // An emptied case has no item left to tell its kind, so the kind kept in the container
        // component is used. All names no single kind and counts as unknown.
        return Q.FP.TryGet(Entity, out Container box) && box.Kind != ItemType.All ? box.Kind : null;
    }

    /// <summary>Lays the emblem on the lid: with its thinnest side up and its longest across, pressed like a relief.</summary>
    private void LayFlat(Bounds bounds)
    {
        var size = bounds.Max - bounds.Min;
        var isLong = size.Z > 1.5f * size.X;
        var turn = isLong ? Angles.Rotation(0, 90, 90) : Angles.Rotation(size.Y < size.Z / 2 ? 0 : -90, 0, 0);
        var lying = Vector3.Abs(Vector3.Transform(size, turn));
        // One factor for both directions keeps the proportions while the emblem fits into .9 by
        // .56. An emblem that lies 1.8 wide and .7 deep gets min(.5, .8) = .5.
        var scale = MathF.Min(.9f / lying.X, .56f / lying.Z);
        LidEmblem.Node.LocalRotation = turn;
        // The node's position is applied after its rotation, so the centre has to be turned as
        // well before it is moved to the pivot.
        LidEmblem.Node.LocalPosition = -Vector3.Transform(bounds.Centre, turn);
        // The scale goes on the parent, so that it acts along the axes of the lid whichever way
        // the emblem is turned. The height is scaled apart from the rest and comes out at .14.
        LidEmblem.Node.Parent!.LocalScale = new(scale, .14f / lying.Y, scale);
    }

    private void ShowOpen()
    {
        Swing(Lid.Node);
        Outline.Enabled = false;
    }

    private void Open(bool isLocal)
    {
        ShowOpen();
        OfferAgain();
        AudioSource.PlayOneOf(OpenAudioClips);
        if (!isLocal) return;
        // AvoidQuestProgression holds back only the notice: the local player still gets the XP.
        if (!AvoidQuestProgression) OnOpenSoloContainerLocal.Raise();
        Reward();
        FocusEffect?.Stop();
    }
}
