namespace Draskel.Engine.Themes;

/// <summary>How long things take, in seconds.</summary>
public static class MotionTimes
{
    public const float
        Press = .08f,
        Turn = .12f,
        Hover = .15f,
        Panel = .25f,
        CallOut = .4f,
        Count = .9f,
        Reading = 2.5f;
}
