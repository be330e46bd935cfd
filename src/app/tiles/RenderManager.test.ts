/*
 * Follows the choice of a renderer through one document's life: tiles draw until a renderer has
 * joined for the type and the page also asks for it. The store of tiles goes on taking messages
 * beside the other renderer.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { addRenderer, type Renderer } from './Renderer';
import { RenderManager } from './RenderManager';
import { TileCoordData } from './TileCoordData';

afterEach(() => RenderManager.dispose());

test('another renderer draws the documents for which it has joined, if the page wants them drawn so', () => {
	const { map } = createTestMap();
	// The store of tiles registers its worker handlers on each `initialize`, whoever draws in the
	// end.
	Object.assign(app.socket, { setTaskHandler() {}, addTaskErrorHandler() {} });
	map._docLayer = { _docType: 'drawing', getIndexFromPart: () => 0 } as never;
	const renderer = {
		kind: () => 'slides',
		initialize: vi.fn(),
		discardAllCache: vi.fn(),
		overlapInvalidatedRectangleWithView: vi.fn(),
	};
	addRenderer('drawing', () => renderer as unknown as Renderer);
	RenderManager.initialize('drawing');
	expect(RenderManager.kind()).toBe('tiles');

	// From here on the page wants vectors, but nothing has joined for texts, so these stay with
	// tiles.
	vi.spyOn(window, 'startsDrawnFromVectors').mockReturnValue(true);
	RenderManager.initialize('text');
	expect(RenderManager.kind()).toBe('tiles');
	RenderManager.initialize('drawing');
	// The single call shows that the first `initialize` left the renderer alone.
	expect([RenderManager.kind(), renderer.initialize.mock.calls.length]).toEqual(['slides', 1]);
	const change = ['0', 0, 7, new SimpleRectangle(0, 0, 10, 10)] as const;
	RenderManager.overlapInvalidatedRectangleWithView(...change);
	expect(renderer.overlapInvalidatedRectangleWithView).toHaveBeenCalledExactlyOnceWith(...change);
	// No tile is drawn, but the small pictures of the list come as tiles.
	expect(RenderManager.isValidTile(new TileCoordData(0, 0, 10, '0', 0))).toBe(false);
	const previews: string[] = [];
	map.on('tilepreview', ({ id }) => previews.push(String(id)));
	// Reaches the store through `_tileMessages`, which stays set while `_tiles` is undefined.
	RenderManager.onTileMsg(
		'tile: nviewid=0 part=0 id=3 width=180 height=100 tileposx=0 tileposy=0 tilewidth=1 tileheight=1 wid=4',
	);
	expect(previews).toEqual(['3']);
	RenderManager.dispose();
	expect(renderer.discardAllCache).toHaveBeenCalledOnce();
});
