using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Makes a view for each entity that has a <c>View</c> component, moves the view with its entity, and removes it when the entity has gone.</summary>
public static class EntityViews
{
    // An entity that went further in one tick didn't walk: it was put elsewhere, for instance by a teleporting door. So it isn't drawn on the way.
    private const float FurthestStep = 2;

    private record struct Slot(EntityHandle Entity, AssetGuid Template, EntityView? View)
    {
        public PredictionError Error;
    }

    private static readonly Slot[] Slots = new Slot[Frame.MaxEntities];

    // Views whose entity has gone while a new entity has already taken its index. They are kept a little longer, to show the last events of their entity.
    private static readonly List<EntityView> Leaving = [];
    private static readonly Dictionary<AssetGuid, string?> Templates = [];

    // Views that wait for another entity, by their templates.
    private static readonly Dictionary<AssetGuid, Stack<EntityView>> Spare = [];

    /// <summary>Finds the view of an entity. Null: there is no session, the entity isn't shown, or its view has destroyed itself.</summary>
    public static EntityView? Find(EntityHandle entity)
    {
        if (entity.IsNone) return null;
        if (Slots[entity.Index].Entity == entity) return Slots[entity.Index].View.OrNone();
        foreach (var view in Leaving)
            if (view.Entity == entity) return view.OrNone();
        return null;
    }

    /// <summary>Binds views to all new entities, starts these views, and only then places all views.</summary>
    internal static void Show()
    {
        if (Sessions.Game is { } game)
            foreach (var entity in game.Predicted.Each<View>())
            {
                BindIfNew(game, entity);

                // A hook of the new view may have ended the session.
                if (Sessions.Game != game) break;
            }
        Hooks.StartPending();
        if (Sessions.Game is { } going) Place(going);
    }

    internal static void RemoveVanished()
    {
        if (Sessions.Game is not { } game) return;
        for (var i = 0; i < Leaving.Count; i++) Remove(Leaving[i]);
        Leaving.Clear();
        foreach (ref var slot in Slots.AsSpan())
        {
            if (slot.Entity.IsNone || game.Predicted.Has<View>(slot.Entity)) continue;
            var view = slot.View;
            slot = default;
            Remove(view);
        }
    }

    internal static void DestroyAll()
    {
        foreach (var view in Leaving) view.Node.Destroy();
        Leaving.Clear();
        foreach (ref var slot in Slots.AsSpan())
        {
            slot.View?.Node.Destroy();
            slot = default;
        }
        foreach (var views in Spare.Values)
            while (views.TryPop(out var view)) view.Node.Destroy();
    }

    private static void BindIfNew(Game game, EntityHandle entity)
    {
        ref var slot = ref Slots[entity.Index];
        var template = game.Predicted.Ref<View>(entity).Template;
        if (slot.Entity == entity && slot.Template == template) return;
        if (slot.View.Alive()) Leaving.Add(slot.View);
        slot = new(entity, template, null);
        if (Name(template, entity) is not { } name) return;

        var again = Spare.TryGetValue(template, out var views) && views.TryPop(out var free) ? free : null;
        var root = again?.Node ?? Content.Build(name);
        var view = again ?? root.Get<EntityView>() ?? root.Add<EntityView>();
        var (position, rotation) = game.Predicted.TryGet<Transform3D>(entity, out var place)
            ? (place.Position.ToVector(), place.Rotation.ToRotation())
            : (Vector3.Zero, Quaternion.Identity);
        if (again == null) Scenes.Place(root, Scenes.Kept, position, rotation);
        else
        {
            view.Entity = entity;
            root.Position = position;
            root.Rotation = rotation;
            root.Active = true;
        }
        if (Sessions.Game != game)
        {
            root.Destroy();
            return;
        }
        slot.View = view;
        view.Entity = entity;
        view.Template = template;
        view.Instantiated.Raise(game);
    }

    private static string? Name(AssetGuid template, EntityHandle entity)
    {
        if (template.IsNone) return null;
        if (Templates.Count == 0)
            foreach (var each in Content.Templates) Templates[AssetGuid.Of(each)] = each;
        if (Templates.TryGetValue(template, out var name)) return name;
        Log.Error($"Entity {entity} wants a view {template}, and no template has a name with that id. Nothing shows it.");
        return Templates[template] = null;
    }

    private static void Place(Game game)
    {
        foreach (var entity in game.Predicted.Each<View, Transform3D>())
        {
            ref var slot = ref Slots[entity.Index];
            if (slot.View is not { IsDead: false, IsBehind: false } view) continue;
            view.LastPlace = view.Node.Position;
            var (position, rotation) = Between(game, entity);
            position += slot.Error.After(Clock.Delta, game.Transforms.Error(entity).ToVector());

            // Setting a pose makes the whole node work out its places again, even if nothing has moved.
            if (view.Node.Position != position) view.Node.Position = position;
            if (view.Node.Rotation != rotation) view.Node.Rotation = rotation;
        }
    }

    /// <summary>Where an entity is drawn: between its places in the last two ticks, depending on the time since the newest.</summary>
    private static (Vector3 Position, Quaternion Rotation) Between(Game game, EntityHandle entity)
    {
        ref var now = ref game.Predicted.Ref<Transform3D>(entity);
        var (position, rotation) = (now.Position.ToVector(), now.Rotation.ToRotation());
        if (!game.Transforms.TryGet(entity, out var before)) return (position, rotation);

        var start = before.Position.ToVector();
        if (Vector3.Distance(start, position) > FurthestStep) return (position, rotation);
        var passed = game.TickFraction.ToFloat();
        return (Vector3.Lerp(start, position, passed), Quaternion.Slerp(before.Rotation.ToRotation(), rotation, passed));
    }

    private static void Remove(EntityView? view)
    {
        if (!view.Alive()) return;
        view.Destroyed.Raise();
        if (!view.IsReused)
        {
            view.Node.Destroy();
            return;
        }
        view.Node.Active = false;
        if (!Spare.TryGetValue(view.Template, out var views)) Spare[view.Template] = views = [];
        views.Push(view);
    }
}
