using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows small components that a scene or a menu can use. Each one repeats its effect.</summary>
static class Attractions
{
    static readonly Vector3 middle = new(4, 0, 4);

    [Scene("look/attractions")]
    static Node Build()
    {
        var sun = new Light();
        var ring = new CircularDispatcher { Arc = 360 };
        var around = new Node("Spread out") { LocalPosition = middle + new Vector3(-3.5f, 0, 0), Components = { ring } };
        for (var i = 0; i < 6; i++) around.Add(new Node { Thing("barrel", new(0, 0, 1.6f), 1) });

        var preview = new EnemyPreview();
        var overlay = new Overlay();
        return new Node
        {
            Town.RaidCamera(middle), new Node { new Landscape { Map = "desert" } },
            new Node("Sun") { LocalEuler = new(52, -38, 0), Components = { sun, new DirectionalLightController { _directionalLight = sun } } },
            around,
            Thing("heal_kit", middle + new Vector3(0, .2f, 1.5f), 2, new EffectShake()),
            Thing("station", middle + new Vector3(3, 0, 0), 1.2f, new Gyrotation { speed = 1 }),
            new Node("Show") { new Show(overlay, preview) },
            new UiRect("Screen", At.Full())
            {
                new Canvas(), preview.Dress(At.BottomRight(-230, 250, 400, 440)), overlay.Dress(At.BottomLeft(230, 250, 400, 440)),
            },
        };
    }

    static Node Thing(string model, Vector3 at, float size, params Component[] tricks)
    {
        var node = new Node(model) { LocalPosition = at, LocalScale = new(size), Components = { new Renderer { Mesh = Mesh.Of(model) } } };
        foreach (var trick in tricks) node.Add(trick);
        return node;
    }

    sealed class Show(Overlay overlay, EnemyPreview preview) : Component
    {
        static readonly string[] enemies = ["boss_juggernaut", "enemy_sniper", "enemy_brute"];

        int turn;

        protected override void OnStarted() => Invoke(Next, 0, every: 2);

        /// <summary>Pretends that the player tilts his device to and fro.</summary>
        protected override void OnFrame() => Device.RotationRate = new Vector3(MathF.Sin(Clock.Time * 3), MathF.Cos(Clock.Time * 2), 0) * 2;

        void Next()
        {
            preview.SetPreview(Content.Build(enemies[turn % enemies.Length]).InChildren<EnemyView>()!);
            if (turn++ % 2 == 0) overlay.Show();
            else overlay.Hide();
            var wave = LightningShockwaveEffectController.Build(range: 2.4f, seconds: 2);
            wave.LocalPosition = middle + new Vector3(0, 0, -3);
            Scenes.Add(wave);
        }
    }
}
