namespace Draskel.Engine;

/// Takes presses, drags and clicks to the front-most thing under each finger.
static class Pointer
{
    public static void Step(Input input) { }
}
