/*
 * Builds ghosts for pictures of 160 by 90 and compares their layers, size and count with a table.
 * Layers are listed in document order, so the deepest comes first and the grabbed slide last, at
 * 0px. Three layers add two steps of 6 to the framed width: 160 + 2 + 12 = 174.
 */
import { expect, test } from 'vitest';
import { buildSlideDragGhost, type GhostPicture } from './dragGhost';

const pixels = Object.assign(document.createElement('canvas'), { width: 320, height: 180 });

test.each<[what: string, sources: GhostPicture[], count: number, layers: string[], size: string]>([
	['a slide', ['data:,a'], 1, ['IMG 0px'], '162px 92px'],
	[
		'a stack, the first one on top',
		['data:,a', pixels, 'data:,c'],
		3,
		['IMG 12px', 'CANVAS 6px', 'IMG 0px'],
		'174px 104px',
	],
	['more than show', Array(9).fill(pixels), 9, ['CANVAS 12px', 'CANVAS 6px', 'CANVAS 0px'], '174px 104px'],
	['one whose picture has not come', ['', pixels, null], 3, ['CANVAS 0px'], '162px 92px'],
])('%s', (_what, sources, count, layers, size) => {
	const ghost = buildSlideDragGhost(sources, 160, 90, count);
	const pictures = [...ghost.querySelectorAll<HTMLElement>('img, canvas')];
	expect(pictures.map(({ tagName, style }) => `${tagName} ${style.left}`)).toEqual(layers);
	expect(`${ghost.style.width} ${ghost.style.height}`).toBe(size);
	expect(ghost.textContent).toBe(count > 1 ? String(count) : '');
});
