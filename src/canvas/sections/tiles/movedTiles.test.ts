/*
 * Checks where old tile pixels are painted after column widths change, using one picture that is
 * coloured by column. Each change takes the same order: `keepTextsInCells` notes the old places,
 * `resize` alters the geometry, and the returned callback stores the move that `shown` then draws
 * and reads back as letters.
 */
import { expect, test, vi } from 'vitest';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { Tile } from '../../../app/tiles/Tile';
import { TileCoordData } from '../../../app/tiles/TileCoordData';
import { app } from '../../../core/app';
import { SheetGeometry } from '../../../geometry/sheet/SheetGeometry';
import { drawMovedTile, keepTextsInCells } from './movedTiles';

test('until its answer comes, a tile shows each cell where it is now, also after a second change', () => {
	Object.assign(app, { dpiScale: 1 });
	let part = '0';
	// Read anew at each call, so setting `part` later switches the sheet.
	const _docLayer = { getSplitPanesContext() {}, getSelectedPart: () => part };
	app.map = { getZoom: () => 10, _docLayer } as unknown as typeof app.map;
	// A pixel for each column: the first ones red, green and blue.
	const picture = new OffscreenCanvas(100, 1);
	const colors = ['#f00', '#0f0', '#00f'];
	const paint = picture.getContext('2d')!;
	for (const [column, color] of colors.entries()) {
		paint.fillStyle = color;
		paint.fillRect(column * 10, 0, 10, 1);
	}
	const tile = new Tile(new TileCoordData(0, 0, 10, '0', 0));
	tile.image = picture.transferToImageBitmap();
	tile.wireId = 1;
	vi.spyOn(RenderManager, 'getTilesWithBitmaps').mockReturnValue([tile]);

	const geometry = new SheetGeometry();
	const resize = (sizes: string) => {
		const plain = { hidden: '0:9 ', filtered: '0:9 ' };
		const rows = { ...plain, sizes: '15:9 ' };
		geometry.update({ maxtiledcolumn: '9', maxtiledrow: '9', part: 0, columns: { ...plain, sizes }, rows });
	};
	const shown = () => {
		const context = new OffscreenCanvas(60, 1).getContext('2d')!;
		if (!drawMovedTile(context as unknown as CanvasRenderingContext2D, tile, { x: 0, y: 0 }))
			return 'as it is';
		const { data } = context.getImageData(0, 0, 60, 1);
		const letters = Array.from({ length: 12 }, (_, i) => {
			// One pixel in five, the third: four bytes each, so letter 1 reads pixel 7 at byte 28.
			const [red, green, blue] = data.slice(i * 20 + 8, i * 20 + 11);
			return (red && 'r') || (green && 'g') || (blue && 'b') || '.';
		});
		return letters.join('');
	};

	resize('150:9 ');
	geometry.setViewArea([0, 0, 900, 15]);
	expect(shown()).toBe('as it is');
	// Another sheet is shown.
	part = '1';
	let change = keepTextsInCells(geometry);
	resize('450:0 150:9 ');
	change();
	expect(shown()).toBe('as it is');
	// Goes back without `keepTextsInCells`, so no move is noted.
	resize('150:9 ');

	part = '0';
	change = keepTextsInCells(geometry);
	resize('300:0 150:9 ');
	change();
	// Column 0 grows from 10 to 20 pixels: red keeps its 10, the rest shifts by 10.
	expect(shown()).toBe('rr..ggbb....');
	change = keepTextsInCells(geometry);
	resize('300:0 75:1 150:9 ');
	change();
	// Green is cut to 5 pixels; blue's shifts add up, 10 - 5 = 5, so it starts at 25.
	expect(shown()).toBe('rr..gbb.....');
	// The move was stored under answer 1, so it no longer applies.
	tile.answered(2);
	expect(shown()).toBe('as it is');
});
