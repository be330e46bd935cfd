/**
 * Colour modifiers as SVG filters, which the canvas applies while it draws. So no pixel is read back. The server's canvas
 * and Safari's have none: there `VectorColorModifiers` changes the pixels.
 */

import type { ColorModifier } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import { type LinearStep, type MatrixStep, type Step, steps } from './VectorColorModifiers';

type Attributes = Record<string, string | number | boolean>;

const SVG = 'http://www.w3.org/2000/svg';

export class VectorColorFilters {
	private container?: SVGSVGElement;
	/** By the text of their steps; nothing for those without any. */
	private readonly values = new Map<string, string | undefined>();
	/** A number is never used again, also after a release: all renderers of the page have their filters there. */
	private static count = 0;

	/** Whether the canvas knows filters at all, such as a blur. */
	static canFilter(context: Context): boolean {
		return typeof context.filter === 'string';
	}

	/** Filters of our own are elements of the page, which only its own canvases find. */
	static canChangeColors(context: Context): boolean {
		const isOfPage = typeof document !== 'undefined' && context.canvas instanceof HTMLCanvasElement;
		return isOfPage && VectorColorFilters.canFilter(context);
	}

	/** For the canvas's `filter`; nothing where the modifiers change nothing. */
	filterFor(modifiers: readonly ColorModifier[]): string | undefined {
		const all = modifiers.flatMap(steps);
		const key = JSON.stringify(all);
		if (!this.values.has(key)) this.values.set(key, all.length ? this.make(all) : undefined);
		return this.values.get(key);
	}

	release(): void {
		this.container?.remove();
		this.container = undefined;
		this.values.clear();
	}

	private make(all: readonly Step[]): string {
		const id = `vexa-vector-color-${++VectorColorFilters.count}`;
		// The canvas works with sRGB, as the engine does. A filter would take linear light.
		const filter = element('filter', { id, 'color-interpolation-filters': 'sRGB' });
		filter.append(...withinRange(all).map(elementOf));
		this.container ??= makeContainer();
		this.container.append(filter);
		return `url(#${id})`;
	}
}

/**
 * A filter holds the result of each of its elements to what a colour can be. Where the engine goes beyond that on the
 * way, the step becomes one with the next.
 */
function withinRange(all: readonly Step[]): Step[] {
	const result: Step[] = [];
	for (const step of all) {
		const last = result.at(-1);
		if (last?.kind === 'matrix' && !last.clamped && step.kind !== 'power') {
			result[result.length - 1] = joined(last, step);
		} else {
			result.push(step);
		}
	}
	return result;
}

function joined({ rows: first }: MatrixStep, next: MatrixStep | LinearStep): MatrixStep {
	const { rows: then, clamped } = next.kind === 'matrix' ? next : asMatrix(next);
	const rows = [0, 4, 8].flatMap((row) =>
		[0, 1, 2, 3].map(
			(at) =>
				then[row] * first[at] +
				then[row + 1] * first[4 + at] +
				then[row + 2] * first[8 + at] +
				(at === 3 ? then[row + 3] : 0),
		),
	);
	return { kind: 'matrix', rows, clamped };
}

function asMatrix({ slopes: [r, g, b], intercepts: [red, green, blue] }: LinearStep): MatrixStep {
	return { kind: 'matrix', rows: [r, 0, 0, red, 0, g, 0, green, 0, 0, b, blue], clamped: true };
}

function elementOf(step: Step): SVGElement {
	if (step.kind === 'matrix') {
		const { rows } = step;
		const values = [0, 4, 8].flatMap((row) => [...rows.slice(row, row + 3), 0, rows[row + 3]]);
		return element('feColorMatrix', { type: 'matrix', values: [...values, 0, 0, 0, 1, 0].join(' ') });
	}
	const transfer = element('feComponentTransfer', {});
	for (const [at, name] of ['feFuncR', 'feFuncG', 'feFuncB'].entries()) {
		const curve: Attributes =
			step.kind === 'linear'
				? { type: 'linear', slope: step.slopes[at], intercept: step.intercepts[at] }
				: { type: 'gamma', amplitude: 1, exponent: step.exponent, offset: 0 };
		transfer.append(element(name, curve));
	}
	return transfer;
}

/** Without a size, but displayed: filters of a hidden one wouldn't work. */
function makeContainer(): SVGSVGElement {
	const container = element('svg', { width: 0, height: 0, 'aria-hidden': true }) as SVGSVGElement;
	container.style.position = 'absolute';
	document.body.append(container);
	return container;
}

function element(name: string, attributes: Attributes): SVGElement {
	const made = document.createElementNS(SVG, name) as SVGElement;
	for (const [attribute, value] of Object.entries(attributes)) made.setAttribute(attribute, String(value));
	return made;
}
