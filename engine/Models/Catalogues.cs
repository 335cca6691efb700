using Draskel.Engine.Figures;

namespace Draskel.Engine.Models;

/// Everything that methods of this project build, by its id.
public static class Catalogues
{
    public static readonly Catalogue<ModelAttribute, BuildModel> Models = new(typeof(Catalogues).Assembly);
    public static readonly Catalogue<FigureAttribute, BuildFigure> Figures = new(typeof(Catalogues).Assembly);
    public static readonly Catalogue<OutfitAttribute, BuildOutfit> Outfits = new(typeof(Catalogues).Assembly);
}
