using System.ComponentModel;

namespace Draskel.Client;

// Options that make and load backups of the save.
public sealed partial class DebugOptions
{
    private int _indexSave;

    [Category(CategorySave)]
    public string SelectedSave => SaveManager.Instance?.GetManualSave() is { Length: > 0 } saves
        ? saves[Math.Min(_indexSave, saves.Length - 1)]
        : "No Save";

    /// <summary>After the last save comes the first. Numbers below 0 become 0.</summary>
    [Category(CategorySave)]
    public int IndexSave
    {
        get => _indexSave;
        set
        {
            _indexSave = Math.Max(0, value % Math.Max(1, SaveManager.Instance!.GetManualSave().Length));
            OnPropertyChanged(nameof(SelectedSave));
        }
    }

    [Category(CategorySave), DisplayName("Delete Current Save")]
    public void DeleteSave() => SaveManager.Instance!.Delete();

    [Category(CategorySave), DisplayName("Back Up Current Save")]
    public void BackUpSave()
    {
        SaveManager.Instance!.AddManualSave(move: false);
        OnPropertyChanged(nameof(SelectedSave));
    }

    [Category(CategorySave), DisplayName("Delete Selected Save")]
    public void DeleteSelectSave()
    {
        SaveManager.Instance!.DeleteSave(SelectedSave);
        OnPropertyChanged(nameof(SelectedSave));
    }

    [Category(CategorySave), DisplayName("Load Selected Save")]
    public void LoadSelectedSave() => SaveManager.Instance!.LoadSaveManual(SelectedSave);
}
