using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;

namespace Draskel.Lockstep.Generator;

internal enum RecordKind { Component, Record, Globals, AssetReference }

/// <summary>All that the generator needs to know of a declaration in the source code. If all declarations equal those of the last build, the generator doesn't
/// write the code again.</summary>
internal abstract record Declaration(string Namespace, string Name, Place Place, Items<Problem> Problems);

/// <summary>A struct of a frame. <c>Members</c> is the generated code of its members, and <c>Companion</c> that of a class beside it. <c>SeedMark</c> stands in
/// <c>Members</c> in place of the hash's seed, which depends on the other declarations.</summary>
internal sealed record RecordDeclaration(
    string Namespace, string Name, Place Place, Items<Problem> Problems,
    RecordKind Kind, bool HasLayout, int Seed, int FrameworkIndex, bool Singleton, string Members, bool HasPrototype, string Companion)
    : Declaration(Namespace, Name, Place, Problems)
{
    public const string SeedMark = "$seed$";
}

internal sealed record EventDeclaration(
    string Namespace, string Name, Place Place, Items<Problem> Problems, int Id, string Members, string RaiseOperation)
    : Declaration(Namespace, Name, Place, Problems);

internal sealed record SignalDeclaration(string Namespace, string Name, Place Place, Items<Problem> Problems, string RaiseOperation)
    : Declaration(Namespace, Name, Place, Problems);

internal sealed record CommandDeclaration(
    string Namespace, string Name, Place Place, Items<Problem> Problems, int Number, string Members)
    : Declaration(Namespace, Name, Place, Problems);

/// <summary>An array that is equal to another one if both have the same items.</summary>
internal readonly struct Items<T>(IEnumerable<T> items) : IEquatable<Items<T>>, IEnumerable<T>
{
    private readonly T[] _items = [.. items];

    public bool Equals(Items<T> other) => _items.SequenceEqual(other._items);
    public override bool Equals(object obj) => obj is Items<T> other && Equals(other);
    public override int GetHashCode() => _items.Length;
    public IEnumerator<T> GetEnumerator() => ((IEnumerable<T>)_items).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => _items.GetEnumerator();
}
