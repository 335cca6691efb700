namespace Draskel.Client;

public enum ItemContainerSize { SMALL = 0, MEDIUM = 1, BIG = 2 }

/// <summary>A case that is opened once. Its size, the colour of its lid and the emblem on it tell what kind of thing it holds.</summary>
public sealed class ItemContainerSoloView : ContainerView
{
    /// <summary><c>lidEmblem</c>: a model, which lies flat on the lid.</summary>
    public sealed record ItemContainerSettings(ItemType itemType, string label, ItemContainerSize containerSize, string? lidEmblem,
        Color lidColor);

    static readonly ItemContainerSettings plain = new(ItemType.None, "Container", ItemContainerSize.SMALL, null, new(130, 152, 180));

    static readonly ItemContainerSettings[] itemContainerSettings =
    [
        new(ItemType.Weapon, "Weapon Container", ItemContainerSize.BIG, "rifle", new(255, 160, 80)),
        new(ItemType.Armor, "Armor Container", ItemContainerSize.BIG, "vest", new(150, 200, 255)),
        new(ItemType.Passive, "Gear Container", ItemContainerSize.MEDIUM, "dasher_boots", new(190, 140, 255)),
        new(ItemType.QuickActionItem, "Supply box", ItemContainerSize.MEDIUM, "grenade", new(170, 225, 130)),
        new(ItemType.Coin, "Gold Container", ItemContainerSize.SMALL, "coin", new(90, 110, 160)),
    ];

    ItemContainerSettings _currentItemContainerSettings = plain;

    public static Notice OnOpenSoloContainerLocal { get; } = new();

    public override string Name => _currentItemContainerSettings.label;
    public required Node container { get; init; }
    public required Renderer lid { get; init; }
    public required Renderer lidEmblem { get; init; }
    public ParticleEffect? _focusEffect { get; init; }
    public bool _avoidQuestProgression { get; init; }

    /// <summary>Shows a beam of light that draws the eye to the case.</summary>
    public void DisplayFocus() => _focusEffect?.Play();

    protected override void OnCreated() => EntityView.Instantiated.Subscribe(this, _ => UpdatePreview());

    protected override void OnEnabled()
    {
        Hear<EventInventoryItemAdded>(static e => e.targetInventory.Owner, _ => UpdatePreview());
        Hear<EventInteraction>(static e => e.Entity, used => Open(Q.IsMe(used.Actor)));
    }

    protected override void OnStarted()
    {
        if (IsOpen) ShowOpen();
    }

    [Template("box_solo")]
    static Node Build()
    {
        var root = new Node("Case") { new EntityView(), Touchable(1.2f, 1, .8f) };
        var body = root.Model("crate_body");
        var lid = body.Node.Model("case_lid", Containers.Hinge);
        root.Add(new ItemContainerSoloView
        {
            container = body.Node, lid = lid, lidEmblem = lid.Node.Pivot("Emblem", new(0, .2f, .38f)).Hang(new Renderer()),
            _outline = Outlined(root, body, lid), _audioSource = root.Speaker(),
            _focusEffect = root.Looping(EffectLooks.LootBeam(RarityLook.Common)),
        });
        return root;
    }

    void UpdatePreview()
    {
        if (KindOfLoot() is { } type)
            _currentItemContainerSettings = Array.Find(itemContainerSettings, settings => settings.itemType == type) ?? plain;

        var look = _currentItemContainerSettings;
        container.LocalScale = new(.75f + .15f * (int)look.containerSize);
        lid.SharedMaterials = [ViewPieces.Painted(look.lidColor)];
        lidEmblem.Mesh = look.lidEmblem is { } model ? Mesh.Of(model) : null;
        if (lidEmblem.Mesh is { } emblem) LayFlat(emblem.Bounds);
    }

    /// <summary>What kind of item the case holds, or held before it was emptied. Null: it was never filled.</summary>
    ItemType? KindOfLoot()
    {
        if (Q.FP.TryGet(Entity, out Inventory inventory) && Q.FP.Heap.List(inventory.InventoryItems) is { Count: > 0 } items)
            return items[0].Config.Find(Q.FP)?.ItemType;
        return Q.FP.TryGet(Entity, out Container box) && box.kind != ItemType.ALL ? box.kind : null;
    }

    /// <summary>Lays the emblem on the lid: with its thinnest side up and its longest across, pressed like a relief.</summary>
    void LayFlat(Bounds bounds)
    {
        var size = bounds.Max - bounds.Min;
        var isLong = size.Z > 1.5f * size.X;
        var turn = isLong ? Angles.Rotation(0, 90, 90) : Angles.Rotation(size.Y < size.Z / 2 ? 0 : -90, 0, 0);
        var lying = Vector3.Abs(Vector3.Transform(size, turn));
        var scale = MathF.Min(.9f / lying.X, .56f / lying.Z);
        lidEmblem.Node.LocalRotation = turn;
        lidEmblem.Node.LocalPosition = -Vector3.Transform(bounds.Centre, turn);
        lidEmblem.Node.Parent!.LocalScale = new(scale, .14f / lying.Y, scale);
    }

    void ShowOpen()
    {
        Swing(lid.Node);
        _outline.Enabled = false;
    }

    void Open(bool isLocal)
    {
        ShowOpen();
        OfferAgain();
        _audioSource.PlayOneOf(_openAudioClips);
        if (!isLocal) return;
        if (!_avoidQuestProgression) OnOpenSoloContainerLocal.Raise();
        Reward();
        _focusEffect?.Stop();
    }
}
