/**
 * How much an SVG draws again and again. A few letters can ask for millions of elements, by uses of groups of uses, and
 * likewise by patterns, masks, clips and markers.
 */

import { readMarkup } from '../../markup';

interface Part {
	elements: number;
	/** Those within it, and by their names those that it refers to. */
	parts: (Part | string)[];
	/** With all of its parts. */
	drawn?: number;
}

/** A longer chain counts as endless. */
const LONGEST_CHAIN = 1000;
const references = /#[^\s"')]+/g;
/** What elements cost in comparison with others. Colours that run into each other are drawn as one. */
const weights: Partial<Record<string, number>> = {
	stop: 0,
	lineargradient: 0,
	radialgradient: 0,
	fegaussianblur: 1000,
};
/** Of a style sheet. */
const rules = /([^{}]*)\{([^{}]*)\}/g;

export function repeatedElements(svg: string): number {
	const whole: Part = { elements: 0, parts: [] };
	/** Elements by "#id". What style sheets refer to stands by ".class" or the name of the elements. */
	const byName = new Map<string, Part>();
	const partAt = (name: string) => {
		if (!byName.has(name)) byName.set(name, { elements: 0, parts: [] });
		return byName.get(name)!;
	};
	const hasEntities = svg.includes('<!ENTITY');
	const open = [whole];
	let written = 0;
	const read = (name: string, value: string) => {
		// It could stand for anything. Some programs have entities, but only in the names of their languages.
		if (hasEntities && value.includes('&') && !name.startsWith('xmlns')) throw new Error('Unknown text');
		return value.match(references) ?? [];
	};
	try {
		readMarkup(svg, {
			onopentag(name, attributes) {
				const { id, class: classes = '' } = attributes;
				const part: Part = id ? partAt(`#${id}`) : { elements: 0, parts: [] };
				open.at(-1)!.parts.push(part);
				part.parts.push(name, '*');
				for (const each of classes.split(/\s+/)) if (each) part.parts.push(`.${each}`);
				for (const [attribute, value] of Object.entries(attributes))
					part.parts.push(...read(attribute, value));
				const weight = weights[name] ?? 1;
				part.elements += weight;
				written += weight;
				open.push(part);
			},
			ontext(text) {
				const found = read('', text);
				if (!found.length) return;
				for (const [, selector, style] of text.matchAll(rules)) {
					for (const name of selector.match(/[.#]?[\w-]+|\*/g) ?? []) {
						partAt(name).parts.push(...(style.match(references) ?? []));
					}
				}
			},
			onclosetag: () => void open.pop(),
		});
	} catch {
		return Number.POSITIVE_INFINITY;
	}

	const draw = (named: Part | string, depth: number): number => {
		const part = typeof named === 'string' ? byName.get(named) : named;
		if (!part) return 0;
		if (depth > LONGEST_CHAIN) return Number.POSITIVE_INFINITY;
		if (part.drawn === undefined) {
			// Nothing is drawn within itself.
			part.drawn = 0;
			part.drawn = part.parts.reduce((sum, each) => sum + draw(each, depth + 1), part.elements);
		}
		return part.drawn;
	};
	return draw(whole, 0) - written;
}
