let last = 0;
const stamps = new WeakMap<object, number>();

/** A unique id for the object, the same on every call. Tables of layers and event targets are keyed by it. */
export function stamp(object: object): number {
	let id = stamps.get(object);
	if (id === undefined) {
		id = ++last;
		stamps.set(object, id);
	}
	return id;
}
