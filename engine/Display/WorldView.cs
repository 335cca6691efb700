using System.Numerics;
using Draskel.Engine.Maps;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;

namespace Draskel.Engine.Display;

/// <summary>The world as the game's camera sees it: a landscape, and the models, effects and lights on it.</summary>
sealed class WorldView(MeshLibrary meshes) : IDisposable
{
    /// <summary>The middle of the area with shadows lies this far beyond the camera's focus, because more of the ground is seen in the upper part of the
    /// picture.</summary>
    const float ShadowsAhead = 1.5f;

    readonly Lazy<WorldRenderer> renderer = new(static () => new(FrameOutput.Quality));
    Stage stage = new(meshes);
    Landscape? landscape;
    MapScene? map;
    float preparedAt;

    public DrawCount Count => renderer.IsValueCreated ? renderer.Value.Count : default;

    /// <summary>Prepares the next picture of the world. Call it before a render target is opened: shadows are drawn into a target of their own.</summary>
    public void Prepare(Camera camera)
    {
        Land();
        stage.BeginFrame();
        stage.Aspect = camera.Aspect;
        stage.Camera = camera.Drawing;
        stage.Focus = AxisConversion.Of(CameraRig.Focus);
        stage.ShadowCenter = stage.Focus + Level(stage.Camera.Target - stage.Camera.Position) * ShadowsAhead;

        // Counts the time since the world was last drawn, even if a screen has covered the world since then: roofs go on opening behind the screen.
        map?.Update(stage.Focus, Clock.Time - preparedAt);
        preparedAt = Clock.Time;
        StageFiller.Lights(stage, camera.Mask);
        StageFiller.Models(stage, camera.Mask & ~StageFiller.Interface, map);
        StageFiller.Effects(stage, camera.Mask & ~StageFiller.Interface);
        renderer.Value.DrawShadows(stage);
    }

    public void Draw() => renderer.Value.Draw(stage);

    public void Dispose()
    {
        if (renderer.IsValueCreated) renderer.Value.Dispose();
        stage.Dispose();
    }

    /// <summary>Changes the map when another landscape has been switched on, or the last one has been switched off.</summary>
    void Land()
    {
        var next = VisibleObjects.Landscapes.Count > 0 ? VisibleObjects.Landscapes[^1] : null;
        if (next != landscape)
        {
            stage.Dispose();
            stage = new(meshes);
            landscape = next;
            map = null;
            Build();
            // The last map's meshes are garbage now. A raid allocates so little that .NET would hardly ever collect them by itself.
            MemoryTrimmer.GiveBack();
        }
        if (landscape != null) map?.OpenGates(landscape.OpenGates);
    }

    /// <summary>Builds the map from the landscape's shapes. This is a method of its own, so that no local variable of <c>Land</c> keeps the shapes in memory
    /// when <c>GiveBack</c> frees what is no longer used.</summary>
    void Build()
    {
        if (landscape?.Take() is { } built) map = new(stage, built);
    }

    static Vector3 Level(Vector3 direction) => direction.Y < -.99f * direction.Length()
        ? -Vector3.UnitZ
        : Vector3.Normalize(direction with { Y = 0 });
}
