using System.Numerics;
using Draskel.Engine.Figures;
using Draskel.Engine.Maps;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;

namespace Draskel.Client.Gallery.Worlds;

/// More than any raid shows at once: 150 characters on the run among 400 props.
sealed class Crowd(Stage stage, MeshLibrary meshes) : World(stage, meshes)
{
    const int Characters = 150, Props = 400, Columns = 15;

    static readonly string[] Kinds = ["gunner", "runner", "sniper", "grenadier", "bot", "dog", "juggernaut"];
    static readonly string[] Things = ["wooden_crate", "barrel", "pot", "cone", "rock", "sandbags", "box_small", "bush"];

    public override void Build()
    {
        Stage.Mood = DesertTown.Light with { FogRange = new(12, 24) };
        Stage.Follow(Vector3.Zero);
        var map = NewMap(DesertTown.Ground);
        map.Ground();
        map.Finish();
    }

    public override void Draw(float time)
    {
        for (var i = 0; i < Props; i++)
        {
            float x = (i % 25 - 12) * .95f, z = (i / 25 - 9) * .95f;
            Stage.Models.Add(Things[i % Things.Length], Place.At(x + .4f * Chance.At(i, 1), 0, z, 0, i * 50, scale: .45f));
        }
        for (var i = 0; i < Characters; i++) DrawRunner(i, time);
    }

    void DrawRunner(int i, float time)
    {
        float x = (i % Columns - Columns / 2) * 1.5f, z = (i / Columns - 6) * 1.5f;
        var run = Gait.Run.After(time * 4 + i * .37f, Poses.Run, Vector2.UnitY);
        var kind = Kinds[i % Kinds.Length];
        Put(kind, kind == "dog" ? Gait.Trot.AfterOnFours(time * 4 + i, Poses.DogRun) : run, x, z, i * 73);
    }
}
