/*
 * Compares the designers' rows, texts and file names with the assets, the art catalogues and the
 * room on the screen. Check runs the rules, and what they find gathers in the shared _problems
 * list instead of ending the run. The order counts: CheckFile relies on _read, which the earlier
 * reads fill, CheckLessons runs only from CheckStart once start.json has no problems, and
 * CheckViews comes last, after a run without any. Several rules pass over a name that another rule
 * reports already, so that one mistake doesn't give two messages.
 */
using System.Text;
using Draskel.Engine.Audio;
using Draskel.Engine.Figures;
using Draskel.Engine.Lettering;
using Draskel.Engine.Models;
using Draskel.Engine.Themes;

namespace Draskel.Client;

public sealed partial class ClientContent
{
    /// <summary>The largest size that an enemy may have. 1 is the size of its figure.</summary>
    private const float MostSize = 5;

    /// <summary>The end of the name of each file that describes movements, such as "townMotion".</summary>
    private const string Motion = "Motion";

    /// <summary>Prototypes that never appear in a raid. They only hold what other prototypes take from them by "like".</summary>
    private static readonly string[] Bases = ["character", "enemy_body"];

    /// <summary>
    /// The query is lazy and runs over all assets again at each use.
    /// </summary>
    private IEnumerable<EntityPrototype> Things => _assets.All.OfType<EntityPrototype>().Where(thing => !Bases.Contains(thing.Name));

    private void CheckItems(Dictionary<string, ItemViewData> rows)
    {
        // The example is built only for an item without a row. Its id comes from an ItemConfig,
        // which OtherLike needs. The doubled dollar sign makes single braces plain text, so that
        // the advice can be pasted as JSON.
        HasRows("itemViews", rows, _assets.All.OfType<ItemConfig>(), id =>
            $$"""{ "like": "{{OtherLike(id, rows)}}", "model": "{{ModelLike(id, rows)}}", "name": "...", "description": "..." }, like another item""");
        MustBeNamed("itemViews", rows.Select(static row => (row.Key, row.Value.Name)));
        foreach (var (id, row) in rows)
        {
            if (TooLong(row.Name, Theme.Title, ItemDetailView.RoomForName) is { } advice)
                Report("itemViews", $"{id}.name", $"(\"{row.Name}\") {advice}");
            // A row whose id is no item was reported by HasRows, so its other fields are left
            // alone here.
            if (_assets.Find<ItemConfig>(id) is { } item) CheckItem(id, row, item, rows);
        }
    }

    /// <summary>
    /// Follows OtherLike to a row and takes its model. A row without a model uses the item's own
    /// name as the model, so the name is the answer there, and also if the item has no row.
    /// </summary>
    private string ModelLike(string id, Dictionary<string, ItemViewData> rows) =>
        OtherLike(id, rows) is var other && rows.TryGetValue(other, out var row) ? row.Model ?? other : other;

    /// <summary>Another item of the same kind that has a model.</summary>
    private string OtherLike(string id, Dictionary<string, ItemViewData> rows)
    {
        // The id has to be that of an existing ItemConfig. Both ways here ensure it: HasRows
        // passes names of items, and CheckItem runs only after the item was found.
        var item = _assets.Find<ItemConfig>(id)!;
        // Candidates share the ItemType and have a row whose model is drawn. True sorts before
        // false in descending order, so an item of the same class wins, and among those one that
        // can drop. If none is left, the answer is "rifle".
        return _assets.All.OfType<ItemConfig>()
            .Where(other => other != item && other.ItemType == item.ItemType)
            .Where(other => rows.TryGetValue(other.Name, out var row) && Catalogues.Models.Has(row.Model ?? other.Name))
            .OrderByDescending(other => other.GetType() == item.GetType()).ThenByDescending(static other => other.IsDroppable)
            .Select(static other => other.Name).FirstOrDefault("rifle");
    }

    private void CheckItem(string id, ItemViewData row, ItemConfig item, Dictionary<string, ItemViewData> rows)
    {
        // KindOf can give null for a view that it can't resolve. Comparing with true makes that a
        // problem too, just like a class that doesn't derive from the one the item needs.
        if (ItemView.KindOf(row)?.IsAssignableTo(ItemView.KindFor(item)) != true)
            Report("itemViews", $"{id}.view", $"is \"{row.View}\". It has to be {ItemView.KindFor(item).Name}.");
        if (item is OutfitConfig) MustBeDrawn("itemViews", $"{id}.outfit", Catalogues.Outfits, row.Outfit);

        // Without a model in the row, the item's id is the name of its model, so an item "axe"
        // needs a drawn model "axe".
        var model = row.Model ?? id;
        if (!Catalogues.Models.Has(model))
            Report("itemViews", $"{id}.model",
                $"""is "{model}", which isn't in art/. Draw it there, or name another one, such as "{ModelLike(id, rows)}".""");
        else if (item is WeaponConfig && row.Weapon.Grip != WeaponGrip.PartOfOwner
            && Catalogues.Models[model].Info is not WeaponAttribute)
            Report("itemViews", $"{id}.model", $"is \"{model}\", which no hand can hold. Name a weapon's, such as \"rifle\".");
    }

