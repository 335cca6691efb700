using Draskel.Engine.Models;
using Raylib_cs;

namespace Draskel.Engine.Pictures;

/// <summary>Draws the models that screens contain (<c>UiModel</c>), and takes all other pictures from the next source.</summary>
public sealed class UiModelPictures(MeshLibrary meshes, IPictureSource next) : IPictureSource, IDisposable
{
    private readonly ModelStudio _studio = new(meshes);

    public Texture2D Picture(string id, int width, int height)
    {
        if (UiModel.Find(id) is not { } model) return next.Picture(id, width, height);
        _studio.Begin(width, height);
        model.Put(_studio.Stage, ModelStudio.Middle, ModelStudio.Height);
        return _studio.Develop();
    }

    public void Dispose() => _studio.Dispose();
}
