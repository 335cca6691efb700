namespace Draskel.Client;

/// <summary>What a family of maps sounds like. The music is a list of layers: calm, fight, boss.</summary>
public sealed record BiomeData(Clip SoundAmbianceAudioClip, string[] MusicalAmbianceAudioClip, Clip[] RandomlyPlayedSoundEffectsAudioClips)
{
    private static readonly Clip[] OnSand = [new("step.sand")], OnStone = [new("step.stone")], OnMetal = [new("step.metal")];

    /// <summary>What footsteps sound like on the maps of this biome.</summary>
    public static Clip[] StepsOn(string biome) => biome switch
    {
        "desert" or "lobby" => OnSand,
        "scifi" or "transit" => OnMetal,
        _ => OnStone,
    };

    /// <summary>Finds the sounds of a biome by the name that maps give. Null: designers haven't given it any.</summary>
    public static BiomeData? Of(string biome) => Content.Asset<Dictionary<string, BiomeData>>("biomeSounds").GetValueOrDefault(biome);
}