    /// <summary>The names of all files with movements.</summary>
    private IEnumerable<string> Movements => content.Unread.Select(static file => Path.GetFileNameWithoutExtension(file))
        .Where(static name => name.EndsWith(Motion, StringComparison.Ordinal));

    /// <summary>
    /// Compares each enemy's look with the prototype of the same name. Only prototypes with an
    /// EnemyPrototype need a row, and the bases are left out through Things, so a row for
    /// "enemy_body" is reported as unknown.
    /// </summary>
    private void CheckEnemies(Dictionary<string, EnemyLook> rows)
    {
        HasRows("enemyLooks", rows, Things.Where(thing => thing.Find<EnemyPrototype>() != null),
            static _ => """{ "like": "enemy_fodder", "name": "..." }, like another enemy""");
        MustBeNamed("enemyLooks", rows.Select(static row => (row.Key, row.Value.Name)));
        foreach (var (id, row) in rows)
        {
            if (EnemyTemplates.ViewOf(row) == null)
                Report("enemyLooks", $"{id}.view", $"is \"{row.View}\". Name EnemyView or a class below it.");
            // The limits are 0, which is excluded, and MostSize, which is included: 5 passes, 5.1
            // and 0 don't.
            if (row.Size is <= 0 or > MostSize)
                Report("enemyLooks", $"{id}.size", $"is {row.Size}. It has to be above 0 and at most {MostSize}: 1 is the figure's own size.");
            MustBeDrawn("enemyLooks", $"{id}.figure", Catalogues.Figures, row.Figure);
            if (row.Weapon != null) MustBeAsset<WeaponConfig>("enemyLooks", $"{id}.weapon", row.Weapon);
            // A weapon that doesn't exist is reported by the line above. This flag keeps the
            // comparison below from reporting the same field again. A row without a weapon counts
            // as known, so it is still reported if the prototype carries one.
            var isWeaponKnown = row.Weapon == null || _assets.Find<WeaponConfig>(row.Weapon) != null;
            if (WeaponOf(id) is { } weapon && weapon != row.Weapon && isWeaponKnown)
                Report("enemyLooks", $"{id}.weapon",
                    $"is \"{row.Weapon}\", and in content/entities he fights with {weapon}. Write the same in both.");
            MustBeOneOf("enemyLooks", $"{id}.motion", Movements, row.Motion);
        }
    }

    private void CheckPerks(Dictionary<string, PerkLook> rows)
    {
        HasRows("perks", rows, _assets.All.OfType<PerkConfig>(), static _ => """{ "name": "...", "icon": {"name": "icon/Fire"} }""");
        MustBeNamed("perks", rows.Select(static row => (row.Key, row.Value.Name)));
    }

    /// <summary>
    /// Finds the weapon in the slot of the enemy's prototype. If the prototype, the slot or its
    /// item is missing, the default id is looked up instead, and the result is null if no weapon
    /// belongs to it. CheckEnemies then compares nothing.
    /// </summary>
    private string? WeaponOf(string enemy)
    {
        var slot = _assets.Find<EntityPrototype>(enemy)?.Find<WeaponSlotPrototype>();
        return _assets.Find<WeaponConfig>(slot?.WeaponInventoryItem?.Config.Id ?? default)?.Name;
    }

