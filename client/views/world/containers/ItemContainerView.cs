namespace Draskel.Client;

/// <summary>A box that several players may search. Its outline tells whether it is new, opened or empty.</summary>
public class ItemContainerView : ContainerView
{
    const float CloseDelay = .5f;

    bool firstInteraction = true;

    public static Notice OnOpenContainerLocal { get; } = new();

    public override string Name => _name;
    public required string _name { get; init; }
    public bool _closeIfEmpty { get; init; } = true;
    public Color _newColor { get; init; } = Untouched;
    public Color _openedColor { get; init; } = Color.White;
    public Color _emptyColor { get; init; } = new(120, 120, 128);
    public Node? _lid { get; init; }

    /// <summary>The glow inside the box, which is shown while items are left.</summary>
    public required Node _loot { get; init; }

    /// <summary>The local player is looking into the box.</summary>
    public bool isOpenByPlayer { get; private set; }

    protected override void Offer(InteractionPrompts offers)
    {
        if (Q.FP.TryGet(Entity, out Container box) && !(box.triggeredOpening && box.openingTimer > 0))
            offers.ShowOpenContainerButton(Entity, Name, isSoloContainer: false);
    }

    protected override void OnCreated() => _outline.Color = _newColor;

    protected override void OnEnabled()
    {
        Hear<EventInteraction>(static e => e.Entity, used => OnInteraction(Q.IsMe(used.Actor)));
        Hear<EventContainerOpened>(static e => e.container, _ => OnContainerOpened());
        Hear<EventContainerEmpty>(static e => e.container, _ => OnContainerEmpty());
        Hear<EventInventoryItemAdded>(static e => e.targetInventory.Owner, _ => OnFilledAgain());
        SimulationEvents.Subscribe<EventInteractionEnded>(this, ended => isOpenByPlayer = isOpenByPlayer && !Q.IsMe(ended.Actor));
        SimulationEvents.Subscribe<EventKilled>(this, killed =>
        {
            if (isOpenByPlayer && Q.IsMe(killed.character)) CloseScreen();
        });
    }

    protected override void OnStarted()
    {
        if (!IsOpen) return;
        firstInteraction = false;
        OnContainerOpened();
        if (Q.FP.TryGet(Entity, out Inventory inventory) && Q.FP.Heap.List(inventory.InventoryItems).Count == 0) ShowEmpty();
    }

    protected virtual void OnContainerOpened()
    {
        if (_loot.Active) _outline.Color = _openedColor;
        if (_lid != null) Swing(_lid);
    }

    [Template("box_crate")]
    static Node Crate() => Chest("Crate", 1);

    [Template("box_small")]
    static Node SmallBox() => Chest("Box", .7f);

    static Node Chest(string name, float size)
    {
        var root = new Node(name) { new EntityView(), Touchable(1.2f * size, size, .8f * size) };
        var model = root.Model("crate_body");
        model.Node.LocalScale = new(size);
        var lid = model.Node.Model("crate_lid", Containers.Hinge);
        root.Add(new ItemContainerView
        {
            _name = name, _outline = Outlined(root, model, lid), _audioSource = root.Speaker(), _lid = lid.Node,
            _loot = model.Node.Model("crate_loot").Node,
        });
        return root;
    }

    void OnInteraction(bool isLocal)
    {
        if (isLocal) OnOpenContainerLocal.Raise();
        if (firstInteraction && isLocal) Reward();
        firstInteraction = false;

        // Whether the local player looks into the box now. A player who has only started to cut a safe open doesn't.
        if (isLocal) isOpenByPlayer = Q.FP.TryGet(Entity, out Interactable box) && Q.IsMe(box.User);
        _audioSource.PlayOneOf(_openAudioClips);
    }

    void OnContainerEmpty()
    {
        ShowEmpty();
        if (_closeIfEmpty) Invoke(CloseScreen, CloseDelay);
    }

    /// <summary>Shows the box as filled again: a player has put something into it after it was empty.</summary>
    void OnFilledAgain()
    {
        if (_loot.Active) return;
        _outline.Color = _openedColor;
        _loot.Active = true;
    }

    void ShowEmpty()
    {
        _outline.Color = _emptyColor;
        _loot.Active = false;
    }

    /// <summary>Closes the inventory if it shows this box, for example when another player has emptied it.</summary>
    void CloseScreen()
    {
        if (isOpenByPlayer) UIManager.Instance?.GetScreen<InventoryScreen>()?.Hide();
    }
}
