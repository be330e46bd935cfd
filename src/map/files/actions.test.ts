/*
 * Records what closing the document sets off, and in which order, in a browser and in a native app
 * with or without a storage to save to. Globals and `_saveAndClose`, put in place before the
 * action runs, choose the branch it takes. Host messages and direct calls end up in one list, so
 * their order can be compared.
 */
import { afterEach, expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { fileActions } from './actions';

const shell = ['ThisIsAnApp', 'postMobileMessage', 'collab'];

afterEach(() => {
	for (const name of shell) Reflect.deleteProperty(window, name);
});

/** What closing the document tells, in its order. */
function close(isNative: boolean, isRemote = false): string[] {
	const { map, hostMessages } = createTestMap();
	const told: string[] = [];
	// Emptying the source keeps the next flush from telling the same messages again.
	const flush = () => told.push(...hostMessages.splice(0).map(({ msgId }) => msgId));
	const tell = (text: string) => {
		flush();
		told.push(text);
	};
	const app = {
		ThisIsAnApp: true,
		postMobileMessage: tell,
		collab: { leave: () => tell('leave') },
	};
	if (isNative) Object.assign(window, app);
	if (isRemote) {
		// Calls back at once, so the list is complete when `close` returns.
		map._saveAndClose = (onStored) => {
			tell('save');
			onStored();
		};
	}
	map.on('unload', () => tell('unload'));
	fileActions.find(([name]) => name === 'closeapp')![1]();
	return told;
}

test.each([
	['in a browser', ['close', 'UI_Close', 'unload'], false],
	['in a native app', ['BYE', 'unload'], true],
	['in a native app, from a storage', ['save', 'leave', 'UI_Close', 'BYE', 'unload'], true, true],
])('closing the document %s tells: %s', (_where, told, ...how) => {
	expect(close(...(how as [boolean, boolean]))).toEqual(told);
	expect(document.body.checkVisibility()).toBe(false);
});
