// The library declares many of its methods as private or protected: what is changed here is out of reach for types.
type Method = (this: any, ...args: any[]) => any;

/**
 * Changes a method of one of the library's classes for every object, also for those that the library makes itself.
 * An inherited original is looked up at each call, so that it doesn't matter which class was changed first.
 */
export function extendMethod(
  owner: { prototype: object },
  name: string,
  extend: (original: Method) => Method,
): void {
  const prototype = owner.prototype as Record<string, Method>;
  const parent = Object.getPrototypeOf(prototype) as Record<string, Method>;
  const original: Method = Object.hasOwn(prototype, name)
    ? prototype[name]
    : function (...args) {
        return parent[name].apply(this, args);
      };
  Object.defineProperty(prototype, name, { value: extend(original), writable: true, configurable: true });
}
