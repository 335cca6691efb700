using System.Numerics;

namespace Draskel.Engine.Tests;

public class PredictionErrorTests
{
    private const float Frame = 1f / 60;

    /// <summary>For two frames, a character is predicted <c>off</c> units away from its true place. After that, the prediction is right again.</summary>
    [Theory]
    [InlineData(.3f, .11f)]
    [InlineData(2.6f, .5f)]
    [InlineData(4.5f, .5f)]
    public void Who_is_guessed_wrongly_for_a_moment_hardly_moves(float off, float most)
    {
        var error = new PredictionError();
        var predicted = 0f;
        var furthest = 0f;
        for (var frame = 0; frame < 60; frame++)
        {
            var next = frame is 10 or 11 ? off : 0;
            var shown = next + error.After(Frame, new(predicted - next, 0, 0)).X;
            furthest = MathF.Max(furthest, MathF.Abs(shown));
            predicted = next;
        }
        Assert.InRange(furthest, 0, most);
        Assert.Equal(Vector3.Zero, error.After(Frame, default));
    }

    [Fact]
    public void Who_has_taken_a_door_is_there_at_once() => Assert.Equal(Vector3.Zero, new PredictionError().After(Frame, new(30, 0, 0)));
}
