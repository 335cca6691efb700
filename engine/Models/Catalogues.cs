using Draskel.Engine.Figures;

namespace Draskel.Engine.Models;

/// Everything that methods of the program build, by its id.
public static class Catalogues
{
    public static readonly Catalogue<ModelAttribute, BuildModel> Models = new();
    public static readonly Catalogue<FigureAttribute, BuildFigure> Figures = new();
    public static readonly Catalogue<OutfitAttribute, BuildOutfit> Outfits = new();
}
