/*
 * Checks that right-to-left sheets mirror places on the canvas. The first test compares a document
 * section's place with pixels drawn through `mirrorOnRTLSheet`; the second flips the whole layout
 * and back through `followSheetDirection`.
 */
import { expect, test } from 'vitest';
import { openTestDocument } from '../../test/testDocument';
import { app } from '../core/app';
import { CanvasSectionObject } from './CanvasSectionObject';

test('on a sheet that runs from right to left, all stands as far from the right edge as else from the left', () => {
	const { sections, tiles } = openTestDocument(1, 1000, 600);
	const section = new CanvasSectionObject('cell');
	Object.assign(section, { documentObject: true, size: [100, 20], backgroundColor: '#123456' });
	sections.addSection(section);
	section.setPosition(30, 40);
	const left = section.myTopLeft[0] - tiles.myTopLeft[0];

	// Swapping the answer moves nothing by itself, so the section has to be placed again.
	app.map._docLayer.isTavloRTL = () => true;
	section.setPosition(30, 40);
	expect(section.myTopLeft[0]).toBe(tiles.myTopLeft[0] + tiles.size[0] - left - 100);

	// What is drawn from the frame's corner lands in the same place.
	section.backgroundColor = undefined;
	tiles.onDraw = () => {
		tiles.mirrorOnRTLSheet();
		tiles.context.fillStyle = '#123456';
		tiles.context.fillRect(left, 40, 100, 20);
	};
	sections.redrawNow();
	const row = sections.context.getImageData(0, 50, sections.width, 1).data;
	// Four bytes per pixel: `4 * x` is the red of pixel x, and 0x12 the red of #123456.
	const drawn = [...Array(sections.width).keys()].filter((x) => row[4 * x] === 0x12);
	expect([drawn[0], drawn.length]).toEqual([section.myTopLeft[0], 100]);
});

test('what stands before the cells changes sides with them, and back', () => {
	const { sections, tiles } = openTestDocument(1, 1000, 600);
	const header = new CanvasSectionObject('row header');
	// Growing stops only at sections of the same `zIndex` that are already placed, hence the
	// shared layer and the processing order.
	Object.assign(header, {
		size: [48, 0],
		expand: ['top', 'bottom'],
		zIndex: tiles.zIndex,
		processingOrder: 1,
	});
	sections.addSection(header);
	const places = () => [header, tiles].map(({ myTopLeft, size }) => [myTopLeft[0], myTopLeft[0] + size[0]]);
	const before = places();
	expect(before[0]).toEqual([0, 48]);

	app.map._docLayer.isTavloRTL = () => true;
	sections.followSheetDirection();
	// Both edges swap: on a canvas 1000 wide, 0 to 48 becomes 952 to 1000.
	expect(places()).toEqual(before.map(([left, right]) => [sections.width - right, sections.width - left]));
	app.map._docLayer.isTavloRTL = () => false;
	sections.followSheetDirection();
	expect(places()).toEqual(before);
});
