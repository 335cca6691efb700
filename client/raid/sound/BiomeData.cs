namespace Draskel.Client;

/// What a family of maps sounds like. The music is a list of layers: calm, fight, boss.
public sealed record BiomeData(Clip soundAmbianceAudioClip, string[] musicalAmbianceAudioClip, Clip[] randomlyPlayedSoundEffectsAudioClips)
{
    static readonly Clip[] onSand = [new("step.sand")], onStone = [new("step.stone")], onMetal = [new("step.metal")];

    /// What footsteps sound like there.
    public static Clip[] StepsOn(string biome) => biome switch
    {
        "desert" or "lobby" => onSand,
        "scifi" or "transit" => onMetal,
        _ => onStone,
    };

    /// Finds the sounds of a biome by the name that maps give. Null: designers haven't given it any.
    public static BiomeData? Of(string biome) => Content.Asset<Dictionary<string, BiomeData>>("biomeSounds").GetValueOrDefault(biome);
}
