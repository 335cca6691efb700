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
sealed class MapCard(string picture) : Scene
{
    const float Side = 896, MarkedSide = 1400;

    static readonly Color shape = Colors.Hex(0xFF3A2E), spawn = Colors.Hex(0x2FD6B8), exit = Colors.Hex(0x5DF5DA), loot = Colors.Hex(0xFFC53D),
        device = Colors.Hex(0xFF8A3D), door = Colors.Hex(0x9B6BFF), boss = Colors.Hex(0xE23B2E),
        story = Colors.Hex(0xFFFFFF);

    static readonly (string Name, Color Color)[] legend =
        [("Spawn", spawn), ("Exit", exit), ("Loot", loot), ("Device", device), ("Door", door), ("Boss", boss), ("Kept free", shape),
            ("Of the story", story)];

    public static bool HasMarks { get; set; }

    public override Rect Canvas => HasMarks ? new(0, 0, MarkedSide, MarkedSide) : new(0, 0, Side, Side);

    public override void Draw(Painter paint, float time)
    {
        if (GameAssets.All.Find<MapDefinition>(picture.Split('/')[1]) is not { } map)
        {
            paint.Picture(picture, Canvas);
            return;
        }

        // Fits the map's longer side into the canvas, since not all maps are square.
        var (width, depth) = (map.size.X.ToFloat(), map.size.Y.ToFloat());
        var scale = Canvas.Width / MathF.Max(width, depth);
        paint.Picture(picture, Rect.Around(Canvas.Centre, width * scale, depth * scale));
        if (HasMarks) Mark(paint, map, scale);
    }

    void Mark(Painter paint, MapDefinition map, float scale)
    {
        foreach (var block in map.blocks) Outline(block.x, block.z, block.width, block.depth, block.yaw ?? 0, shape);
        foreach (var block in map.low) Outline(block.x, block.z, block.width, block.depth, block.yaw ?? 0, shape.Fade(.6f));
        foreach (var house in map.houses) Outline(house.x, house.z, house.width, house.depth, 0, door);
        foreach (var round in map.rounds) paint.Ring(At(round.x, round.z), round.radius.ToFloat() * scale, 2, shape);
        foreach (var place in map.exits) Sign(place.X, place.Y, exit, "H", 3);
        foreach (var place in map.interactables) Sign(place.X, place.Y, device, "", 1);
        foreach (var thing in map.loot)
        {
            var name = $"{thing.type} {(int)thing.amount}";
            paint.Fill(Rect.Around(At(thing.x, thing.z), paint.Width(Theme.Caption, name) + 12, 24), 4, loot);
            paint.Text(Theme.Caption, name, At(thing.x, thing.z), Theme.Ink, Align.Centre);
        }
        foreach (var place in map.bosses) Sign(place.X, place.Y, boss, "B", 2);
        for (var i = 0; i < map.spawns.Length; i++) Sign(map.spawns[i].X, map.spawns[i].Y, spawn, $"{i + 1}", 1.5f);
        foreach (var entity in map.Entities.Where(static entity => entity.Find<Door_Prototype>() != null))
            if (entity.Find<Transform3D_Prototype>()?.Position is { } place) Sign(place.X, place.Z, door, "", .8f);

        // Marks gates, the volumes of triggers, and entities that are on the map from the start. Most maps have none of these.
        foreach (var gate in map.gates) Outline(gate.at.X, gate.at.Z, gate.size.X, gate.size.Z, 0, story);
        foreach (var entity in map.entities) Sign(entity.at.X, entity.at.Z, story, "", .5f);
        foreach (var volume in map.triggers)
        {
            if (volume.radius > 0) paint.Ring(At(volume.at.X, volume.at.Z), volume.radius.ToFloat() * scale, 2, story);
            else Outline(volume.at.X, volume.at.Z, volume.size.X, volume.size.Z, 0, story);
            paint.Text(Theme.Caption, volume.name, At(volume.at.X, volume.at.Z), story, Align.Centre);
        }

        paint.Fill(new Rect(0, MarkedSide - 48, MarkedSide, 48), 0, Theme.Panel);
        var pen = new Vector2(16, MarkedSide - 24);
        foreach (var (name, color) in legend)
        {
            paint.Disc(pen, 8, color);
            pen.X += 44 + paint.Text(Theme.Caption, name, pen + new Vector2(16, 0), Theme.Text);
        }

        Vector2 At(Fixed x, Fixed z) => Canvas.Centre
            + new Vector2((x - map.center.X).ToFloat(), -(z - map.center.Y).ToFloat()) * scale;

        void Sign(Fixed x, Fixed z, Color color, string text, float radius)
        {
            paint.Disc(At(x, z), radius * scale, color.Fade(.45f));
            paint.Ring(At(x, z), radius * scale, 2, color);
            if (text.Length > 0) paint.Text(Theme.Label, text, At(x, z), Theme.Ink, Align.Centre);
        }

        void Outline(Fixed x, Fixed z, Fixed width, Fixed depth, int yaw, Color color)
        {
            var centre = At(x, z);
            using var turned = paint.Turned(centre, float.DegreesToRadians(yaw));
            paint.Stroke(Rect.Around(centre, width.ToFloat() * scale, depth.ToFloat() * scale), 0, 2, color);
        }
    }
}
