/*
 * Shows a box that can be searched again and again, and tracks whether the local player is looking
 * into it. Simulation events drive the changes while the view is enabled, and OnStarted reads the
 * frame to catch up with a box that was opened or emptied before. The loot node's active flag
 * serves as the state "not empty", and the outline colour follows it. Subclasses extend the
 * opening through OnContainerOpened, which runs both for the live event and for the catch-up.
 */
namespace Draskel.Client;

/// <summary>A box that several players may search. Its outline tells whether it is new, opened or empty.</summary>
public class ItemContainerView : ContainerView
{
    private const float CloseDelay = .5f;

    private bool _firstInteraction = true;

    public static Notice OnOpenContainerLocal { get; } = new();

    public override string Name => UsualName;
    public required string UsualName { get; init; }
    public bool CloseIfEmpty { get; init; } = true;
    public Color NewColor { get; init; } = Untouched;
    public Color OpenedColor { get; init; } = Color.White;
    public Color EmptyColor { get; init; } = new(120, 120, 128);
    public Node? Lid { get; init; }

    /// <summary>The glow inside the box, which is shown while items are left.</summary>
    public required Node Loot { get; init; }

    /// <summary>The local player is looking into the box.</summary>
    public bool IsOpenByPlayer { get; private set; }

    protected override void Offer(InteractionPrompts offers)
    {
        // Unlike the base, this doesn't ask whether the box is open, so it can be offered many
        // times. It is held back only while a triggered opening still has time on its timer.
        if (Q.FP.TryGet(Entity, out Container box) && !(box.TriggeredOpening && box.OpeningTimer > 0))
            offers.ShowOpenContainerButton(Entity, Name, isSoloContainer: false);
    }

    protected override void OnCreated() => Outline.Color = NewColor;

    protected override void OnEnabled()
    {
        Hear<EventInteraction>(static e => e.Entity, used => OnInteraction(Q.IsMe(used.Actor)));
        // The box owns the opened inventory, and opened.Owner is the one who opened it. The flag
        // is kept with "or", so that another player who opens the same box doesn't clear it.
        Hear<EventInventoryOpened>(static e => e.OpenedInventory.Owner, opened => IsOpenByPlayer = IsOpenByPlayer || Q.IsMe(opened.Owner));
        Hear<EventContainerOpened>(static e => e.Container, _ => OnContainerOpened());
        Hear<EventContainerEmpty>(static e => e.Container, _ => OnContainerEmpty());
        Hear<EventInventoryItemAdded>(static e => e.TargetInventory.Owner, _ => OnFilledAgain());
        Hear<EventInventoryItemMoved>(static e => e.TargetInventory.Owner, _ => OnFilledAgain());
        // This handler isn't tied to the box: it goes by the actor alone, so another player's
        // leaving changes nothing.
        SimulationEvents.Subscribe<EventInteractionEnded>(this, ended => IsOpenByPlayer = IsOpenByPlayer && !Q.IsMe(ended.Actor));
        SimulationEvents.Subscribe<EventKilled>(this, killed =>
        {
            if (IsOpenByPlayer && Q.IsMe(killed.Character)) CloseScreen();
        });
    }

    protected override void OnStarted()
    {
        if (!IsOpen) return;
        // Someone has opened the box before, so the next interaction must not count as the first
        // and bring XP.
        _firstInteraction = false;
        OnContainerOpened();
        if (Q.FP.TryGet(Entity, out Inventory inventory) && Q.FP.Heap.List(inventory.InventoryItems).Count == 0) ShowEmpty();
    }

    protected virtual void OnContainerOpened()
    {
        // With the loot hidden the box is known to be empty, and its empty colour stays.
        if (Loot.Active) Outline.Color = OpenedColor;
        if (Lid != null) Swing(Lid);
    }

    [Template("box_crate")]
    private static Node Crate() => Chest("Crate", 1);

    [Template("box_small")]
    private static Node SmallBox() => Chest("Box", .7f);

    private static Node Chest(string name, float size)
    {
        var root = new Node(name) { new EntityView(), Touchable(1.2f * size, size, .8f * size) };
        var model = root.Model("crate_body");
        model.Node.LocalScale = new(size);
        var lid = model.Node.Model("crate_lid", Containers.Hinge);
        root.Add(new ItemContainerView
        {
            UsualName = name, Outline = Outlined(root, model, lid), AudioSource = root.Speaker(), Lid = lid.Node,
            Loot = model.Node.Model("crate_loot").Node,
        });
        return root;
    }

    private void OnInteraction(bool isLocal)
    {
        if (isLocal) OnOpenContainerLocal.Raise();
        // The reward needs the first interaction of all players. If another player was first, the
        // local one still raises the notice but gets no XP.
        if (_firstInteraction && isLocal) Reward();
        _firstInteraction = false;
        AudioSource.PlayOneOf(OpenAudioClips);
    }

    private void OnContainerEmpty()
    {
        ShowEmpty();
        // CloseScreen checks IsOpenByPlayer when the delay is over, so a player who has left by
        // then isn't affected.
        if (CloseIfEmpty) Invoke(CloseScreen, CloseDelay);
    }

    /// <summary>Shows the box as filled again: a player has put something into it after it was empty.</summary>
    private void OnFilledAgain()
    {
        // The item events also come for a box that isn't empty. Returning here lets an untouched
        // box keep NewColor while it is being filled.
        if (Loot.Active) return;
        Outline.Color = OpenedColor;
        Loot.Active = true;
    }

    private void ShowEmpty()
    {
        Outline.Color = EmptyColor;
        Loot.Active = false;
    }

    /// <summary>Closes the inventory if it shows this box, for example when another player has emptied it.</summary>
    private void CloseScreen()
    {
        if (IsOpenByPlayer) UIManager.Instance?.GetScreen<InventoryScreen>()?.Hide();
    }
}
