import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { addActions, inDocuments } from '../../app/actionTable';
import { scrollingActions } from '../../canvas/sections/scrolling/actions';
import { app } from '../../core/app';
import { clipboardActions } from '../clipboard/actions';
import { Dispatcher } from './Dispatcher';

addActions(scrollingActions, clipboardActions);

test('a name runs an action of the client, else the clipboard, else the engine', () => {
	const { map, sent } = createTestMap();
	map.setPermission('edit');
	const levels: number[] = [];
	app.zoomControl = { level: 10, zoomTo: (level: number) => levels.push(level) } as never;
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

test('an action belongs to its types of documents, and reaches the open one when it comes late', () => {
	const { map } = createTestMap();
	map.getDocType = () => 'text';
	app.definitions.dispatcher = Dispatcher;
	app.dispatcher = new Dispatcher();
	const run: unknown[] = [];
	const error = vi.spyOn(app.console, 'error').mockReturnValue();
	addActions(
		inDocuments(['text', 'drawing'], [['fold', (data) => run.push(data)]]),
		inDocuments(['spreadsheet'], [['insertsheet', () => run.push('insertsheet')]]),
	);
	app.dispatcher.dispatch('fold', 1);
	app.dispatcher.dispatch('insertsheet');
	expect(run).toEqual([1]);
	expect(error).toHaveBeenLastCalledWith('unknown dispatch: "insertsheet"');
	expect(() => addActions([['fold', () => {}]])).toThrow('Two actions are called "fold"');
});
