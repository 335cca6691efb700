using System.Numerics;

namespace Draskel.Engine.Tests.World;

public sealed class CameraTests : FrameTest
{
    private static readonly Vector2 Window = new(1600, 900);

    private static Node Looking(Vector3 from, Vector3 euler) =>
        InScene(new Node("Camera") { LocalPosition = from, LocalEuler = euler, Components = { new Camera() } });

    [Theory]
    [InlineData(1, 0, 0, 1, 0)]    // +x stands on the right
    [InlineData(0, 1, 0, 0, 1)]    // up is up
    [InlineData(0, 0, 5, 0, 1)]    // farther away is higher, seen from above
    [InlineData(-1, 0, 0, -1, 0)]
    public void The_axes_run_as_games_count_them(float x, float y, float z, int right, int up)
    {
        var camera = Looking(new(0, 10, -10), new(45, 0, 0)).Get<Camera>()!;

        var offset = camera.ToViewport(new(x, y, z)) - camera.ToViewport(Vector3.Zero);

        Assert.Equal((right, up), (MathF.Sign(MathF.Round(offset.X, 4)), MathF.Sign(MathF.Round(offset.Y, 4))));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(30, 140)]
    public void A_ray_through_a_pixel_meets_what_is_shown_there(float pitch, float yaw)
    {
        Input.Window = Window;
        Frame();
        var camera = Looking(new(3, 8, -2), new(pitch, yaw, 0)).Get<Camera>()!;
        var thing = camera.ThroughPixel(new(200, 700)).At(12);

        var seen = camera.ToViewport(thing);

        Assert.Equal(200, seen.X * Window.X, .1f);
        Assert.Equal(700, seen.Y * Window.Y, .1f);
    }

    [Fact]
    public void A_camera_sees_what_reaches_into_its_picture()
    {
        var camera = Looking(new(0, 0, -10), default).Get<Camera>()!;
        var crate = InScene(new Node { new Renderer { Mesh = Mesh.Built(shape => shape.At(0, .45f, 0).Box(.9f, .9f, .9f, 0)) } });

        Assert.True(camera.Sees(crate.Get<Renderer>()!));
        crate.Position = new(20, 0, 0);
        Assert.False(camera.Sees(crate.Get<Renderer>()!));
        crate.Position = new(0, 0, -20);
        Assert.False(camera.Sees(crate.Get<Renderer>()!));
    }
}
