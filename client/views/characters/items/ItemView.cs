using Draskel.Engine.Models;

namespace Draskel.Client;

/// <summary>What an item is called and how it is shown: in hands, on the ground, in lists. There is a template for each item, named by its id.</summary>
public class ItemView : SessionCallbacks
{
    /// <summary>Shown in place of a missing model.</summary>
    private const string AnyWeapon = "pistol", AnyThing = "crate_body";

    /// <summary>How large stacks are on the ground. Coins fall singly, in these amounts (<c>PickableSystem</c>), or in larger heaps.</summary>
    private static readonly (int Amount, float Size)[] Heaps = [(5, .5f), (25, .58f), (50, .66f)];

    private ItemConfig? _itemConfig;

    public string Name => Data.Name;
    public string Description => Data.Description;
    public bool HideOnStash => Data.HideOnStash;
    public bool IsDroppable => Data.IsDroppable;

    /// <summary>The model's name in the catalogue of models.</summary>
    public string Model { get; private set; } = "";
    public AssetRefItemConfig ItemConfigRef { get; private set; }
    public ItemConfig? ItemConfig => _itemConfig ??= GameAssets.All.Find<ItemConfig>(ItemConfigRef.Id);

    /// <summary>The item's model, below this view. Copies of the model are shown on the ground and in the HUD, each in a pose of its own.</summary>
    public PreviewTransform PreviewTransform { get; private set; } = null!;

    /// <summary>How one item lies on the ground. The item's middle is at the node, so that the item can turn around its own middle.</summary>
    public PreviewTransform PickablePreviewTransform => field ??= Lying(SizeOnGround);

    public PreviewTransformAmountPair[] PluralityPickablePreviewTransforms => field ??= ItemConfig is { MaxStackSize: > 1 }
        ? [.. Heaps.Select(heap => new PreviewTransformAmountPair(heap.Amount, Lying(heap.Size)))]
        : [];

    protected ItemViewData Data { get; private set; } = null!;

    /// <summary>Degrees. On the ground, the item's front looks up to the camera.</summary>
    protected virtual Vector3 RotationOnGround => new(-30, 180, 0);
    protected virtual float SizeOnGround => ItemConfig is { SizeX: > 1 } or { SizeY: > 1 } ? .85f : .7f;

    /// <summary>How a stack of this many items lies on the ground. Amounts without a pose of their own have that of the largest stack.</summary>
    public PreviewTransform GetPickablePreviewTransform(int amount)
    {
        if (amount < 2 || PluralityPickablePreviewTransforms is not [.., var last] pairs) return PickablePreviewTransform;
        return (Array.Find(pairs, pair => pair.Amount == amount) ?? last).PreviewTransform;
    }

    /// <summary>The price in gold. <c>multiplierToRemove</c>: a surcharge, as a share of the price.</summary>
    public Price GetPriceShop(float multiplierToRemove)
    {
        var amount = GameAssets.Only<BalancingSettings>().GetPriceShop(ItemConfig);
        return new(ResourceManager.Instance!.Gold.ResourceData, (int)(amount + amount * multiplierToRemove));
    }

    /// <summary>What kind of view an item needs.</summary>
    public static Type KindFor(ItemConfig config) => config switch
    {
        HitScanWeaponConfig => typeof(HitScanWeaponView),
        ProjectileWeaponConfig => typeof(ProjectileWeaponView),
        AreaOfEffectWeaponConfig => typeof(AreaOfEffectWeaponView),
        QuickActionItemConfig => typeof(QuickActionItemView),
        PassiveItemConfig => typeof(PassiveItemView),
        OutfitConfig => typeof(OutfitView),
        CoinConfig => typeof(CoinView),
        HealConfig => typeof(HealView),
        _ => typeof(ItemView),
    };

    /// <summary>The class that shows an item. Null: there is no such view.</summary>
    public static Type? KindOf(ItemViewData data) =>
        typeof(ItemView).Assembly.GetType($"{typeof(ItemView).Namespace}.{data.View}") is { IsAbstract: false } kind
        && kind.IsAssignableTo(typeof(ItemView)) ? kind : null;

    internal static Node Build(string id, ItemViewData data)
    {
        var kind = KindOf(data)
            ?? throw new InvalidDataException($"itemViews.json: \"{id}\" wants the view \"{data.View}\". Name ItemView or a class below it.");

        var view = (ItemView)Activator.CreateInstance(kind)!;
        var model = data.Model ?? id;
        if (!Catalogues.Models.Has(model))
        {
            Log.Error($"There is no model \"{model}\" for \"{id}\". ./play check says what to write.");
            model = view is WeaponView ? AnyWeapon : AnyThing;
        }
        var preview = Content.Make(() => new Node("Preview") { new Renderer { Mesh = Mesh.Of(model) } });
        view.Data = data;
        view.Model = model;
        view.PreviewTransform = new(preview);
        view.ItemConfigRef = new() { Id = AssetGuid.Of(id) };

        var root = new Node(id) { view };
        view.BuildParts();
        return root;
    }

    /// <summary>Adds the parts of the template below the view's node. Here that is only the model. Weapons add more, such as a muzzle.</summary>
    protected virtual void BuildParts() => Node.Add(PreviewTransform.Preview);

    private PreviewTransform Lying(float size) => PreviewTransform.Fitted(PreviewTransform.Preview, size, RotationOnGround);
}

public sealed class ArmorView : ItemView;
public sealed class TrinketView : ItemView;
public sealed class UtilityView : ItemView;

public sealed class HealView : ItemView
{
    protected override float SizeOnGround => .55f;
}

public sealed class CoinView : ItemView
{
    protected override Vector3 RotationOnGround => default;
    protected override float SizeOnGround => .42f;
}

/// <summary>An outfit, which names the clothes of a character. A character's figure is one mesh that includes the clothes, so the outfit's own model is only
/// shown as an item.</summary>
public sealed class OutfitView : ItemView
{
    /// <summary>The name of the clothes, as <c>CharacterAppearance.Outfit</c> takes it.</summary>
    public string Outfit => Data.Outfit;

    /// <summary>The outfit's headgear is shown even if the player hides helmets.</summary>
    public bool ForceHelmet => Data.ForceHelmet;
}
