namespace Draskel.Client;

/// <summary>What a family of maps sounds like. The music is a list of layers: calm, fight, boss.</summary>
public sealed record BiomeData(Clip soundAmbianceAudioClip, string[] musicalAmbianceAudioClip, Clip[] randomlyPlayedSoundEffectsAudioClips)
{
    static readonly Clip[] onSand = [new("step.sand")], onStone = [new("step.stone")], onMetal = [new("step.metal")];

    /// <summary>What footsteps sound like on the maps of this biome.</summary>
    public static Clip[] StepsOn(string biome) => biome switch
    {
        "desert" or "lobby" => onSand,
        "scifi" or "transit" => onMetal,
        _ => onStone,
    };

    /// <summary>Finds the sounds of a biome by the name that maps give. Null: designers haven't given it any.</summary>
    public static BiomeData? Of(string biome) => Content.Asset<Dictionary<string, BiomeData>>("biomeSounds").GetValueOrDefault(biome);
}
