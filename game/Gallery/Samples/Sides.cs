using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// Who is who, in the open and behind a house: the player, his mate, a rival and an enemy.
static class Sides
{
    [Scene("look/sides")]
    static Node Build() => Of(Play);

    static IEnumerable<Wait> Play(Stagehand stage)
    {
        // North of the old market's longest house, on the map of the first raid.
        foreach (var (name, x, z) in new[] { ("in the open", 0f, 0f), ("behind a house", -8 - stage.Middle.X, 22.4f - stage.Middle.Z) })
        {
            stage.Clear();
            stage.Walk(x, z);
            Still(stage.Put("enemy_pistol", x + 2.6f, z));
            Still(Join(stage.Put("bot_easy", x - 1.4f, z), team: Q.FV.Ref<PlayerLink>(Q.Me).TeamID));
            Still(Join(stage.Put("bot_easy", x + 1.3f, z), team: 7));
            yield return Wait.Seconds(2);
            yield return Show(name);
        }
    }

    static EntityHandle Join(EntityHandle character, short team)
    {
        Q.FV.Set(character, new PlayerLink { UserID = "Bot", TeamID = team, Character = character });
        return character;
    }

    static void Still(EntityHandle character) => Q.FV.Remove<HFSMAgent>(character);
}
