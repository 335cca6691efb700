using System.Numerics;
using Draskel.Engine.Figures;
using Draskel.Engine.Maps;
using Draskel.Engine.Rendering;

namespace Draskel.Engine.Display;

/// <summary>Collects the models, effects and lights that are switched on, and adds them to a stage, which a <c>WorldRenderer</c> draws.</summary>
internal static class StageFiller
{
    /// <summary>The layer of models that screens show. The world's cameras leave it out.</summary>
    public const int Interface = 1 << 5;

    /// <summary>In the world, a model above the height <c>Invisible</c> isn't drawn, and one between <c>Visible</c> and <c>Invisible</c> is see-through. So
    /// things that come down from above the camera fade in.</summary>
    private const float Invisible = 12, Visible = 10;

    /// <summary><c>map</c>: where the models stand. Null: before a plain background.</summary>
    public static void Models(Stage stage, int mask, MapScene? map)
    {
        var view = new ViewFrustum(stage.ToPicture);
        foreach (var renderer in VisibleObjects.Renderers)
            if ((mask >> renderer.Node.Layer & 1) != 0) Add(stage, renderer, view, map);
        foreach (var outline in VisibleObjects.Outlines)
            if (outline.Width > 0) Add(stage, outline, mask, view);
    }

    public static void Effects(Stage stage, int mask)
    {
        foreach (var effect in VisibleObjects.Effects)
            if ((mask >> effect.Node.Layer & 1) != 0) effect.Draw(stage);
        foreach (var shape in VisibleObjects.Shapes)
            if ((mask >> shape.Node.Layer & 1) != 0) shape.Draw(stage);
    }

    public static void Lights(Stage stage, int mask)
    {
        stage.HasShadows = true;
        foreach (var light in VisibleObjects.Lights)
        {
            if ((light.Mask & mask) == 0) continue;
            var color = new Vector3(light.Color.R, light.Color.G, light.Color.B) / 255;
            color *= color * light.Intensity;
            if (light.Range > 0) stage.Lamps.Add(AxisConversion.Of(light.Node.Position), light.Range, color);
            else Shine(stage, light, color);
        }
    }

    private static void Shine(Stage stage, Light sun, Vector3 color)
    {
        var towards = -AxisConversion.Of(sun.Node.Forward);
        stage.Sunlight = color;
        stage.HasShadows = sun.Shadows;
        if (towards.Y > .1f) stage.TowardsSun = towards;
    }

    private static void Add(Stage stage, Renderer renderer, in ViewFrustum view, MapScene? map)
    {
        if (renderer.Mesh?.OnCard() is not { } model || renderer.Material is not { } material) return;
        var bounds = renderer.Bounds;
        var middle = AxisConversion.Of(bounds.Centre);
        var opacity = 1f;
        if (map != null) opacity = Math.Clamp((Invisible - bounds.Min.Y) / (Invisible - Visible), 0, 1);
        if (renderer is { Mesh.Body: not null, ShinesThrough: false }) opacity *= map?.OpacityUnderRoof(middle) ?? 1;
        if (opacity == 0) return;

        var isGhost = material.IsGhost || opacity < 1;
        var isSeen = view.Sees(middle, bounds.Radius);
        var throwsShadow = renderer.CastShadows && !isGhost && stage.IsNearShadows(middle, bounds.Radius);
        if (!isSeen && !throwsShadow) return;

        var showing = !throwsShadow ? ShadowMode.InPicture : isSeen ? ShadowMode.InBoth : ShadowMode.AsShadow;
        Add(isGhost ? stage.Ghosts : stage.Painted, renderer, model, material.Paint(opacity), showing);
        if (renderer.Mesh.Body is { Plan: not BodyPlan.Hovering } body && renderer.CastShadows)
            StandOnGround(stage, renderer.Node, body.Size);
    }

    private static void Add(Stage stage, Outline outline, int mask, in ViewFrustum view)
    {
        var color = new Vector3(outline.Color.R, outline.Color.G, outline.Color.B) / 255;
        var line = new Vector4(color, outline.Width * Outline.Step);
        foreach (var renderer in outline.Renderers)
        {
            if (renderer is not { IsOn: true } || (mask >> renderer.Node.Layer & 1) == 0) continue;
            if (renderer.Mesh?.OnCard() is not { } model || renderer.Material is not { IsGhost: false } material) continue;
            if (!view.Sees(AxisConversion.Of(renderer.Bounds.Centre), renderer.Bounds.Radius)) continue;
            Add(stage.Shells, renderer, model, line, ShadowMode.InPicture);
            Add(stage.Outlined, renderer, model, material.Paint(), ShadowMode.InPicture);
        }
    }

    private static void Add(PaintedModels models, Renderer renderer, FigureModel model, Vector4 paint, ShadowMode showing)
    {
        if (renderer.Mesh!.Body == null)
        {
            models.Add(model, AxisConversion.OfModel(renderer.Node.World), paint, showing);
            return;
        }
        var figure = renderer.Bones.Length == 0
            ? models.Figures.Add(model, Poses.Idle, AxisConversion.OfModel(renderer.Node.World), paint)
            : models.Figures.Add(model, renderer.Bones, paint);
        figure.ShinesThrough = renderer.ShinesThrough;
    }

    /// <summary>Draws the dark patch under a figure, which shrinks while the figure rises.</summary>
    private static void StandOnGround(Stage stage, Node node, float size)
    {
        var at = node.Position;
        if (at.Y < 8) stage.Effects.ContactShadow(AxisConversion.Of(at) with { Y = 0 }, size * (1 - at.Y / 8));
    }
}
