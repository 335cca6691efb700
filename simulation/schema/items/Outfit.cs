namespace Draskel.Simulation;

/// <summary>The state of a character's clothes.</summary>
[Record]
public partial struct Outfit
{
    public AssetRefOutfitConfig Config;
    public EntityHandle Owner;
}

[AssetReference(typeof(OutfitConfig))] public partial struct AssetRefOutfitConfig;

/// <summary>A character put an outfit on.</summary>
[Event(128)] public partial class EventOutfitEquipped { public EntityHandle Owner; public Outfit Outfit; }

/// <summary>A character took its outfit off.</summary>
[Event(129)] public partial class EventOutfitUnequipped { public EntityHandle Owner; public Outfit Outfit; }
