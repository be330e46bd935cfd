/** How much an SVG draws again and again. A few letters can ask for millions of elements, by uses of groups of uses. */

import { readMarkup } from '../markup';

interface Group {
	elements: number;
	/** The groups within it, and those that it uses, by their ids. */
	parts: (Group | string)[];
	/** With all of its parts. */
	drawn?: number;
}

/** A longer chain counts as endless. */
const LONGEST_CHAIN = 1000;

export function repeatedElements(svg: string): number {
	const whole: Group = { elements: 0, parts: [] };
	const byId = new Map<string, Group>();
	const open = [whole];
	let written = 0;
	try {
		readMarkup(svg, {
			onopentag(name, { id, href, 'xlink:href': target = href }) {
				let group = open.at(-1)!;
				if (id) {
					const own: Group = { elements: 0, parts: [] };
					group.parts.push(own);
					byId.set(id, own);
					group = own;
				}
				if (name === 'use' && target) group.parts.push(target.slice(1));
				group.elements++;
				written++;
				open.push(group);
			},
			onclosetag: () => void open.pop(),
		});
	} catch {
		return Number.POSITIVE_INFINITY;
	}

	const draw = (part: Group | string, depth: number): number => {
		const group = typeof part === 'string' ? byId.get(part) : part;
		if (!group) return 0;
		if (depth > LONGEST_CHAIN) return Number.POSITIVE_INFINITY;
		if (group.drawn === undefined) {
			// Nothing is drawn within itself.
			group.drawn = 0;
			group.drawn = group.parts.reduce((sum, each) => sum + draw(each, depth + 1), group.elements);
		}
		return group.drawn;
	};
	return draw(whole, 0) - written;
}
