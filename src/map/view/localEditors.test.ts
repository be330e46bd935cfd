/** What only apps have: others who edit copies of the document, and documents restored after a crash. */

import { beforeEach, expect, test } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { EditingTogether } from './EditingTogether';
import { RecoveredDocument } from './RecoveredDocument';

let map: TestMap['map'];
let sent: TestMap['sent'];
/** The titles of the questions, and the texts of the notices. */
let asked: string[];
/**
 * A set, so a text shown twice counts once, and closing needs exactly the text that was shown.
 */
let notices: Set<string>;
/**
 * Taken from the sixth argument of showYesNoButton; each new question replaces it, so a call
 * answers the latest one.
 */
let agree: () => void;
beforeEach(() => {
	({ map, sent } = createTestMap());
	addTestLayer(map);
	map.editingTogether = new EditingTogether(map);
	asked = [];
	notices = new Set();
	Object.assign(map.uiManager, {
		showYesNoButton(_id: string, title: string, ...rest: unknown[]) {
			asked.push(title);
			agree = rest[3] as () => void;
		},
		showSnackbar: (text: string) => notices.add(text),
		closeSnackbarWithLabel: (text: string) => notices.delete(text),
	});
});

test('who edits a copy is asked once for each person who comes, and goes on with them on the server', () => {
	map.setPermission('readonly');
	// In a replacement string "$&" stands for the matched text, so this name shows that names get
	// into the messages unchanged.
	map.editingTogether.onUserJoined('$& Ann', undefined, 'u1');
	expect(asked).toEqual([]);
	map.setPermission('edit');
	// Asks three times: once for "u1", whose repeat is skipped, and once for each undefined id,
	// which can't be recognised again. Leaving and coming back makes "u1" the fourth.
	for (const id of ['u1', 'u1', undefined, undefined])
		map.editingTogether.onUserJoined('$& Ann', undefined, id);
	map.editingTogether.onUserLeft('u1');
	map.editingTogether.onUserJoined('$& Ann', undefined, 'u1');
	expect(asked).toEqual(Array(4).fill('$& Ann opened this document'));
	agree();
	expect(window._switchToServerAfterSave).toBe(true);
	expect(sent.at(-1)).toMatch(/^save /);
	// The flag is on the window, which outlives this test's map.
	window._switchToServerAfterSave = undefined;
});

test('who reads waits until the others have saved their copies', () => {
	app.localEditorNames = ['$& Ann', 'Ben'];
	map.setPermission('edit');
	map.editingTogether.waitForOthers();
	// The view stops editing as soon as the question is up, before it is answered.
	expect([map.isReadOnlyMode(), asked]).toEqual([true, ['$& Ann, Ben started editing']]);
	agree();
	expect(sent).toContain('requestcollabediting');
	expect([...notices]).toEqual(['Waiting for $& Ann, Ben to save and edit together...']);
	map.editingTogether.onCopySaved();
	expect([map.isEditMode(), notices.size]).toEqual([true, 0]);

	map.setPermission('readonly');
	// Emptied in place, because the test map goes on writing to this same array.
	sent.length = 0;
	map.editingTogether.onOtherEditing('$& Ann');
	agree();
	// With no copies to wait for, agreeing switches to editing at once and sends no request for
	// editing together.
	expect([map.isEditMode(), sent]).toEqual([true, ['viewreadonly false']]);
});

test('a restored document says so until it is saved, except behind the start screen', () => {
	new RecoveredDocument(map);
	map.fire('recovered');
	map.fire('docloaded', { status: false });
	expect(notices.size).toBe(0);
	// The notice needs a loaded document; the event with a false status before it shows nothing.
	map._docLoaded = true;
	map.fire('modeselected', { mode: 'view' });
	expect(notices.size).toBe(1);
	map.fire('backstageshow');
	expect(notices.size).toBe(0);
	map.fire('backstagehide');
	expect(notices.size).toBe(1);
	map.fire('commandresult', { commandName: '.vyx:Save', success: true });
	// Once the save has succeeded, a cancelled "save as" doesn't bring the notice back.
	map.fire('saveascancelled');
	expect(notices.size).toBe(0);
});
