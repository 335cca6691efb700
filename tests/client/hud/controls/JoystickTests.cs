/*
 * Drives each kind of joystick with simulated fingers, or the mouse, and checks its direction, its
 * swipes and where its parts are drawn. A test builds its stick once with Lay, then moves a finger
 * with Touch and ends the press with Lift, each of which runs one frame so that the stick sees the
 * change. Positions are pixels from the stick's middle, so 50 pixels give a direction of .5. The
 * two rects are fields because xUnit creates a new instance for each test case.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>A stick of radius 100 in the lower left corner, its middle at pixel (256, 256).</summary>
public sealed class JoystickTests : ClientTest
{
    private static readonly Vector2 Middle = new(256);

    private readonly UiRect _background = new(At.Size(200, 200)), _handle = new(At.Size(80, 80));

    [Fact]
    public void The_dead_zone_swallows_a_press_only_until_it_has_been_left()
    {
        var stick = Lay(new FixedJoystick { Background = _background, Handle = _handle, DeadZone = -.2f });
        // The same 10 pixels give 0 at first and .1 after the finger has been at 50. Lifting it
        // brings the dead zone back.
        Assert.Equal([0, .5f, .1f], [Touch(stick, 10, 0).X, Touch(stick, 50, 0).X, Touch(stick, 10, 0).X], Near);
        Lift();
        Assert.Equal(Vector2.Zero, Touch(stick, 10, 0));
    }

    [Theory]
    [InlineData(AxisOptions.Both, 10, 0, 1)]
    [InlineData(AxisOptions.Both, 30, 1, 1)]
    [InlineData(AxisOptions.Both, -90, -1, 0)]
    [InlineData(AxisOptions.Both, 170, 0, -1)]
    [InlineData(AxisOptions.Horizontal, 10, 1, 0)]
    [InlineData(AxisOptions.Vertical, 100, 0, -1)]
    public void Snapping_gives_eight_directions_or_the_two_of_an_axis(AxisOptions axes, float degreesFromUp, float x, float y)
    {
        var stick = Lay(new FixedJoystick { Background = _background, Handle = _handle, SnapX = true, SnapY = true, AxisOptions = axes });
        // Angles run clockwise from up, hence sine for X and cosine for Y. At 10 degrees X is only
        // .14, which snaps to 0 with both axes but to 1 when the horizontal one is alone.
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degreesFromUp));
        Assert.Equal(new(x, y), Touch(stick, 80 * sin, 80 * cos));
    }

    [Theory]
    [InlineData(true, 8, 60, true)]
    [InlineData(true, 16, 60, false)]   // too slow
    [InlineData(true, 8, 45, false)]    // too short
    [InlineData(false, 8, 60, false)]   // the mouse never flicks
    public void A_quick_far_flick_of_a_finger_is_a_swipe_for_one_frame(bool isFinger, int frames, float pixels, bool swipes)
    {
        var stick = Lay(new FixedJoystick { Background = _background, Handle = _handle });
        var (told, flagged) = (new List<Vector2>(), false);
        stick.OnSwipe.Subscribe(this, told.Add);
        // Reads the flag inside the event, because it is already false again when Lift returns.
        stick.OnPointerUpEvent.Subscribe(this, () => flagged = stick.HasSwiped);

        // The finger lands at its final place and doesn't move, so the swipe's .6 is its distance
        // from the middle, 60 of 100 pixels.
        if (isFinger) Input.Touches.Add(new(0, Middle + new Vector2(pixels, 0)));
        else (Input.Mouse, Input.LeftButton) = (Middle + new Vector2(pixels, 0), true);
        Frame(frames);
        Lift();

        Assert.Equal(swipes ? [.6f] : [], told.Select(swipe => swipe.X), Near);
        Assert.Equal((swipes, false), (flagged, stick.HasSwiped));
    }

    [Fact]
    public void After_a_hard_reset_the_finger_has_to_land_anew()
    {
        var stick = Lay(new FixedJoystick { Background = _background, Handle = _handle });
        Touch(stick, 50, 0);
        stick.HardReset();
        // Touch replaces the finger without a frame in between, so for the stick it is still the
        // old press. Only the frame in Lift, without a finger, lets the next one count.
        Assert.Equal((Vector2.Zero, Vector2.Zero), (Touch(stick, 70, 0), _handle.Anchored));
        Lift();
        Assert.Equal(.7f, Touch(stick, 70, 0).X, .001f);
    }

    [Fact]
    public void A_dynamic_stick_lands_under_the_finger_is_pulled_along_and_goes_back()
    {
        var stick = Lay(new DynamicJoystick { Background = _background, Handle = _handle, Anchor = DynamicJoystick.Side.Left });
        stick.HandleRange = .5f;
        Assert.Equal(Vector2.Zero, Touch(stick, 40, 0));
        // The stick landed at 40. At 240 the finger is 200 away, so the background follows until
        // it is one radius behind, at 140. The handle moves 100 * .5 = 50 within it, because of
        // HandleRange.
        Assert.Equal([1, 140, 50], [Touch(stick, 240, 0).X, _background.Anchored.X, _handle.Anchored.X], Near);
        Lift();
        Assert.Equal((Vector2.Zero, Vector2.Zero), (stick.Direction, _background.Anchored));
    }

    [Theory]
    [InlineData(JoystickType.Fixed, 0, true)]
    [InlineData(JoystickType.Floating, 40, false)]
    [InlineData(JoystickType.Dynamic, 140, false)]
    public void A_variable_stick_behaves_as_the_kind_that_it_is_set_to(JoystickType type, float pulledTo, bool showsAtRest)
    {
        // Both touches belong to one press: a fixed stick stays at 0, a floating one stays where
        // the finger landed, and a dynamic one is pulled along.
        var stick = Lay(new VariableJoystick { Background = _background, Handle = _handle });
        stick.SetMode(type);
        Touch(stick, 40, 0);
        Touch(stick, 240, 0);
        Assert.True(_background.Active);
        Assert.Equal(pulledTo, _background.Anchored.X, .01f);
        Lift();
        Assert.Equal(showsAtRest, _background.Active);
    }

    /// <summary>
    /// Call it once per test, before any touch. The handle becomes a child of the background, so
    /// its position is relative to it. The surrounding area is 300 wide, so a drag to 240 leaves it
    /// while the press goes on.
    /// </summary>
    private T Lay<T>(T stick) where T : Joystick
    {
        _background.Add(_handle);
        InScene(new Canvas(), new UiRect(At.BottomLeft(Middle.X, Middle.Y, 300, 300)) { stick, new Image(), _background });
        Frame();
        return stick;
    }

    private Vector2 Touch(Joystick stick, float x, float y)
    {
        Input.Touches.Clear();
        Input.Touches.Add(new(0, Middle + new Vector2(x, y)));
        Frame();
        return stick.Direction;
    }

    /// <summary>
    /// Ends a press of either kind, finger or mouse.
    /// </summary>
    private void Lift()
    {
        Input.Touches.Clear();
        Input.LeftButton = false;
        Frame();
    }

    /// <summary>
    /// Compares whole sequences through Assert.Equal, where computed directions and pixels may
    /// differ by rounding.
    /// </summary>
    private static bool Near(float a, float b) => Math.Abs(a - b) < .01f;
}
