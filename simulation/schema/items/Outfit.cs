namespace Draskel.Simulation;

/// The state of a character's clothes.
[Record]
public partial struct Outfit
{
    public AssetRefOutfitConfig Config;
    public EntityHandle Owner;
}

[AssetReference(typeof(OutfitConfig))] public partial struct AssetRefOutfitConfig;

/// A character put an outfit on.
[Event(128)] public partial class EventOutfitEquipped { public EntityHandle owner; public Outfit Outfit; }

/// A character took its outfit off.
[Event(129)] public partial class EventOutfitUnequipped { public EntityHandle owner; public Outfit Outfit; }
