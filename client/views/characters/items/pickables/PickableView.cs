namespace Draskel.Client;

/// <summary>Shows an item on the ground: how it is thrown out, how it lies in the light of its rarity, and how it flies to the character that takes it.</summary>
public partial class PickableView : SessionCallbacks
{
    private const float JumpSeconds = .5f, JumpHeight = 1, OutlineWidth = 2, BeamShare = .875f, LabelDistance = 3, LabelHeight = 2;

    private static readonly Vector3 Resting = new(0, .1f, 0), Floating = new(0, .42f, 0);

    /// <summary>How an item moves while it jumps. In each pair, the first number is the share of the time that is over, and the second one the share of the way
    /// that the item has gone. It is slowest halfway, so that it seems to hang in the air.</summary>
    private static readonly Curve JumpCurve = new(new(0, 0), new(.3f, .38f), new(.7f, .62f), new(1, 1));

    /// <summary>Makes coins glow. They get no highlight after their fall, and dull gold is hard to see on sand.</summary>
    private static readonly Material[] Shining = [new() { ["_EmissionColor"] = new(70, 48, 0) }];

    private enum Kind { Item, Coin, Heal }

    private readonly EntityView _entityView = new();
    private readonly Node _pivot = new("Pivot"), _pickableParent = new("Model") { LocalPosition = Floating };
    private readonly SinRotate _sinRotator = new() { YAxisSetting = new(22, 1.6f), ZAxisSetting = new(5, 2.3f), Enabled = false };
    private readonly Outline _outline = new() { Width = 0, Enabled = false };
    private readonly Trail _trailEffect = new() { Emitting = false, Seconds = .25f, Width = .2f };
    private readonly InspectableController _inspectableController = new();
    private Node? _lootBeamEffect;
    private Kind _kind;

    /// <summary>The local player has picked up an item.</summary>
    public static Notice<PickableView, Pickable> OnPickablePickedUpLocalEvent { get; } = new();

    /// <summary>Coins that were picked up have reached their picker: how many, and which character.</summary>
    public static Notice<int, EntityHandle> OnCoinPickedUpEvent { get; } = new();

    /// <summary>The template of the item that lies here. Null until it has appeared.</summary>
    public ItemView? Item { get; private set; }

    private Rarity Rarity => Item?.ItemConfig?.Rarity ?? Rarity.Common;

    /// <summary><c>source</c>: where the item is thrown out from. Null: it has been lying here.</summary>
    public void Show(ItemView item, int stackSize, Vector3? source = null)
    {
        Item = item;
        _kind = item switch { CoinView => Kind.Coin, HealView => Kind.Heal, _ => Kind.Item };
        var quality = GameSettings.Instance.GetQualityData(Rarity);
        var model = item.GetPickablePreviewTransform(stackSize).ShowUnder(_pickableParent);
        _outline.Color = quality.Color;
        _outline.Renderers = [.. model.AllInChildren<Renderer>()];
        if (_kind == Kind.Coin) _outline.Renderers[0].SharedMaterials = Shining;
        _trailEffect.Material["_BaseColor"] = GameSettings.Instance.GetQualityData(EffectRarity).Color;

        if ((_kind == Kind.Item || stackSize > 1) && quality.PickableBeamPrefab is { } beam)
        {
            _lootBeamEffect = Content.New(beam, Node);
            _lootBeamEffect.LocalScale = Vector3.Zero;
        }
        ShowLabel(stackSize);
        if (source is { } place) JumpOut(place);
        else Highlight();
    }

    public virtual void SetHighlight(bool value, float duration, Vector3 beamSize)
    {
        Tweens.Kill(_pivot);
        Tweens.Kill(_outline);
        _trailEffect.Emitting = _sinRotator.Enabled = value;
        _outline.Enabled = true;
        Tweens.To(_outline, () => _outline.Width, width => _outline.Width = width, value ? OutlineWidth : 0, duration)
            .From(value ? 0 : OutlineWidth);

        if (_lootBeamEffect == null) return;
        Tweens.Kill(_lootBeamEffect);
        _lootBeamEffect.Scale(value ? beamSize * BeamShare : Vector3.Zero, duration).Ease(value ? Ease.OutBack : Ease.InBack);
    }

    protected override void OnCreated() => _entityView.Instantiated.Subscribe(this, game => Run(Appear(game.Verified)));

    protected override void OnStarted()
    {
        SimulationEvents.Subscribe<EventOnPickablePickedUp>(this, e => { if (e.PickableEntity == _entityView.Entity) OnPickedUp(e); });
        SimulationEvents.Subscribe<EventPickablePickUpAttemptFailed>(this, e => { if (e.PickableEntity == _entityView.Entity) Hop(); });
    }

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);

    [Template("pickable")]
    private static Node Build() => new PickableView().BuildParts();

    private Node BuildParts()
    {
        _pickableParent.Add(_sinRotator);
        _pivot.Add(_pickableParent);
        _pivot.Add(new Node("Trail") { LocalPosition = Floating, Components = { _trailEffect } });
        _pivot.Add(_outline);
        return new("Pickable") { _entityView, this, _inspectableController, _pivot };
    }

    /// <summary>Waits until the item is in the verified frame: a predicted one may turn out to be something else.</summary>
    private IEnumerator<Wait> Appear(Frame verified)
    {
        Pickable pickable;
        while (!verified.TryGet(_entityView.Entity, out pickable)) yield return Wait.Frame;
        if (ItemManager.GetItem(pickable.InventoryItem.Config.Id) is not { } item) yield break;

        // If the entity that dropped the item is gone already, the item comes from its own place.
        var source = pickable.Source.IsNone ? (Vector3?)null : (EntityViews.Find(pickable.Source)?.Node ?? Node).Position;
        Show(item, pickable.InventoryItem.StackSize, source);
    }

    private void ShowLabel(int stackSize)
    {
        var text = stackSize > 1 ? $"{stackSize}x {Item!.Name}" : _kind == Kind.Item ? Item!.Name : "";
        _inspectableController.Setup(LabelDistance, text, LabelHeight, GameSettings.Instance.GetQualityData(Rarity).TextGradient);
    }

    private void Highlight() => SetHighlight(true, JumpSeconds, Vector3.One);

    private void JumpOut(Vector3 source)
    {
        _pivot.Position = source;
        _trailEffect.Clear();
        _trailEffect.Emitting = true;
        _pickableParent.Scale(Vector3.One, JumpSeconds).From(Vector3.Zero);
        if (_kind == Kind.Coin)
            Tweens.To(_pivot, static () => 0f, turn => _pickableParent.LocalEuler = new(turn, 0, 0), 360f, JumpSeconds).Ease(JumpCurve);

        // The jump is relative to this view instead of the world: the view may still be gliding from the item's predicted place to the true one.
        var jump = _pivot.LocalJump(Resting, JumpHeight, 1, JumpSeconds).Ease(JumpCurve);
        if (_kind == Kind.Item) jump.OnComplete(Highlight);
    }

    /// <summary>Lets the item hop when the player couldn't pick it up.</summary>
    private void Hop()
    {
        Tweens.Kill(_pivot, complete: true);
        _pivot.LocalJump(Vector3.Zero, JumpHeight, 1, JumpSeconds).Ease(JumpCurve);
    }
}
