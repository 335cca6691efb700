using Draskel.Engine.Models;

namespace Draskel.Client.Tests;

public sealed class MapPropTests
{
    [Fact]
    public void The_rules_of_maps_know_just_the_props_that_can_be_built()
    {
        var built = Catalogues.Props.All.Select(prop => prop.Info.Id);
        Assert.Equal(built.Order(), MapProps.Solid.Concat(MapProps.Passable).Order());
    }
}
