using System.Globalization;
using System.Text;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Headless.Maps;

/// <summary>A map from above as SVG: what stands there, where agents walk, and where players, loot and enemies come.</summary>
internal sealed class MapPicture
{
    private const double Edge = 2.5;

    private readonly MapDefinition _map;
    private readonly StringBuilder _text = new();
    private readonly double _width;
    private readonly double _depth;

    private MapPicture(MapDefinition map)
    {
        _map = map;
        (_width, _depth) = (Number(map.Size.X) + 2 * Edge, Number(map.Size.Y) + 2 * Edge);
    }

    public static string Draw(MapDefinition map) => new MapPicture(map).Draw();

    private string Draw()
    {
        var scale = Math.Clamp(1000 / Math.Max(_width, _depth), 8, 24);
        Add($"<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 {_width} {_depth}\" ");
        Add($"width=\"{_width * scale:f0}\" height=\"{_depth * scale:f0}\" font-family=\"Roboto,sans-serif\">");
        Add($"<rect width=\"100%\" height=\"100%\" fill=\"#1A212E\"/>");
        Add($"<rect x=\"{Edge}\" y=\"{Edge}\" width=\"{Number(_map.Size.X)}\" height=\"{Number(_map.Size.Y)}\" fill=\"#2B3444\"/>");
        DrawGround();
        DrawObstacles();
        DrawPoints();
        foreach (var place in _map.Places)
        {
            Add($"<text x=\"{X(place.X)}\" y=\"{Z(place.Z)}\" font-size=\"{(_width > 60 ? 2.1 : 1.1)}\" font-weight=\"700\" text-anchor=\"middle\" ");
            Add($"fill=\"#FFF8E8\" stroke=\"#10141C\" stroke-width=\".4\" paint-order=\"stroke\">{place.Name.Replace("&", "&amp;")}</text>");
        }

        Add($"</svg>");
        return _text.ToString();
    }

    /// <summary>Draws the ground: sand-coloured outdoors, blue in houses, and red where agents can't get to it from the rest of the map.</summary>
    private void DrawGround()
    {
        foreach (var mesh in _map.NavMeshes)
        {
            var triangles = Enumerable.Range(0, mesh.TriangleCount).Select(mesh.Triangle).ToArray();
            var outdoors = triangles.Where(triangle => triangle.Region == NavMesh.NoRegion)
                .CountBy(triangle => triangle.Island).MaxBy(island => island.Value).Key;
            foreach (var (a, b, c, region, island) in triangles)
            {
                var fill = region != NavMesh.NoRegion ? "#6F8FB8" : island == outdoors ? "#C9A877" : "#D8483C";
                Add($"<path d=\"M{X(a.X)} {Z(a.Z)}L{X(b.X)} {Z(b.Z)}L{X(c.X)} {Z(c.Z)}Z\" ");
                Add($"fill=\"{fill}\" stroke=\"#A98B5E\" stroke-width=\".06\" stroke-linejoin=\"round\"/>");
            }
        }
    }

    private void DrawObstacles()
    {
        foreach (var house in _map.Houses)
        {
            // Draws only the house's walls, so that the ground inside stays visible.
            Box(house.X, house.Z, house.Width - Fixed.Half, house.Depth - Fixed.Half, 0, "none", "stroke=\"#8C4A3A\" stroke-width=\".5\"");
        }

        foreach (var block in _map.Low) Box(block.X, block.Z, block.Width, block.Depth, block.Yaw ?? 0, "#8FA86A");
        foreach (var block in _map.Blocks) Box(block.X, block.Z, block.Width, block.Depth, block.Yaw ?? 0, "#5A4636");
        foreach (var round in _map.Rounds) Dot(round.X, round.Z, Number(round.Radius), "#5A4636");
        foreach (var gate in _map.Gates) Box(gate.At.X, gate.At.Z, gate.Size.X, gate.Size.Z, 0, "#F29A2E");
    }

    private void DrawPoints()
    {
        foreach (var door in _map.EntityPrototypes.Where(entity => entity.Find<DoorPrototype>() != null))
        {
            var place = door.Find<Transform3DPrototype>()!.Position;
            Dot(place.X, place.Z, .5, "#FFC53D");
        }

        foreach (var exit in _map.Exits)
        {
            Dot(exit.X, exit.Y, 3, "#5DF5DA", "fill-opacity=\".25\" stroke=\"#12806E\" stroke-width=\".35\"");
            Add($"<text x=\"{X(exit.X)}\" y=\"{Z(exit.Y)}\" dy=\".85\" font-size=\"2.4\" font-weight=\"700\" text-anchor=\"middle\" fill=\"#0E4A40\">H</text>");
        }

        foreach (var device in _map.Interactables) Dot(device.X, device.Y, .5, "#FF8A3D", "stroke=\"#10141C\" stroke-width=\".15\"");
        foreach (var loot in _map.Loot)
        {
            var (size, fill) = loot.Amount switch
            {
                LootAmount.VeryBig => (2, "#FFB300"),
                LootAmount.Big => (Fixed.Ratio(3, 2), "#A64DFF"),
                _ => (1, "#3F8CFF"),
            };
            Box(loot.X, loot.Z, size, size, 45, loot.Type == LootPointType.Safe ? "#FFFFFF" : fill,
                "stroke=\"#10141C\" stroke-width=\".2\"");
        }

        foreach (var boss in _map.Bosses) Dot(boss.X, boss.Y, 1.2, "#FF4B4B", "stroke=\"#10141C\" stroke-width=\".3\"");
        foreach (var entity in _map.Entities) Dot(entity.At.X, entity.At.Z, .5, "#E23B2E", "stroke=\"#10141C\" stroke-width=\".15\"");
        foreach (var spawn in _map.Spawns) Dot(spawn.X + Fixed.Half, spawn.Y, 1.2, "#2FD6B8", "stroke=\"#F3EFE6\" stroke-width=\".35\"");
    }

    private void Box(Fixed x, Fixed z, Fixed width, Fixed depth, int yaw, string fill, string more = "")
    {
        var (w, d) = (Number(width), Number(depth));
        Add($"<rect x=\"{-w / 2}\" y=\"{-d / 2}\" width=\"{w}\" height=\"{d}\" transform=\"translate({X(x)} {Z(z)}) rotate({yaw})\" fill=\"{fill}\" ")
            .Append(more).AppendLine("/>");
    }

    private void Dot(Fixed x, Fixed z, double radius, string fill, string more = "") =>
        Add($"<circle cx=\"{X(x)}\" cy=\"{Z(z)}\" r=\"{radius}\" fill=\"{fill}\" ").Append(more).AppendLine("/>");

    private StringBuilder Add(FormattableString text) =>
        _text.Append(text.ToString(CultureInfo.InvariantCulture)).Append(text.Format.EndsWith('>') ? "\n" : "");

    private double X(Fixed x) => Math.Round(Number(x - _map.Center.X) + _width / 2, 3);
    private double Z(Fixed z) => Math.Round(_depth / 2 - Number(z - _map.Center.Y), 3);
    private static double Number(Fixed value) => value.Raw / 65536.0;
}
