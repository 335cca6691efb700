/*
 * A build task that gathers packages from More and from the .deps.json files below Folder, under
 * the key "name/version" in lower case, which is also their path below Packages. For each one,
 * Tell reads the .nuspec, and adds an entry to one text and the full licences to another. Execute
 * then writes both into one file, entries first. A missing package is logged as an error, and the
 * task fails only after the others are written.
 */
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Microsoft.Build.Framework;
using Microsoft.Build.Utilities;

/// <summary>Writes <c>LICENCES.txt</c> into a published folder. It lists the packages of other authors that the folder contains, with their licences.</summary>
public sealed class WriteLicences : Task
{
    [Required] public string Folder { get; set; }

    /// <summary>Where packages are unpacked.</summary>
    [Required] public string Packages { get; set; }

    /// <summary>Packages that no <c>.deps.json</c> lists, since only a file is taken out of them: "name/version", with the Author and Licence of that
    /// file.</summary>
    public ITaskItem[] More { get; set; } = new ITaskItem[0];

    /// <summary>
    /// Each match in a list fills just one of the pattern's two groups, so joining them gives the
    /// key: "runtimepack.some.name/1.0" becomes "some.name/1.0".
    /// </summary>
    public override bool Execute()
    {
        // A package may stand in More only once, or ToDictionary throws. If a list names it too,
        // the loop replaces its author and licence with blanks, and the .nuspec decides.
        var licences = More.ToDictionary(package => package.ItemSpec.ToLowerInvariant(), package => (package.GetMetadata("Author"), package.GetMetadata("Licence")));
        foreach (var list in Directory.GetFiles(Folder, "*.deps.json", SearchOption.AllDirectories))
        {
            // Packages of .NET itself have no path in the list, so they are found by their names.
            foreach (Match package in Regex.Matches(File.ReadAllText(list), "\"path\": \"([^\"]+/[^\"]+)\"|\"runtimepack\\.([^\"]+)\": \\{\\s*\"type\""))
                licences[(package.Groups[1].Value + package.Groups[2].Value).ToLowerInvariant()] = ("", "");
        }

        var (names, texts) = (new StringBuilder("Draskel contains the work of others:\n\n"), new StringBuilder());
        foreach (var package in licences.OrderBy(package => package.Key)) Tell(Path.Combine(Packages, package.Key), package.Value.Item1, package.Value.Item2, names, texts);
        File.WriteAllText(Path.Combine(Folder, "LICENCES.txt"), $"{names}{texts}");
        return !Log.HasLoggedErrors;
    }

    private void Tell(string folder, string author, string licence, StringBuilder names, StringBuilder texts)
    {
        if (!Directory.Exists(folder))
        {
            Log.LogError($"There is no package in {folder}, and nobody knows its licence.");
            return;
        }

        // Elements are found by their local names, because the XML namespace of a .nuspec varies
        // with its schema. The folder must hold exactly one such file.
        var about = XDocument.Load(Directory.GetFiles(folder, "*.nuspec").Single()).Root.Elements().Single(part => part.Name.LocalName == "metadata");
        string Read(string name) => about.Elements().FirstOrDefault(part => part.Name.LocalName == name)?.Value.Trim() ?? "";
        var isFile = about.Elements().Any(part => part.Name.LocalName == "license" && (string)part.Attribute("type") == "file");
        // A licence from More goes first, then a file in the package, then the licence element,
        // and the address only if there is nothing else.
        if (licence == "") licence = isFile ? "its own licence, below" : Read("license") != "" ? Read("license") : Read("licenseUrl");
        var title = $"{Read("id")} {Read("version")}";
        names.Append($"{title}, by {(author == "" ? Read("authors") : author)}: {licence}\n");
        if (author == "" && Read("copyright") != "") names.Append($"    {Read("copyright")}\n");
        foreach (var text in Texts(folder, isFile ? Read("license") : "")) texts.Append($"\n\n==== {title}, {Path.GetFileName(text)}\n\n{File.ReadAllText(text).Trim()}\n");
    }

    /// <summary>
    /// Finds the file that the .nuspec names, and others by how their names begin: "LICENSE.txt"
    /// and "Third-Party-Notices.txt" fit, "MIT-LICENSE" doesn't. Without a named file, the path
    /// compared is the folder's own, which no file has.
    /// </summary>
    private static IEnumerable<string> Texts(string folder, string named) => Directory.GetFiles(folder, "*", SearchOption.AllDirectories)
        .Where(file => file == Path.GetFullPath(Path.Combine(folder, named))
            || Regex.IsMatch(Path.GetFileName(file), "^(licen[cs]e|ofl|notice|third-party)[^/]*$", RegexOptions.IgnoreCase))
        .OrderBy(file => file);
}
