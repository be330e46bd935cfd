/** Answers what people do in pictures: a light goes where it is dragged, and borders of a frame come and go. */

import type { DrawingAreaJSON, DrawnBorder } from '../../src/protocol/dialogs/drawingAreas';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import type { Page } from './ListAnswers';

/** In parts of a picture's width and height. */
interface Place {
	x: number;
	y: number;
}

/**
 * The steps look equal in both directions: the light's picture is 240 by 120, so 0.05 of the width
 * and 0.1 of the height are 12 units each.
 */
const arrows = new Map<number, { step: Place; border: string }>([
	[VYXKey.LEFT, { step: { x: -0.05, y: 0 }, border: 'left' }],
	[VYXKey.RIGHT, { step: { x: 0.05, y: 0 }, border: 'right' }],
	[VYXKey.UP, { step: { x: 0, y: -0.1 }, border: 'top' }],
	[VYXKey.DOWN, { step: { x: 0, y: 0.1 }, border: 'bottom' }],
]);

/** A place of each border, and the line that it is. */
const frame = new Map<string, { middle: Place; line: string }>([
	['left', { middle: { x: 0, y: 0.5 }, line: 'M20 20v80' }],
	['right', { middle: { x: 1, y: 0.5 }, line: 'M100 20v80' }],
	['top', { middle: { x: 0.5, y: 0 }, line: 'M20 20h80' }],
	['bottom', { middle: { x: 0.5, y: 1 }, line: 'M20 100h80' }],
]);

/**
 * Keeps the state of the pictures on the server. Each event changes the borders or the light,
 * draws the picture again from them and sends the whole widget.
 */
export class DrawingAnswers {
	/**
	 * One place for all pictures without borders that this object answers for, starting in the
	 * middle.
	 */
	private light: Place = { x: 0.5, y: 0.5 };

	constructor(
		private readonly areas: DrawingAreaJSON[],
		private readonly page: Page,
	) {}

	take({ id, type, cmd, data }: WidgetEvent): void {
		const area = this.areas.find((known) => known.id === id);
		if (!area || area.scenePrimitive || type !== 'drawingarea') return;
		const arrow = arrows.get(Number(data));
		// A key press carries a key code; other events carry a place, so "0.25;0.5" becomes x 0.25
		// and y 0.5. Such a pair isn't a number as a whole, so it never matches an arrow.
		const [x, y] = cmd === 'keypress' ? [] : data.split(';').map(Number);
		if (area.borders) {
			if (cmd === 'click') choose(area.borders, borderAt({ x, y }));
			else if (arrow) choose(area.borders, arrow.border);
			// A click has just chosen its border and switches it at once. Arrows only move the
			// choice, and the space bar switches what they have chosen.
			if (cmd === 'click' || Number(data) === VYXKey.SPACE) toggleChosen(area.borders);
			area.image = drawFrame(area.borders);
		} else {
			const { light } = this;
			// Letting go of the mouse leaves the light where the last event put it.
			if (arrow) this.light = { x: light.x + arrow.step.x, y: light.y + arrow.step.y };
			else if (cmd !== 'keypress' && cmd !== 'mouseup') this.light = { x, y };
			area.image = drawLight(this.light);
		}
		this.page.update(area);
	}
}

function borderAt({ x, y }: Place): string {
	const distance = (border: string) => {
		const { middle } = frame.get(border)!;
		return Math.hypot(middle.x - x, middle.y - y);
	};
	// On a tie the earlier border in `frame` wins: the exact middle is 0.5 away from all four, and
	// gives the left one.
	return [...frame.keys()].reduce((best, border) => (distance(border) < distance(best) ? border : best));
}

function choose(borders: DrawnBorder[], type: string): void {
	for (const border of borders) border.selected = border.type === type;
}

function toggleChosen(borders: DrawnBorder[]): void {
	const border = borders.find(({ selected }) => selected);
	if (!border) return;
	// A border that only some cells have is first shown for all of them, and the next time hidden.
	border.show = border.dontcare || !border.show;
	border.dontcare = false;
}

/** What is chosen lies on a bar, and what only some of the cells have is grey. */
export function drawFrame(borders: DrawnBorder[]): string {
	// The bar comes before its line, as SVG paints later elements on top. A hidden border keeps
	// its bar, so the choice can still be seen.
	const lines = borders.map(({ type, show, dontcare, selected }) => {
		const { line } = frame.get(type)!;
		const colour = dontcare ? '#9aa1ab' : show ? '#23272e' : 'none';
		const bar = selected ? `<path d="${line}" stroke="#bcd5fb" stroke-width="12"/>` : '';
		return `${bar}<path d="${line}" stroke="${colour}" stroke-width="3"/>`;
	});
	return svgOf(120, 120, `<path d="M28 28h64v64h-64z" fill="#e9ebee"/>${lines.join('')}`);
}

export function drawLight({ x, y }: Place): string {
	const centre = `cx="${x * 100}%" cy="${y * 100}%"`;
	const glow = `<radialGradient id="glow"><stop stop-color="#ffe9a8"/><stop offset="1" stop-color="#ffe9a8" stop-opacity="0"/></radialGradient>`;
	return svgOf(
		240,
		120,
		`${glow}<circle ${centre} r="60" fill="url(#glow)"/><circle ${centre} r="7" fill="#d98a00"/>`,
	);
}

function svgOf(width: number, height: number, content: string): string {
	// The half units put the one unit wide outline on whole pixels: at a width of 240 it runs from
	// 0.5 to 239.5.
	const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><path d="M.5.5h${width - 1}v${height - 1}H.5z" fill="#fff" stroke="#a2a8b1"/>${content}</svg>`;
	// The colours contain "#", which would end the data of the URL if it weren't encoded.
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
