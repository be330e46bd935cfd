/*
 * Fires state events on a test map and checks what the store keeps and what its followers hear.
 */
import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { CommandStatus } from './StateChanges';

// Text with both braces is parsed from the first { to the last }, or whole when it is a list. In
// '} and {' that cut runs from 6 to 1 and holds nothing, so parsing fails, one error is logged and
// the text is kept.
test.each([
	['true', 'true', 0],
	[{ marking: 'a' }, { marking: 'a' }, 0],
	['part {"id":1} end', { id: 1 }, 0],
	['{ alone', '{ alone', 0],
	['} and {', '} and {', 1],
	['[{"id":1},{"id":2}]', [{ id: 1 }, { id: 2 }], 0],
	[true, 'true', 0],
	[undefined, undefined, 0],
])('the state %j is kept as %j', (state, kept, errors) => {
	const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	const { map } = createTestMap();
	const store = map.stateChangeHandler;
	map.fire('commandstatechanged', { commandName: 'Bold', state });
	map.fire('commandstatechanged', { commandName: 'Bold', state: 'other', uiOnly: true });
	expect([store.getItemValue('.vyx:Bold'), store.getItemValue('Bold')]).toEqual([kept, kept]);
	expect(log).toHaveBeenCalledTimes(errors);
	log.mockRestore();
});

test('who follows a state hears of it from the last one on, until the signal ends', () => {
	const { map } = createTestMap();
	const store = map.stateChangeHandler;
	const tell = (event: object) => map.fire('commandstatechanged', { commandName: '.vyx:Bold', ...event });
	const heard: unknown[] = [];
	const following = new AbortController();
	const note = ({ isOn, isEnabled }: CommandStatus) => heard.push([isOn, isEnabled]);
	store.follow('Bold', note, following.signal);
	tell({ state: 'true' });
	store.follow('.vyx:Bold', note, following.signal);
	tell({ state: '{"Default":false,"Landscape":true}' });
	// One call for 'true', one at once for the second `follow`, and two for the record, where a
	// single true flag means on.
	expect(heard.splice(0)).toEqual(Array(4).fill([true, true]));

	tell({ enabled: false });
	expect(store.statusOf('Bold')).toEqual({ value: undefined, isOn: undefined, isEnabled: false });
	tell({ state: 'false' });
	// Followers hear of this state, but the store keeps 'false', which had also enabled the
	// command again.
	tell({ state: 'disabled', uiOnly: true });
	expect(store.statusOf('Bold')).toEqual({ value: 'false', isOn: false, isEnabled: true });
	following.abort();
	tell({ state: 'true' });
	expect(heard).toEqual([
		...Array(2).fill([undefined, false]),
		...Array(2).fill([false, true]),
		...Array(2).fill([undefined, false]),
	]);
});
