/*
 * Fires command states at a test map and checks what they change: styles and classes of the page,
 * the state store, the presentation's data, notices and menu items. A new map with stubs for the
 * document, its layer and the canvas sections is set up before each test. The effects are expected
 * synchronously, so each test reads them right after firing, without waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { viewActions } from '../view/actions';

let opened: TestMap;

beforeEach(() => {
	opened = createTestMap({ stateChangeHandler: true });
	app.activeDocument = {
		activeModes: [0],
		// Since no mode counts as active, a state of 'true' for the slide master is a change, and
		// its reaction doesn't return early.
		isModeActive: () => false,
	} as unknown as typeof app.activeDocument;
	addTestLayer(opened.map, { _onShownPartChanged() {} });
	app.sectionContainer = {
		requestReDraw() {},
		removeSection() {},
		doesSectionExist: () => true,
	} as unknown as typeof app.sectionContainer;
});

function change(commandName: string, state: unknown): void {
	opened.map.fire('commandstatechanged', { commandName, state });
}

test('the blink time sets the pace of what blinks, and is no state', () => {
	// The custom property holds twice the time that is sent: 400 becomes 800ms.
	change('.vyx:CursorBlinkTime', '400');
	expect(document.documentElement.style.getPropertyValue('--caret-blink-time')).toBe('800ms');
	expect(opened.map.stateChangeHandler.getItemValue('CursorBlinkTime')).toBeUndefined();
});

test('the page shows the slide master with the next state of any command', () => {
	const { classList } = document.getElementById('document-container')!;
	change('.vyx:SlideMasterPage', 'true');
	expect([app.activeDocument.activeModes, classList.contains('slide-normal-mode')]).toEqual([[1], true]);
	// An unrelated command brings the classes up to date. The state before it changed
	// `activeModes` at once, but left the container with its normal class.
	change('.vyx:Bold', 'true');
	expect([classList.contains('slide-master-mode'), classList.contains('slide-normal-mode')]).toEqual([
		true,
		false,
	]);
});

test('page links become places with an address', () => {
	change('.vyx:PageLinks', '{"links":[{"rectangle":"1000x500@(2000,3000)","uri":"a"}]}');
	expect(opened.map.stateChangeHandler.getItemValue('PageLinks')).toEqual([
		{ rectangle: new SimpleRectangle(2000, 3000, 1000, 500), uri: 'a' },
	]);
	// Without links the stored value becomes an empty list, so the link from before is gone.
	change('.vyx:PageLinks', undefined);
	expect(opened.map.stateChangeHandler.getItemValue('PageLinks')).toEqual([]);
});

test('a slide that is edited in the overview has a note until it is done', () => {
	const close = vi.fn();
	opened.map.uiManager.closeSnackbarWithLabel = close;
	change('.vyx:PreviewEditMode', { active: true, part: 2, x: 10, y: 20, width: 30, height: 40 });
	// Going from slide 2 straight to slide 3 closes the first note; ending the mode closes the
	// second. That makes the two calls counted below.
	change('.vyx:PreviewEditMode', { active: true, part: 3 });
	expect(app.slidra.previewEditMode).toMatchObject({ active: true, part: 3 });
	expect(opened.notices).toEqual([expect.stringContaining('slide 2'), expect.stringContaining('slide 3')]);
	change('.vyx:PreviewEditMode', { active: false });
	expect(app.slidra.previewEditMode).toMatchObject({ active: false, part: -1 });
	expect(close).toHaveBeenCalledTimes(2);
});

test('form controls can be designed while the engine offers it, from ribbon and menus', () => {
	const { map, sent } = opened;
	const shown = new Set<string>();
	// Both bars write to one set, so an id counts once, and the comparison below depends on the
	// order in which ids are first shown.
	const bar = { showItem: (id: string) => shown.add(id), hideItem: (id: string) => shown.delete(id) };
	Object.assign(map, { menubar: bar });
	Object.assign(map.uiManager, { notebookbar: bar });
	map.setPermission('edit');
	// A state of 'false' still offers the switch: the items show, and the action below asks for
	// the opposite, true.
	change('.vyx:SwitchControlDesignMode', 'false');
	const ids = ['insert-switch-control-design-mode', 'insert-designmode-break', 'switchcontroldesignmode'];
	expect([...shown]).toEqual(ids);
	viewActions.find(([name]) => name === 'switchcontroldesignmode')![1]({} as never);
	expect(sent.at(-1)).toContain('{"SwitchControlDesignMode":{"type":"boolean","value":true}}');
	change('.vyx:SwitchControlDesignMode', '');
	expect([...shown]).toEqual([]);
});
