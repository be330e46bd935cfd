import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';

test.each([
	['true', 'true', 0],
	[{ marking: 'a' }, { marking: 'a' }, 0],
	['part {"id":1} end', { id: 1 }, 0],
	['{ alone', '{ alone', 0],
	['} and {', '} and {', 1],
	[undefined, undefined, 0],
])('the state %j is kept as %j', (state, kept, errors) => {
	const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	const { map } = createTestMap({ stateChangeHandler: true });
	const store = map.stateChangeHandler;
	map.fire('commandstatechanged', { commandName: 'Bold', state });
	map.fire('commandstatechanged', { commandName: 'Bold', state: 'other', uiOnly: true });
	expect([store.getItemValue('.vyx:Bold'), store.getItemValue('Bold')]).toEqual([kept, kept]);
	expect(log).toHaveBeenCalledTimes(errors);
	log.mockRestore();
});
