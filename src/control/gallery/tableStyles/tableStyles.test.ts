/*
 * Plays both the engine and the user against the table styles: `tell` feeds in command states, and
 * handlers from `ownWidgets` stand for picks in the bar. Results are read from two records, the
 * messages caught on their way to `MessageRouter` in `told`, and the lines the test map has sent
 * in `sent`. Both start empty before each test, and the helpers look at the latest message of a
 * kind.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../../test/testMap';
import { app } from '../../../core/app';
import type { IconViewEntry } from '../../../protocol/dialogs/iconViews';
import { VYXKey } from '../../../protocol/keys';
import { MessageRouter } from '../../jsdialog/host/messageRouter';
import { ownWidgets } from '../ownWidgets';
import { onCommandState, startTableStyles } from './feature';

/** What the bar was told, and what the engine. */
let told: Parameters<typeof MessageRouter.processMessage>[0][];
let sent: (string | Blob)[];

beforeEach(() => {
	({ sent } = createTestMap({ stateChangeHandler: true }));
	addTestLayer(app.map);
	app.map.setPermission('edit');
	// Emptied in place, because the map goes on adding to this same array. What the setup itself
	// has sent doesn't count.
	sent.length = 0;
	told = [];
	vi.spyOn(MessageRouter, 'processMessage').mockImplementation((message) => told.push(message));
	startTableStyles();
});

/** As the engine tells it: the store of states hears it first. */
function tell(commandName: string, state?: unknown, enabled?: boolean): void {
	app.map.fire('commandstatechanged', { commandName, state, enabled });
	onCommandState({ commandName, state, enabled });
}

const listStyles = (...names: string[]) => {
	// The "!" tells a shown `UIName` from the bare `Name`. With a header row as its one element, a
	// style has no stripes to offer.
	const TableStyles = names.map((Name) => ({ Name, UIName: `${Name}!`, Elements: [{ Type: 'HeaderRow' }] }));
	tell('.vyx:TableStyles', JSON.stringify({ TableStyles }));
};
const entries = (): IconViewEntry[] => {
	const update = told.findLast((message) => message.action === 'update');
	// Follows first children down to the widget that has the entries.
	const find = (widget?: { entries?: unknown; children?: object[] }): unknown =>
		widget?.entries ?? find(widget?.children?.[0]);
	return find(update?.control) as IconViewEntry[];
};
const texts = () => entries().map(({ text }) => text);
const selection = () => {
	const order = told.findLast((message) => message.action === 'action');
	return order?.data.position;
};

test('styles stand in sections by their numbers, and picks find them by their rows', () => {
	// Number 10 comes before 2 here, and comparing plain text would leave it so. "None" is also
	// the name of a custom style, which mustn't be taken for the entry without "!" under "Light".
	listStyles('Mine', 'AllDark3', 'AMedium10', 'AMedium2', 'None');
	expect(texts()).toEqual([
		...['Light', 'None'],
		...['Medium', 'AMedium2!', 'AMedium10!'],
		...['Dark', 'AllDark3!'],
		...['Custom', 'Mine!', 'None!'],
	]);
	// Rows count styles alone: -1 is the entry for no style, and a heading carries the row of the
	// style after it.
	expect(entries().map(({ row }) => row)).toEqual(['sep-0', -1, 'sep-0', 0, 1, 'sep-2', 2, 'sep-3', 3, 4]);

	tell('.vyx:DatabaseSettings', { TableStyleName: 'AllDark3', UseColStripes: true });
	// Positions count headings too, so row 2 stands at 6. An unknown name falls back to "None" at
	// 1, and a missing state selects nothing.
	expect(selection()).toBe(6);
	tell('.vyx:DatabaseSettings', { TableStyleName: 'Lost' });
	expect(selection()).toBe(1);
	tell('.vyx:DatabaseSettings', undefined, true);
	expect(selection()).toBe(-1);

	const use = ownWidgets.get('tablestyles_design')!;
	// Selecting only marks row 1, which is "AMedium10". The key applies it.
	use('select', 1);
	expect(sent).toEqual([]);
	use('keypress', VYXKey.RETURN);
	expect(sent.at(-1)).toContain('"DatabaseSettings.StyleID":{"type":"string","value":"AMedium10"}');
	// What a new table shows follows from its style.
	expect(sent.at(-1)).toContain('"DatabaseSettings.HeaderRow":{"type":"boolean","value":true}');
	expect(sent.at(-1)).toContain('"DatabaseSettings.StripedRows":{"type":"boolean","value":false}');
});

// Broken JSON leaves the earlier list standing, while JSON that parses but holds no usable style
// empties it.
test.each([
	['no JSON', '{', ['Light', 'None', 'Custom', 'Mine!']],
	['no list', '{}', ['Light', 'None']],
	[
		'things that are no styles',
		'{"TableStyles":[null,{"Name":"A"},{"Name":"B","Elements":[null]}]}',
		['Light', 'None'],
	],
])('a state with %s does no harm to the next one', (_, state, shown) => {
	const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	listStyles('Mine');
	tell('.vyx:TableStyles', state);
	expect(texts()).toEqual(shown);
	tell('.vyx:DatabaseSettings', { TableStyleName: 'Mine' }, false);
	// "Mine!" stands at 3 if it has survived. Otherwise no order to select has gone out at all.
	expect(selection()).toBe(shown.length > 2 ? 3 : undefined);
	listStyles('Other');
	expect(texts().at(-1)).toBe('Other!');
	log.mockRestore();
});

test('what a colour says never becomes markup', () => {
	const Elements = [{ Type: 'HeaderRow', FillColor: '"/><script>' }];
	// Even an escaped "script" would fail here, so the colour has to be left out altogether.
	const picture = app.tableStyles.generateIcon({ Name: 'A', UIName: 'A', Elements });
	expect(decodeURIComponent(picture)).not.toContain('script');
});

test('texts show the pictures of the engine, and mark a style once', () => {
	const style = { Name: 'A', DisplayName: '', Image: '' };
	// The same style is in two sections and gets rows 0 and 1, of which just the first is marked.
	// Its empty `DisplayName` gives way to `Name`.
	const list = [{ Separator: true, Title: 'Used' }, style, { Separator: true, Title: 'All' }, style];
	tell('.vyx:TableStyleList', { TableStyles: [...list, { Name: 'B', DisplayName: 'Bee', Image: 'data:,' }] });
	tell('.vyx:TableStyle', 'B');
	tell('.vyx:SetTableStyle', 'A');
	expect(entries().map(({ text, row, selected }) => [text, row, selected])).toEqual([
		['Used', undefined, undefined],
		['A', 0, true],
		['All', undefined, undefined],
		['A', 1, false],
		['Bee', 2, false],
	]);
	const use = ownWidgets.get('table-design-styles')!;
	use('select', 2);
	use('activate', 2);
	expect(sent.at(-1)).toBe('vyx .vyx:SetTableStyle {"SetTableStyle":{"type":"string","value":"B"}}');
});
