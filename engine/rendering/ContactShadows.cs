using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>Blurred footprints: the soft dark seam where cover meets the ground.</summary>
internal static unsafe class ContactShadows
{
    private const float PixelsPerUnit = 6.7f;
    private const int BlurRadius = 3, BlurPasses = 3;

    public static Texture2D Build(IEnumerable<Footprint> footprints, Footprint area)
    {
        int width = (int)(area.Width * PixelsPerUnit), height = (int)(area.Depth * PixelsPerUnit);
        var covered = new float[width * height];
        foreach (var footprint in footprints) Cover(covered, width, height, footprint, area);
        for (var pass = 0; pass < BlurPasses; pass++)
        {
            covered = Blur(covered, width, height, 1);
            covered = Blur(covered, height, width, width);
        }
        return Upload(covered, width, height);
    }

    private static void Cover(float[] covered, int width, int height, in Footprint footprint, in Footprint area)
    {
        float left = area.X - area.Width / 2, back = area.Z - area.Depth / 2;
        int lastX = Pixel(footprint.X + footprint.Reach - left, width), lastZ = Pixel(footprint.Z + footprint.Reach - back, height);
        for (var y = Pixel(footprint.Z - footprint.Reach - back, height); y <= lastZ; y++)
            for (var x = Pixel(footprint.X - footprint.Reach - left, width); x <= lastX; x++)
                if (footprint.Holds(left + (x + .5f) / PixelsPerUnit, back + (y + .5f) / PixelsPerUnit))
                    covered[y * width + x] = 1;

        static int Pixel(float position, int count) => Math.Clamp((int)(position * PixelsPerUnit), 0, count - 1);
    }

    /// <summary>Blurs a picture in one direction: each point becomes the mean of the points near it in its line. <c>step</c>: how much the index grows from one
    /// point of a line to the next. It is 1 for rows, and the picture's width for columns.</summary>
    private static float[] Blur(float[] from, int length, int lines, int step)
    {
        var to = new float[from.Length];
        var lineStep = step == 1 ? length : 1;
        Parallel.For(0, lines, line =>
        {
            var first = line * lineStep;
            float sum = 0;
            for (var i = -BlurRadius; i < length + BlurRadius; i++)
            {
                if (i + BlurRadius < length) sum += from[first + Math.Max(0, i + BlurRadius) * step];
                if (i - BlurRadius > 0) sum -= from[first + (i - BlurRadius - 1) * step];
                if (i >= 0 && i < length) to[first + i * step] = sum / (2 * BlurRadius + 1);
            }
        });
        return to;
    }

    private static Texture2D Upload(float[] covered, int width, int height)
    {
        var image = Raylib.GenImageColor(width, height, Color.Black);
        for (var i = 0; i < covered.Length; i++) ((Color*)image.Data)[i].R = (byte)(Math.Clamp(covered[i], 0, 1) * 255);
        var texture = Raylib.LoadTextureFromImage(image);
        Raylib.UnloadImage(image);
        Raylib.SetTextureFilter(texture, TextureFilter.Bilinear);
        Raylib.SetTextureWrap(texture, TextureWrap.Clamp);
        return texture;
    }
}