    private void CheckBiomes(Dictionary<string, BiomeData> sounds)
    {
        // The first argument contains a slash, so PathOf takes it as a whole path instead of
        // adding the client folder and ".json".
        foreach (var map in _assets.All.OfType<MapDefinition>())
            MustBeDrawn($"maps/{map.Name}.map.json", FieldNames.KeyOf(nameof(map.Biome)), Catalogues.Biomes, map.Biome);
        // Only biomes of maps in some raid's pool need sounds. Maps that can't be found and maps
        // without a biome give null, which OfType drops.
        var played = _assets.All.OfType<PlayData>()
            .SelectMany(static raid => raid.MapPool)
            .Select(map => _assets.Find<MapDefinition>(map.Id)?.Biome).OfType<string>();
        var drawn = Catalogues.Biomes.All.Select(static entry => entry.Info.Id);
        // Biomes that aren't drawn are left out, because the loop over the maps reported them.
        // Rows with a reported problem are left out as well, since they may be missing from the
        // rows for that reason. Intersect also removes duplicates, so a biome of three maps is
        // reported once.
        foreach (var biome in played.Intersect(drawn).Except(sounds.Keys).Except(BrokenRows("biomeSounds")))
            Report("biomeSounds", "", $"\"{biome}\" has no row, and its raids would be silent. Add one as for the others.");
        foreach (var (biome, row) in sounds)
        {
            MustBeDrawn("biomeSounds", biome, Catalogues.Biomes, biome);
            MustBeOneOf("biomeSounds", $"{biome}.musicalAmbianceAudioClip", SoundCatalogue.All.Keys, row.MusicalAmbianceAudioClip);
        }
    }

    private void CheckSettings(GameSettings? settings)
    {
        // Null means that there are no settings to compare; Read reports a file that is missing or
        // can't be read.
        if (settings == null) return;
        var known = settings.QualityData.Select(static row => row.Quality);
        foreach (var rarity in Enum.GetValues<Simulation.Rarity>().AsEnumerable().Except(known))
            Report("GameSettings", "qualityData", $"has no row for {rarity}. Add one with its colours.");
    }

    private void CheckRanks(EloTier[] ranks)
    {
        // Zipping the list with itself shifted by one gives each pair of neighbours. Ranks of 0,
        // 100, 100 fail at the pair (100, 100), because equal ratings count as not growing. An
        // empty list passes this check and the next one, and that is what Check hands over when
        // the file can't be read.
        if (ranks.Zip(ranks.Skip(1)).Any(static two => two.First.RequiredElo >= two.Second.RequiredElo))
            Report("ratings", "requiredElo", "has to grow from rank to rank.");
        if (ranks is [{ RequiredElo: not 0 }, ..])
            Report("ratings", "requiredElo", "has to be 0 for the first rank: new players begin there.");
    }

    /// <summary>Checks that the pictures of speakers and skills exist.</summary>
    private void CheckPictures()
    {
        var figures = Catalogues.Figures.All.Select(static entry => entry.Info.Id);
        var outfits = Catalogues.Outfits.All.Select(static entry => entry.Info.Id);
        // A speaker's picture is named after a figure or an outfit, with "face/" in front. The
        // names are put into an array because each line of dialogue searches them again.
        string[] faces = [.. figures.Concat(outfits).Select(static figure => $"face/{figure}")];
        foreach (var all in _assets.All.OfType<DialogueData>())
            foreach (var speaker in all.Speakers) MustBePicture(all, nameof(speaker.SpriteSpeaker), faces, speaker.SpriteSpeaker);
        foreach (var tree in _assets.All.OfType<UpgradeTree>())
            foreach (var skill in tree.All.Select(static skill => skill.UpgradeLink))
                MustBePicture(tree, $"{skill.Name}.{nameof(skill.Icon)}", SkillIcons.Names, skill.Icon);
    }

    /// <summary>Checks that texts aren't too long for their place on the screen, such as the descriptions of missions.</summary>
    private void CheckRooms()
    {
        foreach (var asset in _assets.All.OfType<MissionScriptable>())
        {
            var mission = asset.Mission;
            // A mission's description is measured for one place only, and the order decides which:
            // first the progress display, then the battle pass, then the ordinary list. There it
            // may take two lines, and the width depends on the target progress that stands beside
            // it.
            if (MissionUIProgress.Shows(mission)) MustFit(asset, mission.Description, Theme.Body, MissionUIProgress.Room);
            else if (mission.IsBattlePassMission) MustFit(asset, mission.Description, Theme.Body, BattlePassMissionDisplayerUI.Room);
            else MustFit(asset, mission.Description, Theme.Caption, MissionDisplayer.RoomBeside(mission.TargetProgress), lines: 2);
        }
        foreach (var modifier in _assets.All.OfType<GameModifier>())
            MustFit(modifier, modifier.Description, Theme.Body, MatchIntroScreen.RoomForModifier);
        foreach (var raid in _assets.All.OfType<PlayData>())
            MustFit(raid, raid.Title, Theme.Label, SelectedPlayDataDisplay.RoomForTitle, field: nameof(raid.Title));
        foreach (var asset in _assets.All)
            foreach (var line in LinesOf(asset)) MustFit(asset, line);
    }

