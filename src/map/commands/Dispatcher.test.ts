import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { Dispatcher } from './Dispatcher';

test('a name runs an action of the client, else the clipboard, else the engine', () => {
	const { map, sent } = createTestMap();
	map.setPermission('edit');
	const levels: number[] = [];
	app.zoomControl = { zoomTo: (level: number) => levels.push(level) } as never;
	const clipboard = vi.spyOn(map._clip, '_execCopyCutPaste').mockReturnValue();
	const error = vi.spyOn(app.console, 'error').mockReturnValue();

	const dispatcher = new Dispatcher();
	for (const action of ['zoomin', 'zoomout', 'zoomreset', 'copy', '.vyx:Cut', '.vyx:Undo', 'none']) {
		dispatcher.dispatch(action);
	}
	dispatcher.dispatch('.vyx:Color', { Color: { type: 'long', value: 255 } });
	expect(levels).toEqual([11, 9, 10]);
	expect(clipboard.mock.calls).toEqual([['copy'], ['cut']]);
	expect(sent).toEqual(['vyx .vyx:Undo', 'vyx .vyx:Color {"Color":{"type":"long","value":255}}']);
	expect(error.mock.calls).toEqual([['unknown dispatch: "none"']]);
});
