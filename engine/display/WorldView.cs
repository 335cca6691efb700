using System.Numerics;
using Draskel.Engine.Maps;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;

namespace Draskel.Engine.Display;

/// <summary>The world as the game's camera sees it: a landscape, and the models, effects and lights on it.</summary>
internal sealed class WorldView(MeshLibrary meshes) : IDisposable
{
    /// <summary>The middle of the area with shadows lies this far beyond the camera's focus, because more of the ground is seen in the upper part of the
    /// picture.</summary>
    private const float ShadowsAhead = 1.5f;

    private readonly Lazy<WorldRenderer> _renderer = new(static () => new(FrameOutput.Quality));
    private Stage _stage = new(meshes);
    private Landscape? _landscape;
    private MapScene? _map;
    private float _preparedAt;

    public DrawCount Count => _renderer.IsValueCreated ? _renderer.Value.Count : default;

    /// <summary>Prepares the next picture of the world. Call it before a render target is opened: shadows are drawn into a target of their own.</summary>
    public void Prepare(Camera camera)
    {
        Land();
        _stage.BeginFrame();
        _stage.Aspect = camera.Aspect;
        _stage.Camera = camera.Drawing;
        _stage.Focus = AxisConversion.Of(CameraRig.Focus);
        _stage.ShadowCenter = _stage.Focus + Level(_stage.Camera.Target - _stage.Camera.Position) * ShadowsAhead;

        // Counts the time since the world was last drawn, even if a screen has covered the world since then: roofs go on opening behind the screen.
        _map?.Update(_stage.Focus, Clock.Time - _preparedAt);
        _preparedAt = Clock.Time;
        StageFiller.Lights(_stage, camera.Mask);
        StageFiller.Models(_stage, camera.Mask & ~StageFiller.Interface, _map);
        StageFiller.Effects(_stage, camera.Mask & ~StageFiller.Interface);
        _renderer.Value.DrawShadows(_stage);
    }

    public void Draw() => _renderer.Value.Draw(_stage);

    public void Dispose()
    {
        if (_renderer.IsValueCreated) _renderer.Value.Dispose();
        _stage.Dispose();
    }

    /// <summary>Changes the map when another landscape has been switched on, or the last one has been switched off.</summary>
    private void Land()
    {
        var next = VisibleObjects.Landscapes.Count > 0 ? VisibleObjects.Landscapes[^1] : null;
        if (next != _landscape)
        {
            _stage.Dispose();
            _stage = new(meshes);
            _landscape = next;
            _map = null;
            Build();
            // The last map's meshes are garbage now. A raid allocates so little that .NET would hardly ever collect them by itself.
            MemoryTrimmer.GiveBack();
        }
        if (_landscape != null) _map?.OpenGates(_landscape.OpenGates);
    }

    /// <summary>Builds the map from the landscape's shapes. This is a method of its own, so that no local variable of <c>Land</c> keeps the shapes in memory
    /// when <c>GiveBack</c> frees what is no longer used.</summary>
    private void Build()
    {
        if (_landscape?.Take() is { } built) _map = new(_stage, built);
    }

    private static Vector3 Level(Vector3 direction) => direction.Y < -.99f * direction.Length()
        ? -Vector3.UnitZ
        : Vector3.Normalize(direction with { Y = 0 });
}
