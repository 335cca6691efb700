using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;

namespace Draskel.Lockstep.Generator;

internal enum RecordKind { Component, Record, Globals, AssetReference }

/// <summary>What is read from one declaration. While it equals that of the last build, its code isn't written again.</summary>
internal abstract record Declaration(string Namespace, string Name, Place Place, Items<Problem> Problems);

/// <summary><c>Members</c> and <c>Companion</c>, a class beside the record, are finished code but for the seed, which depends on the other declarations.</summary>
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

/// <summary>An array that equals another one with the same items.</summary>
internal readonly struct Items<T>(IEnumerable<T> items) : IEquatable<Items<T>>, IEnumerable<T>
{
    private readonly T[] _items = [.. items];

    public bool Equals(Items<T> other) => _items.SequenceEqual(other._items);
    public override bool Equals(object obj) => obj is Items<T> other && Equals(other);
    public override int GetHashCode() => _items.Length;
    public IEnumerator<T> GetEnumerator() => ((IEnumerable<T>)_items).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => _items.GetEnumerator();
}
