using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows how players tell the local player, his mate, an opponent and an enemy apart, in the open and behind a house.</summary>
internal static class Sides
{
    [Scene("look/sides")]
    private static Node Build() => Of(Play);

    private static IEnumerable<Wait> Play(TestRaidSetup stage)
    {
        // The place behind a house: just north of a long one at the old market, in the desert.
        var (houseX, houseZ) = (-8 - stage.Middle.X, 22.4f - stage.Middle.Z);
        foreach (var (name, x, z) in new[] { ("in the open", 0f, 0f), ("behind a house", houseX, houseZ) })
        {
            stage.Clear();
            stage.Walk(x, z);
            Q.FV.Remove<HFSMAgent>(stage.Put("enemy_pistol", x + 2.6f, z));
            Mate(stage, x - 1.4f, z);
            Rival(stage, x + 1.3f, z);
            yield return Wait.Seconds(2);
            yield return Show(name);
        }

        // Leaves the player alone with an enemy that stays close to the wall.
        foreach (var bot in TestRaidSetup.All<PlayerCharacter>()) stage.Move(bot, 0, -30);
        stage.Clear();
        stage.Walk(houseX, houseZ + .4f);
        var runner = stage.Put("enemy_fodder", houseX, houseZ - .45f);
        for (var frame = 0; frame < 70; frame++)
        {
            stage.Move(runner, houseX, houseZ - .45f);
            yield return Wait.Frame;
        }
        yield return Show("attacked from behind a house");
    }

    /// <summary>Adds a character in the player's team, which stands still.</summary>
    public static EntityHandle Mate(TestRaidSetup stage, float x, float z) => Join(stage, x, z, Q.FV.Ref<PlayerLink>(Q.Me).TeamId);
    public static EntityHandle Rival(TestRaidSetup stage, float x, float z) => Join(stage, x, z, team: 7);

    private static EntityHandle Join(TestRaidSetup stage, float x, float z, short team)
    {
        var character = stage.Put("bot_easy", x, z);
        Q.FV.Set(character, new PlayerLink { UserId = "Bot", TeamId = team, Character = character });
        Q.FV.Remove<HFSMAgent>(character);
        return character;
    }
}