    /// <summary>
    /// A line on the full screen is read from Texts, and each page has to fit alone. Otherwise only
    /// Text is measured, against the dialogue box.
    /// </summary>
    private void MustFit(Asset asset, Dialogue line)
    {
        if (!line.FullScreen)
        {
            MustFit(asset, line.Text, Theme.Body, DialogueBox.Room, DialogueBox.Lines, nameof(line.Text));
            return;
        }
        foreach (var page in line.Texts)
            MustFit(asset, page, Theme.Body, DialogueUIFullManager.Room, DialogueUIFullManager.Lines, nameof(line.Texts));
    }

    /// <summary>All lines that are spoken in an asset.</summary>
    private static IEnumerable<Dialogue> LinesOf(Asset asset) => asset switch
    {
        MissionScriptable all => all.Mission.DialogueEntry.Select(static entry => entry.Dialogue),
        StoryScript story => LinesOf(story),
        _ => [],
    };

    /// <summary>
    /// Gathers a story's lines from its properties and from its triggers. Reflection finds the
    /// public properties whose type is exactly Dialogue, so a new one is checked without a change
    /// here. A list of dialogues wouldn't be found that way. None of the properties may be null,
    /// because MustFit reads each line at once.
    /// </summary>
    private static IEnumerable<Dialogue> LinesOf(StoryScript story)
    {
        var own = typeof(StoryScript).GetProperties()
            .Where(static part => part.PropertyType == typeof(Dialogue))
            .Select(part => (Dialogue)part.GetValue(story)!);
        var triggered = story.Triggers.Values
            .SelectMany(static actions => actions).OfType<TriggerDialogue>()
            .SelectMany(static trigger => trigger.Dialogue);
        return own.Concat(triggered);
    }

    /// <summary>
    /// Turns the advice of TooLong into a problem of the asset. A text that fits leaves no trace.
    /// </summary>
    private void MustFit(Asset asset, string text, TextStyle style, float room, int lines = 1, string field = "Description")
    {
        if (TooLong(text, style, room, lines) is { } advice) _problems.Add(content.ProblemOf(asset, $"\"{text}\"", field, advice));
    }

    /// <summary>What to do about a text that would be written over what stands beside it. Null: it fits.</summary>
    private static string? TooLong(string text, TextStyle style, float room, int lines = 1)
    {
        // Drops letters from the end until the wrapped text is low enough. If 33 of 40 letters
        // fit, the advice is to take out about 7.
        var fitting = text.Length;
        // The greatest height: one line of the style's size, a LineStep more for each further
        // line, and 1 to spare. Size 20 gives 21 for one line, and each further line adds 20 times
        // LineStep.
        var most = style.Size * (1 + (lines - 1) * TextMeasure.LineStep) + 1;
        while (TextMeasure.Size(style, text.AsSpan(..fitting), room).Y > most) fitting--;
        return fitting == text.Length ? null : $"is too long for its row. Take about {text.Length - fitting} letters out.";
    }

    /// <summary>Finds letters that the font lacks: players would see a box in their place. Characters that are broken in the file are skipped, because they are
    /// reported when it is read.</summary>
    private void CheckLetters()
    {
        // Only the font of body text is asked, whatever style a text is shown in later.
        var font = Fonts.Of(Theme.Body.Face);
        foreach (var path in GameContent.FilesIn(Content.Folder))
        {
            var line = 0;
            foreach (var text in File.ReadLines(path))
            {
                line++;
                // The default Rune is U+0000. That is ASCII, so IsMissing never picks it, and
                // getting it means that nothing is missing. Only the first missing letter of a
                // line is reported.
                var unknown = text.EnumerateRunes().FirstOrDefault(IsMissing);
                if (unknown == default) continue;
                var file = Path.GetRelativePath(Content.Folder, path).Replace('\\', '/');
                _problems.Add(new(file, line, "", $"The font has no \"{unknown}\". Write another letter."));
            }
        }

        // ASCII letters count as present without asking the font.
        bool IsMissing(Rune letter) => !letter.IsAscii && letter != Rune.ReplacementChar && !font.Has(letter.Value);
    }

