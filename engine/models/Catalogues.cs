using Draskel.Engine.Figures;
using Draskel.Engine.Maps;
using Draskel.Engine.Props;

namespace Draskel.Engine.Models;

/// <summary>The marked methods that build models, figures, outfits, props and biomes, each found by its id.</summary>
public static class Catalogues
{
    public static readonly Catalogue<ModelAttribute, BuildModel> Models = new();
    public static readonly Catalogue<FigureAttribute, BuildFigure> Figures = new();
    public static readonly Catalogue<OutfitAttribute, BuildOutfit> Outfits = new();
    public static readonly Catalogue<PropAttribute, BuildProp> Props = new();
    public static readonly Catalogue<BiomeAttribute, DescribeBiome> Biomes = new();
}
