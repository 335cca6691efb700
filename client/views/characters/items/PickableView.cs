namespace Draskel.Client;

/// Shows an item on the ground, in the light of its rarity.
public sealed class PickableView : SessionCallbacks
{
    readonly Node turning = new("Item") { LocalPosition = new(0, .35f, 0) };

    [Template("pickable")]
    static Node Build() => new("Pickable") { new EntityView(), new PickableView() };

    protected override void OnCreated()
    {
        Node.Add(turning);
        Node.Get<EntityView>()!.Instantiated.Subscribe(this, Show);
    }

    protected override void OnFrame() => turning.LocalEuler = new(0, Clock.Time * 60 % 360, 0);

    void Show(Game game)
    {
        var item = game.Predicted.Ref<Pickable>(Node.Get<EntityView>()!.Entity).InventoryItem;
        if (item.Config.Find(game.Predicted) is not { } config) return;
        turning.Add(new Renderer { Mesh = Mesh.Of(ItemPictures.ModelOf(config)) });
        if (config.Rarity > 0) Node.Add(new ParticleEffect { Look = EffectLooks.LootBeam((RarityLook)(int)config.Rarity), Loop = true, PlayWhenEnabled = true });
    }
}

/// How items look on the ground and in lists.
static class ItemPictures
{
    /// Outfits all look like a folded suit.
    public static string ModelOf(ItemConfig config) => config is OutfitConfig ? "vest" : config.ID;
}