    /// <summary>
    /// Checks what a new player gets. Each rule adds its own problem, so one run can show several
    /// mistakes in the file.
    /// </summary>
    private void CheckStart(StartContent? start)
    {
        if (start == null) return;
        MustBeAsset<PlayData>("start", "raids", start.Raids);
        MustBeAsset<ItemConfig>("start", "starterItems", start.StarterItems);
        // An unknown item gives null and doesn't match the pattern, so it is reported only by
        // MustBeAsset above.
        foreach (var item in start.StarterItems.Where(item => _assets.Find<ItemConfig>(item) is { IsForPlayers: false }))
            Report("start", "starterItems", $"names \"{item}\", which is for enemies: raids would take it from players. Name another one.");
        if (!start.StarterItems.Any(item => _assets.Find<ItemConfig>(item) is WeaponConfig))
            Report("start", "starterItems", "has no weapon, and nobody sets out without one. Add one, such as \"pistol_basic\".");
        MustBeAsset<OutfitConfig>("start", "outfit", start.Outfit);
        // The "or" joins two patterns for the same raid, so either a cost or a minimum rating is
        // enough. An empty list has no first raid and is reported further below.
        if (start.Raids is [var first, ..] && _assets.Find<PlayData>(first) is { Cost: > 0 } or { MinimumElo: > 0 })
            Report($"modes/{first}.json", "",
                "is the first in start.json, where nobody has gold or a rating yet: its cost and minimumElo have to be 0.");
        foreach (var other in start.Raids.Select(_assets.Find<PlayData>).Where(static mode => mode is { GameMode: not GameMode.Raid }))
            Report("start", "raids",
                $"names \"{other!.Name}\", which is {other.GameMode}: nobody finds a way on to the next map there. Take it out.");
        if (start.Raids.Length == 0) Report("start", "raids", "is empty. Name at least one.");
        if (start.Raids.Distinct().Count() < start.Raids.Length) Report("start", "raids", "names a raid twice. Remove one.");
        // CheckLessons turns ids into raids with First, which throws if there is none. So it waits
        // until the content was read without problems and start.json has none. Problems in other
        // client files don't hold it back.
        if (content.Problems.Count == 0 && _problems.TrueForAll(static problem => problem.File != PathOf("start"))) CheckLessons(start);
    }

    /// <summary>Checks that the first raids are those through which the story leads newcomers.</summary>
    private void CheckLessons(StartContent start)
    {
        string[] taught = [.. StoryScript.RaidsOf(_assets).Select(id => _assets.All.OfType<PlayData>().First(raid => raid.RaidId == id).Name)];
        // The story's raids have to stand first and in the same order. With A and B taught, A, B,
        // C fits, while B, A or A alone doesn't.
        var fits = start.Raids.Take(taught.Length).SequenceEqual(taught);
        if (!fits && !start.AvoidFTUE)
            Report("start", "raids",
                $"has to begin with {string.Join(", ", taught)}: the story leads newcomers there, and would stop. "
                + "To try out another one in front, write \"avoidFTUE\": true meanwhile.");
        else if (fits && start.AvoidFTUE)
            Report("start", "avoidFTUE",
                "is true: newcomers would be taught nothing. That is for trying out a raid which stands first. Write false.");
    }

    /// <summary>Checks that the client uses this file. Files about movements are also read here, because no other rule reads them.</summary>
    private void CheckFile(string file)
    {
        // The first four cases load the file through the class that uses it, and Try turns an
        // exception into a problem. Any other file has to be in _read, so a rule that reads a new
        // file must run before this one.
        var name = Path.GetFileNameWithoutExtension(file);
        if (name.EndsWith(Motion, StringComparison.Ordinal)) Try(file, "", () => MotionController.Of(name));
        else if (name == "gaits") Try(file, "", static () => Gait.Of("run"));
        else if (name == "poses") Try(file, "", static () => _ = Poses.Idle);
        else if (name == "clips") Try(file, "", static () => _ = AnimationClips.Reload);
        else if (!_read.Contains(name)) Report(file, "", "Nothing reads this file. Correct its name, or remove it.");
    }

    /// <summary>The advice for a prototype without a view. A damage area needs no view of its own: it can share the view of another area, if its name is added
    /// to that view's list. What flies needs only a row in the list of looks.</summary>
    private static string CureFor(EntityPrototype thing)
    {
        // The area is asked first, so a prototype that is both an area and a projectile gets the
        // advice for areas.
        if (thing.Find<DamageAreaPrototype>() != null) return "Add its name to one of the lists in client/views/world/areas/AreaTemplates.cs.";
        return thing.Find<ProjectilePrototype>() != null
            ? "Add its look to the list in client/views/characters/items/projectiles/ProjectileLooks.cs."
            : "Write a template of this name in client/views/world.";
    }

    private void CheckViews()
    {
        // Only prototypes whose View names no template are looked at. Such a prototype is shown by
        // the template that bears its name, so each name missing from Content.Templates is a
        // problem.
        var shown = Things.Where(static thing => thing.Find<ViewPrototype>() is { Template.IsNone: true });
        foreach (var thing in shown.ExceptBy(Content.Templates, static thing => thing.Name))
            _problems.Add(content.ProblemOf(thing, "", thing.Name, $"has a View, and nothing shows it. {CureFor(thing)}"));
    }
}
