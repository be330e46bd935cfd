/*
 * Drives the save button through changes, saves, answers and passing time, and compares its class,
 * its disabled attribute and the tooltips shown. Each test has a new SaveState and a button
 * already handed to it, while the tooltip stub collects texts in one shared array that the setup
 * empties. Time is faked, so both the hiding timer and the age of a user's save move only when a
 * test advances the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { SaveState } from './SaveState';

let state: SaveState;
let button: HTMLElement;
const tooltips: string[] = [];

beforeEach(() => {
	vi.useFakeTimers();
	const { map } = createTestMap();
	const showFor = (_element: HTMLElement, text: string) => void tooltips.push(text);
	map.tooltip = { showFor, beginShow() {}, beginHide() {}, dismiss() {}, renew() {} };
	tooltips.length = 0;
	// Goes before the constructor, which reads this flag for its first status.
	app.file.modified = false;
	state = new SaveState(map);
	button = newButton();
});
afterEach(() => vi.useRealTimers());

function newButton(): HTMLElement {
	const button = document.createElement('div');
	document.body.append(button);
	// The text is set before takeButton, because setting it later would wipe out the spinner
	// appended there.
	button.textContent = 'Save';
	state.takeButton(button);
	return button;
}

/**
 * Sets both sources: showSaveFailedStatus reads the flag, while showModifiedStatus goes by its
 * argument.
 */
function change(isModified: boolean): void {
	app.file.modified = isModified;
	state.showModifiedStatus(isModified);
}

const isBusy = () => button.hasAttribute('disabled');

test('a save that the user asked for ends with a word, and the button is free again', () => {
	change(true);
	expect(button.className).toBe('savemodified');
	state.markUserSave();
	expect([button.className, isBusy()]).toEqual(['saving', true]);
	state.showSavedStatus();
	change(false);
	// This second answer finds the status "saved" and returns early, so there is one tooltip, not
	// two.
	state.showSavedStatus();
	expect([button.className, tooltips]).toEqual(['saved', ['Saved']]);
	vi.advanceTimersByTime(2000);
	expect([button.className, isBusy()]).toEqual(['', false]);
});

test('a save whose answer the line has lost keeps nobody waiting', () => {
	change(true);
	state.markUserSave();
	app.map.fire('statusindicator', { statusType: 'reconnected' });
	expect([button.className, isBusy()]).toEqual(['savemodified', false]);
	change(false);
	expect(button.className).toBe('');
});

test('nobody is told of saves that they have not asked for, or so long ago', () => {
	change(true);
	state.showSavingStatus();
	state.showSavedStatus();
	change(true);
	state.markUserSave();
	// One second past the 30,000 ms window: the button still says "saved", but no tooltip comes.
	vi.advanceTimersByTime(31_000);
	state.showSavedStatus();
	expect([button.className, tooltips]).toEqual(['saved', []]);
});

test('changes that are made during a save, and those that could not be saved, are still to be saved', () => {
	change(true);
	state.markUserSave();
	// Puts the status back to "savemodified", so the answer that follows is ignored.
	change(true);
	state.showSavedStatus();
	expect([button.className, isBusy()]).toEqual(['savemodified', false]);
	state.markUserSave();
	state.showSaveFailedStatus();
	expect([button.className, isBusy(), tooltips]).toEqual(['savemodified', false, []]);
	button = newButton();
	expect(button.className).toBe('savemodified');
	// Somebody else saves the document.
	change(false);
	expect(button.className).toBe('');
});
