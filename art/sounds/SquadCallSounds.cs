using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Audio.Synthesis;

namespace Draskel.Art;

/// <summary>The short calls of the squad, in a toy language: the tune carries the meaning, not the words.</summary>
public sealed class SquadCallSounds : SoundFamily
{
    private sealed record Call(string Id, string Words, double SecondsEach, params int[] Melody);

    private static readonly Call[] Calls =
    [
        new("affirmative", "o-ke", .14, 0, 5),
        new("negative", "nu-nu", .17, 3, -3),
        new("group_up", "he-yo-ko", .14, 4, 4, 9),
        new("white_flag", "o-o-no-no", .13, 7, 5, 3, -1),
        new("help", "a-yu-da", .13, 7, 12, 10),
        new("love", "mu-a-mo", .19, 0, 4, 2),
        new("danger", "ke-ke-ka", .09, 9, 9, 14),
        new("need_more_loot", "mo-lu-to", .14, 0, 0, 7),
        new("need_healing", "a-u-wa", .19, 7, 3, 0),
        new("take_this", "ta-da", .13, 2, 9),
        new("lets_draskel", "dra-ske-le", .15, 0, 5, 12),
    ];

    public override IEnumerable<SoundRecipe> Recipes =>
    [
        .. Calls.Select(call => Once($"bark.{call.Id}.male", Loudness.Call, random => Say(random, SpeechVoice.Man, call))),
        .. Calls.Select(call => Once($"bark.{call.Id}.female", Loudness.Call, random => Say(random, SpeechVoice.Woman, call))),
    ];

    private static SampleBuffer Say(SeededRandom random, SpeechVoice voice, Call call) =>
        voice.Say(random, call.Words, call.SecondsEach, call.Melody);
}
