/*
 * Draws a map's picture centred on a square canvas and, if asked, the designer's objects over it.
 * Draw looks the map up by the name inside the picture's path and works out one scale, in canvas
 * units per map unit. Picture and marks share that scale and the canvas centre, which is why they
 * line up. Mark then paints layer upon layer, so later kinds cover earlier ones, and the legend
 * comes last.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Screens;

/// <summary>A whole map from above, as large as players open it in a raid; menus shrink it. <c>HasMarks</c> adds spawn points, exits, loot and other things
/// that its designer has placed.</summary>
internal sealed class MapCard(string picture) : Scene
{
    private const float Side = 896, MarkedSide = 1400;

    private static readonly Color Shape = Colors.Hex(0xFF3A2E), Spawn = Colors.Hex(0x2FD6B8), Exit = Colors.Hex(0x5DF5DA), Loot = Colors.Hex(0xFFC53D),
        Device = Colors.Hex(0xFF8A3D), Door = Colors.Hex(0x9B6BFF), Boss = Colors.Hex(0xE23B2E),
        Story = Colors.Hex(0xFFFFFF);

    /// <summary>
    /// Static fields are set in the order they are written, so this must stay below the colours.
    /// Above them it would copy colours that aren't set yet.
    /// </summary>
    private static readonly (string Name, Color Color)[] Legend =
        [("Spawn", Spawn), ("Exit", Exit), ("Loot", Loot), ("Device", Device), ("Door", Door), ("Boss", Boss), ("Kept free", Shape),
            ("Of the story", Story)];

    /// <summary>
    /// Static, so one switch holds for all cards. It changes the size of the canvas too, not only
    /// what is drawn.
    /// </summary>
    public static bool HasMarks { get; set; }

    public override Rect Canvas => HasMarks ? new(0, 0, MarkedSide, MarkedSide) : new(0, 0, Side, Side);

    public override void Draw(Painter paint, float time)
    {
        // The map's name is the second part of the path: "a/rome" gives "rome". The path therefore
        // needs a slash. If no map has that name, the picture fills the whole canvas, unscaled by
        // any map size.
        if (GameAssets.All.Find<MapDefinition>(picture.Split('/')[1]) is not { } map)
        {
            paint.Picture(picture, Canvas);
            return;
        }

        // Fits the map's longer side into the canvas, since not all maps are square.
        var (width, depth) = (map.Size.X.ToFloat(), map.Size.Y.ToFloat());
        // The canvas is square, so its width serves for both directions. A map of 100 by 50 on a
        // side of 896 gets 8.96, and its picture is 896 by 448.
        var scale = Canvas.Width / MathF.Max(width, depth);
        paint.Picture(picture, Rect.Around(Canvas.Centre, width * scale, depth * scale));
        if (HasMarks) Mark(paint, map, scale);
    }

    private void Mark(Painter paint, MapDefinition map, float scale)
    {
        foreach (var block in map.Blocks) Outline(block.X, block.Z, block.Width, block.Depth, block.Yaw ?? 0, Shape);
        foreach (var block in map.Low) Outline(block.X, block.Z, block.Width, block.Depth, block.Yaw ?? 0, Shape.Fade(.6f));
        foreach (var house in map.Houses) Outline(house.X, house.Z, house.Width, house.Depth, 0, Door);
        foreach (var round in map.Rounds) paint.Ring(At(round.X, round.Z), round.Radius.ToFloat() * scale, 2, Shape);
        foreach (var place in map.Exits) Sign(place.X, place.Y, Exit, "H", 3);
        foreach (var place in map.Interactables) Sign(place.X, place.Y, Device, "", 1);
        foreach (var thing in map.Loot)
        {
            var name = $"{thing.Type} {(int)thing.Amount}";
            // The plate is as wide as the measured text plus 6 on either side, so it must be
            // measured in the same style as the text below.
            paint.Fill(Rect.Around(At(thing.X, thing.Z), paint.Width(Theme.Caption, name) + 12, 24), 4, Loot);
            paint.Text(Theme.Caption, name, At(thing.X, thing.Z), Theme.Ink, Align.Centre);
        }
        foreach (var place in map.Bosses) Sign(place.X, place.Y, Boss, "B", 2);
        for (var i = 0; i < map.Spawns.Length; i++) Sign(map.Spawns[i].X, map.Spawns[i].Y, Spawn, $"{i + 1}", 1.5f);
        // A door without a transform has no position to draw at, and is left out.
        foreach (var entity in map.EntityPrototypes.Where(static entity => entity.Find<DoorPrototype>() != null))
            if (entity.Find<Transform3DPrototype>()?.Position is { } place) Sign(place.X, place.Z, Door, "", .8f);

        // Marks gates, the volumes of triggers, and entities that are on the map from the start. Most maps have none of these.
        foreach (var gate in map.Gates) Outline(gate.At.X, gate.At.Z, gate.Size.X, gate.Size.Z, 0, Story);
        foreach (var entity in map.Entities) Sign(entity.At.X, entity.At.Z, Story, "", .5f);
        foreach (var volume in map.Triggers)
        {
            // A radius above zero means a round volume. Otherwise its size describes a box.
            if (volume.Radius > 0) paint.Ring(At(volume.At.X, volume.At.Z), volume.Radius.ToFloat() * scale, 2, Story);
            else Outline(volume.At.X, volume.At.Z, volume.Size.X, volume.Size.Z, 0, Story);
            paint.Text(Theme.Caption, volume.Name, At(volume.At.X, volume.At.Z), Story, Align.Centre);
        }

        // Painted after the marks, so it hides those in the lowest 48 units of the canvas.
        paint.Fill(new Rect(0, MarkedSide - 48, MarkedSide, 48), 0, Theme.Panel);
        var pen = new Vector2(16, MarkedSide - 24);
        foreach (var (name, color) in Legend)
        {
            paint.Disc(pen, 8, color);
            pen.X += 44 + paint.Text(Theme.Caption, name, pen + new Vector2(16, 0), Theme.Text);
        }

        // Z grows upwards on the card while the canvas's y grows downwards, hence the minus.
        Vector2 At(Fixed x, Fixed z) => Canvas.Centre
            + new Vector2((x - map.Center.X).ToFloat(), -(z - map.Center.Y).ToFloat()) * scale;

        void Sign(Fixed x, Fixed z, Color color, string text, float radius)
        {
            paint.Disc(At(x, z), radius * scale, color.Fade(.45f));
            paint.Ring(At(x, z), radius * scale, 2, color);
            if (text.Length > 0) paint.Text(Theme.Label, text, At(x, z), Theme.Ink, Align.Centre);
        }

        void Outline(Fixed x, Fixed z, Fixed width, Fixed depth, int yaw, Color color)
        {
            var centre = At(x, z);
            // The turn lasts until the method returns, so it covers the stroke but not the next
            // outline.
            using var turned = paint.Turned(centre, float.DegreesToRadians(yaw));
            paint.Stroke(Rect.Around(centre, width.ToFloat() * scale, depth.ToFloat() * scale), 0, 2, color);
        }
    }
}
