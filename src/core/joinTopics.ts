/**
 * Big classes are split by topic: an object of methods for each matter, joined here and laid over the class.
 * Nobody replaces a member by accident: a name that two of them own throws while the page starts.
 */

/** All members of all topics. */
export type Joined<T extends object[]> = {
	[I in keyof T]: (topic: T[I]) => void;
}[number] extends (all: infer All) => void
	? All
	: never;

export function joinTopics<T extends object[]>(...topics: T): Joined<T> {
	const joined = {};
	for (const topic of topics) addMembers(joined, topic, 'Two topics have');
	return joined as Joined<T>;
}

/** Gives a class its topics. What it inherits may be overridden, what it has itself may not. */
export function addTopics(
	target: { readonly name: string; readonly prototype: object },
	topics: object,
): void {
	addMembers(target.prototype, topics, `${target.name} and one of its topics have`);
}

function addMembers(target: object, members: object, owners: string): void {
	for (const name of Object.keys(members)) {
		if (Object.hasOwn(target, name)) throw new Error(`${owners} a member "${name}"`);
	}
	Object.assign(target, members);
}
