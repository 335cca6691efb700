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

    /// By the name that maps give as their biome. None for one that designers haven't given a sound.
    public static BiomeData? Of(string biome) => Content.Asset<Dictionary<string, BiomeData>>("biomeSounds").GetValueOrDefault(biome);
}
