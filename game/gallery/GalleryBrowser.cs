/*
 * Turns the words after "look" into a request, and lists, plays, saves or measures what it names.
 * The outer Run reads the request and turns expected mistakes into a message and an exit code. The
 * inner one sends it to List, to the sounds or to Draw. Draw first sets the shared quality and
 * marks, which the scenes read later, and then opens the display that the mode needs.
 */
using Draskel.Client.Gallery.Screens;
using Draskel.Engine;
using Draskel.Engine.Audio;
using Draskel.Engine.Audio.Mastering;
using Draskel.Engine.Display;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Client.Gallery;

/// <summary>Runs the command <c>look</c>. It shows a scene, a place of a map or a model with sample data, or plays a sound.</summary>
internal static class GalleryBrowser
{
    private const string Usage = """
        look NAME                        plays a scene in a window, or a sound
        look NAME --picture FILE         saves it; scenes joined by + stand below each other
        look NAME --measure              what a frame costs
        look NAME --contrast             texts of a screen or world that are hard to read
        look MAP/X/Z [--picture FILE]    a place of a map, such as desert/4/4
        look ID [--picture FILE]         an item or a device, such as rifle
        look map/desert --marks          a map from above, with all that its designer has placed
        look --album FOLDER [BEGINNING]  the pictures by which the look is judged
        look --sounds FOLDER             all sounds
        Add --cheap for what machines without a graphics card show, --time SECONDS for another moment,
        --size 2560x1440 for larger pictures of samples.

        """;

    /// <summary>Returns the exit code of the program.</summary>
    public static int Run(string[] words)
    {
        try
        {
            Run(LookOptions.Read(words));
            return 0;
        }
        catch (Exception mistake) when (mistake is ArgumentException or InvalidOperationException)
        {
            // Wrong requests end with their message alone. Exceptions of other kinds pass through,
            // so that a real failure keeps its stack trace.
            Console.Error.WriteLine(mistake.Message);
            return 1;
        }
    }

    private static void Run(LookOptions request)
    {
        // The order decides: a sound is looked up before any scene, so it would hide a scene of
        // the same name.
        if (request.Mode == Mode.List) List();
        else if (request.Mode == Mode.Sounds) SoundPlayer.SaveAll(request.Target);
        else if (SoundCatalogue.All.ContainsKey(request.Name)) Sound(request);
        else Draw(request);
    }

    private static void List()
    {
        Console.WriteLine(Usage);
        Console.WriteLine($"Screens: {string.Join(", ", SceneList.ScreenNames)}.");
        Console.WriteLine($"Worlds: {string.Join(", ", SceneList.WorldNames)}.");
        Console.WriteLine($"Samples: {string.Join(", ", LiveScene.Names)}.");
        Console.WriteLine($"Sounds: {string.Join(", ", SoundCatalogue.All.Keys.Order())}.");
    }

    private static void Sound(LookOptions request)
    {
        // For a sound, "picture" means a wave file. Any other mode that gets here just plays it.
        if (request.Mode == Mode.Picture) WaveFile.Write(request.Target, SoundCatalogue.Find(request.Name).Render(0));
        else SoundPlayer.Play(request.Name);
    }

    private static void Draw(LookOptions request)
    {
        OffscreenDisplay.Demand();
        // For an exception the stack is printed instead of the text. All of it goes to the error
        // stream, apart from the measurements on the normal output.
        Log.Written.Subscribe(null, line => Console.Error.WriteLine(line.Type == LogType.Exception ? line.Stack : line.Text));
        // Has to be set before a scene loads, because LiveScene takes its drawing scale from it.
        FrameOutput.Quality = request.Quality;
        MapCard.HasMarks = request.HasMarks;
        if (request.Mode == Mode.Play && LiveScene.Has(request.Name))
        {
            // Opens a window of its own and closes it, hence the return before the display below
            // is opened. Null is passed for every quality but the cheap one.
            LiveScene.Play(request.Name, request.Quality == Quality.Cheap ? Quality.Cheap : null);
            return;
        }
        // Refused before a display is opened. The outer Run prints this text and returns 1.
        if (request.Mode == Mode.Contrast && LiveScene.Has(request.Name))
            throw new ArgumentException($"\"{request.Name}\" is a sample. Only the texts of screens and worlds can be measured.");

        if (request.Mode != Mode.Play) OffscreenDisplay.Open();
        switch (request.Mode)
        {
            case Mode.Play: Viewer.Show(request.Name, request.Quality); break;
            // Must stand before the general picture case, which would otherwise take samples too.
            // Only this way does the requested size count; Column works from the size of
            // Scene.Screen.
            case Mode.Picture when LiveScene.Has(request.Name):
                Raylib.ExportImage(LiveScene.Take(request.Name, request.Time, request.Size), request.Target);
                break;
            case Mode.Measure: DrawTimeMeasurement.Print(request.Name); break;
            case Mode.Contrast: ContrastCheck.Print(request.Name); break;
            // Here the name holds the beginning of the file names, not a scene.
            case Mode.Album: DocumentPictures.Save(request.Target, request.Name); break;
            case Mode.Picture:
                Raylib.ExportImage(DocumentPictures.Column(request.Name, time: request.Time, quality: request.Quality), request.Target);
                break;
        }
        Raylib.CloseWindow();
    }
}
