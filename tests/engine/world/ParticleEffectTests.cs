namespace Draskel.Engine.Tests.World;

public sealed class ParticleEffectTests : FrameTest
{
    private static readonly Emitter Sparks = new() { Burst = 5, Rate = 20, Duration = .25f, Lifetime = .5f, Uneven = 0 };

    private static ParticleEffect Effect(WhenDone then, EffectLook? below = null)
    {
        var node = new Node { new ParticleEffect { Look = Sparks, WhenFinished = then, PlayWhenEnabled = true } };
        if (below != null) node.Add(new Node { new ParticleEffect { Look = below, PlayWhenEnabled = true } });
        return InScene(node).Get<ParticleEffect>()!;
    }

    [Fact]
    public void A_pooled_effect_switches_itself_off_and_plays_again_when_it_is_switched_on()
    {
        var effect = Effect(WhenDone.Deactivate);
        Frame(47);
        Assert.True(effect.Node.Active);
        Frame(3);
        Assert.False(effect.Node.Active);

        effect.Node.Active = true;
        Assert.True(effect.IsPlaying);
        Frame(47);
        Assert.True(effect.Node.Active);
    }

    [Fact]
    public void It_ends_when_the_last_particle_below_it_is_gone()
    {
        var effect = Effect(WhenDone.Destroy, below: Sparks with { Lifetime = 2 });
        Frame(100);
        Assert.True(effect.Alive());
        Frame(50);
        Assert.False(effect.Alive());
    }

    [Fact]
    public void Stopping_lets_live_particles_finish()
    {
        var effect = Effect(WhenDone.Destroy);
        effect.Loop = true;
        Frame(90);
        effect.Stop();
        Assert.False(effect.IsPlaying);
        Frame(20);
        Assert.True(effect.Alive());
        Frame(15);
        Assert.False(effect.Alive());
    }
}
