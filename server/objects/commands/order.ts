/** Which objects lie in front of which. Those in a group stay in it. */

import { editObjects } from '../editing';
import type { PageObject } from '../PageObject';
import type { ObjectCommands, Selected } from './ObjectCommand';

type Reorder = (siblings: readonly PageObject[], selected: ReadonlySet<PageObject>) => PageObject[];

const toFront: Reorder = (siblings, selected) => [
	...siblings.filter((object) => !selected.has(object)),
	...siblings.filter((object) => selected.has(object)),
];

/** Each goes in front of the next one that isn't selected. */
const forward: Reorder = (siblings, selected) => {
	const order = [...siblings];
	for (let i = order.length - 2; i >= 0; i--) {
		if (selected.has(order[i]) && !selected.has(order[i + 1])) {
			[order[i], order[i + 1]] = [order[i + 1], order[i]];
		}
	}
	return order;
};

/** Does to the back what the given function does to the front. */
const mirrored =
	(reorder: Reorder): Reorder =>
	(siblings, selected) =>
		reorder(siblings.toReversed(), selected).reverse();

/** The selected ones change places among themselves. */
const reversed: Reorder = (siblings, selected) => {
	const others = siblings.filter((object) => selected.has(object));
	return siblings.map((object) => (selected.has(object) ? others.pop()! : object));
};

const [toBack, backward] = [mirrored(toFront), mirrored(forward)];

const by = (reorder: Reorder) => (selected: Selected) => arrange(selected, reorder);

export const orderCommands: ObjectCommands = {
	BringToFront: { run: by(toFront) },
	SendToBack: { run: by(toBack) },
	Forward: { run: by(forward) },
	ObjectForwardOne: { run: by(forward) },
	Backward: { run: by(backward) },
	ObjectBackOne: { run: by(backward) },
	ReverseOrder: { run: by(reversed), least: 2 },
};

function arrange({ view, page, objects }: Selected, reorder: Reorder): void {
	const selected = new Set(objects);
	const changes = new Map<PageObject, { z: number }>();
	for (const parent of new Set(objects.map(({ fields }) => fields.parent))) {
		const siblings = page.objects.filter(({ fields }) => fields.parent === parent);
		const order = reorder(siblings, selected);
		// The others keep their numbers: what somebody else does with them meanwhile goes on from these.
		const numbers = numbersBetween(
			order.map((object) => (selected.has(object) ? undefined : (object.fields.z ?? 0))),
		);
		for (const [i, object] of order.entries()) {
			if (order[i] !== siblings[i] && selected.has(object)) changes.set(object, { z: numbers[i] });
		}
	}
	if (changes.size) page.changeAll(editObjects(view), changes);
}

/** Fills in what is missing, in rising order. */
export function numbersBetween(known: readonly (number | undefined)[]): number[] {
	const numbers: number[] = [];
	let next = 0;
	for (const [i, own] of known.entries()) {
		next = Math.max(next, i);
		while (next < known.length && known[next] === undefined) next++;
		const before = numbers.at(-1);
		if (own !== undefined) numbers.push(own);
		else if (next === known.length) numbers.push((before ?? -1) + 1);
		else if (before === undefined) numbers.push(known[next]! - (next - i));
		else numbers.push(before + (known[next]! - before) / (next - i + 1));
	}
	return numbers;
}
