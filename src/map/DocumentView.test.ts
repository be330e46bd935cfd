/*
 * Drives whole document views from outside and checks what comes out of them. Tests build a view
 * with `createTestMap`, push it on by events, method calls or DOM input, then compare getters, or
 * lists that listeners filled in order of arrival. Such a list proves order as well as number, so
 * several sources often push into the same one. The views share `app`, `window` and the element
 * with the id `map`, so a test that swaps a global puts it back in `finally`.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../test/testMap';
import { Control } from '../control/Control';
import { languagesToOffer } from '../control/menus/languages';
import { app } from '../core/app';
import { Handler } from '../core/Handler';
import { Layer } from '../layer/Layer';
import { DocumentView } from './DocumentView';

/**
 * Hooks and map events land in one list, so a test can tell where between `onAdd` and `onRemove`
 * an event was heard.
 */
class RecordingLayer extends Layer {
	calls: string[] = [];
	override beforeAdd(): void {
		this.calls.push('beforeAdd');
	}
	onAdd(): void {
		this.calls.push('onAdd');
	}
	onRemove(): void {
		this.calls.push('onRemove');
	}
	override getEvents() {
		return { zoomend: () => this.calls.push('zoomend') };
	}
}

test('the view counts as initialized once all five conditions are met, in any order', () => {
	const { map } = createTestMap();
	const complete = vi.fn();
	map.on('statusindicator', ({ statusType }) => {
		if (statusType === 'initializationcomplete') complete();
	});
	// The same command twice must count once. If repeats counted, two font answers, one style
	// answer, the layer and the finished status would already make five, and the check before the
	// permission would fail.
	map.fire('updatetoolbarcommandvalues', { commandName: '.vyx:CharFontName', commandValues: {} });
	map.fire('updatetoolbarcommandvalues', { commandName: '.vyx:CharFontName', commandValues: {} });
	map.fire('updatetoolbarcommandvalues', { commandName: '.vyx:StyleApply', commandValues: {} });
	map.fire('doclayerinit');
	map.initialization.meet('statusindicatorfinish');
	expect(map.getContainer().classList.contains('initialized')).toBe(false);

	map.setPermission('edit');
	// Comes after the view is complete: it must not announce completion a second time.
	map.setPermission('edit');
	expect(map.getContainer().classList.contains('initialized')).toBe(true);
	expect(complete).toHaveBeenCalledOnce();
});

test('a container is needed, and carries one map at a time', () => {
	const { map } = createTestMap();
	expect(() => new DocumentView('nowhere')).toThrow('Map container not found.');
	expect(() => new DocumentView('map')).toThrow('Map container is already initialized.');
	// Closing takes the element out of the `occupied` set, which is what lets the next constructor
	// have it.
	map.remove();
	expect(new DocumentView('map').getContainer()).toBe(map.getContainer());
});

test.each([
	[25, 18],
	[0, 1],
	[10, 10],
])('opens at zoom %i as %i', (asked, given) => {
	// The default limits are 1 and 18, so 25 becomes 18. Zero is a level that was asked for, not a
	// missing option: it is raised to 1 and doesn't fall back to the default of 10.
	expect(createTestMap({ zoom: asked }).map.getZoom()).toBe(given);
});

test('a handler is switched on by the option of its name', () => {
	class Recorder extends Handler {
		addHooks(): void {}
	}
	const { map } = createTestMap({ stateChangeHandler: true, keyboard: false });
	// Each call replaces the member of that name, and only an option that is exactly `true`
	// enables the handler. Without a class the call does nothing but return the map, so the chain
	// holds.
	map.addHandler('stateChangeHandler', Recorder).addHandler('keyboard', Recorder).addHandler('missing');
	expect([map.stateChangeHandler.enabled(), map.keyboard.enabled()]).toEqual([true, false]);
	map.remove();
	expect(map.stateChangeHandler.enabled()).toBe(false);
});

test('a layer is added once, and hears the map only while it is on it', () => {
	const { map } = createTestMap();
	const layer = new RecordingLayer();
	map.addLayer(layer).addLayer(layer);
	map.fire('zoomend');
	expect(layer.getPane()).toBe(map.getPane('overlayPane'));
	layer.remove();
	// Fired after the removal, so a listener left behind would show as a second "zoomend" in the
	// list.
	map.fire('zoomend');
	expect(layer.calls).toEqual(['beforeAdd', 'onAdd', 'zoomend', 'onRemove']);
	expect(layer._map).toBeUndefined();
});

test('what is closed hears nothing more, and can be opened again', () => {
	const { map } = createTestMap({ keyboard: true });
	const heard: string[] = [];
	const hear = (name: string) => () => void heard.push(name);
	class Listener extends Layer {
		onAdd(): void {
			// Nothing here is taken off by hand: the end of the layer's signal has to do it, for
			// the map and for the window alike.
			map.on('zoomend', hear('layer'), this.signal);
			window.addEventListener('focus', hear('window'), { signal: this.signal });
		}
		onRemove(): void {
			// By the time this hook runs the layer must be deaf already. Otherwise "layer" would
			// be left in `heard`, and the next `fire()` would return it instead of an empty
			// string.
			map.fire('zoomend');
		}
	}
	class Bar extends Control {
		onAdd(): void {
			map.on('zoomend', hear('control'), this.signal);
		}
	}
	const fire = () => {
		map.fire('zoomend');
		window.dispatchEvent(new Event('focus'));
		// Empties the list while reading it, so each call also reports what was heard since the
		// one before.
		return heard.splice(0).join();
	};
	const layer = new Listener();
	const bar = new Bar();
	// Off the map, a layer's signal has already ended, so listeners belong in `onAdd` and not in a
	// constructor.
	expect(layer.signal.aborted).toBe(true);
	// An aborted signal can't be revived, so the second round passes only if adding brings a fresh
	// one.
	for (let round = 0; round < 2; round++) {
		map.addLayer(layer).addControl(bar);
		expect(fire()).toBe('layer,control,window');
		map.removeControl(bar).removeLayer(layer);
		expect(fire()).toBe('');
	}

	map.initTextInput('text');
	map.addLayer(layer).addControl(bar);
	// Has no signal, so it isn't tied to the life of a layer or control. `fire()` also focuses the
	// window, and a closed view that answered with this event would be caught here.
	map.on('editorgotfocus', hear('focus'));
	map.remove();
	// Closing takes the layer off, and its `onRemove` fires "zoomend" once more. Only what is
	// heard after the closing counts.
	heard.length = 0;
	expect(fire()).toBe('');
	expect([map._layers.size, bar._map, document.querySelector('.vexa-text-input')]).toEqual([
		0,
		undefined,
		null,
	]);
});

test('only a forced progress with the same id ends the busy state', () => {
	const { map } = createTestMap();
	addTestLayer(map);
	const shown: string[] = [];
	map.on('showbusy', ({ label }) => shown.push(label));
	map.on('hidebusy', () => shown.push('end'));
	map.fire('statusindicator', { statusType: 'start', forceid: 'a' });
	// Without the id "a" this finish belongs to something else, and the busy state stays.
	map.fire('statusindicator', { statusType: 'finish' });
	expect(shown).toEqual(['Please wait...']);
	map.fire('statusindicator', { statusType: 'finish', forceid: 'a' });
	expect(shown).toEqual(['Please wait...', 'end']);
});

test('the loading overlay shows when opening takes more than half a second', () => {
	// Must come before the view is made: the constructor itself calls `showBusy`, and the delay
	// has to run on the fake clock. At 400 ms there is no overlay, at 600 ms there is.
	vi.useFakeTimers();
	try {
		const { map } = createTestMap();
		const overlay = () => document.querySelector('.tarnel-progress-layer');
		vi.advanceTimersByTime(400);
		expect(overlay()).toBeNull();
		vi.advanceTimersByTime(200);
		expect(overlay()?.textContent).toContain('Initializing...');
		map.hideBusy();
		vi.advanceTimersByTime(5000);
		expect(overlay()).toBeNull();
	} finally {
		vi.useRealTimers();
	}
});

test('switching to reading clears the selection, then tells everybody once', () => {
	const { map, sent } = createTestMap();
	const calls: string[] = [];
	// Shares its list with the permission event, which shows that the selection goes while
	// listeners still know nothing of the change.
	addTestLayer(map, { _clearSelections: () => calls.push('cleared') });
	app.events.on('updatepermission', ({ detail }) => calls.push(detail.perm));
	map.setPermission('edit');
	map.sendVyxCommand('.vyx:Undo');
	map.setPermission('view');
	expect(calls).toEqual(['edit', 'cleared', 'view']);
	expect(map.isEditMode()).toBe(false);

	// A view that reads changes nothing, unless the command is meant for it.
	map.sendVyxCommand('.vyx:Bold');
	map.sendVyxCommand('.vyx:SelectAll');
	map.sendVyxCommand('.vyx:GoToCell');
	map.sendVyxCommand('.vyx:InsertAnnotation', { Text: { type: 'string', value: 'a' } }, true);
	// Undo went out while editing. Of the four commands sent while reading, only Bold is held
	// back. Arguments follow the command's name as JSON.
	expect(sent).toEqual([
		'vyx .vyx:Undo',
		'vyx .vyx:SelectAll',
		'vyx .vyx:GoToCell',
		'vyx .vyx:InsertAnnotation {"Text":{"type":"string","value":"a"}}',
	]);
});

test('the host hears every modified status, the indicator only after a first change', () => {
	const { map, hostMessages } = createTestMap();
	const statuses: unknown[] = [];
	map.on('updatemodificationindicator', ({ status }) => statuses.push(status));
	// The first "false" reaches the host but not the indicator, as nothing has been modified yet.
	// The last one follows a "true", so it is shown as SAVED.
	for (const state of ['false', 'true', 'false']) {
		map.fire('commandstatechanged', { commandName: '.vyx:ModifiedStatus', state });
	}
	expect(hostMessages.map(({ args }) => args)).toEqual([
		{ Modified: false },
		{ Modified: true },
		{ Modified: false },
	]);
	expect(statuses).toEqual(['MODIFIED', 'SAVED']);
});

test('what was unsaved before a drop is not so in a new view, unless the server says it', () => {
	const { map } = createTestMap();
	const tell = () => map.fire('commandstatechanged', { commandName: '.vyx:ModifiedStatus', state: 'true' });
	tell();
	map.fire('viewreplaced');
	expect([app.file.modified, map.stateChangeHandler.statusOf('ModifiedStatus').isOn]).toEqual([false, false]);
	// The same state as before the drop must count as news again, so the reset has to cover the
	// remembered status too.
	tell();
	expect(app.file.modified).toBe(true);
});

test('menus offer languages by the name that the user sees', () => {
	const { map } = createTestMap();
	map.fire('commandvalues', {
		commandName: '.vyx:LanguageStatus',
		commandValues: ['Welsh', 'English;en-US'],
	});
	// A value that isn't a list must leave the languages from the first event as they are.
	map.fire('commandvalues', { commandName: '.vyx:LanguageStatus', commandValues: 'none' });
	// Sorted by name, though Welsh was sent first. What follows the semicolon is the language
	// code, empty where there is none.
	expect(languagesToOffer()).toEqual([
		{ translated: 'English', neutral: 'English', iso: 'en-US' },
		{ translated: 'Welsh', neutral: 'Welsh', iso: '' },
	]);
});

test('a painted dialog takes the keyboard, and the document takes it back', () => {
	const { map } = createTestMap();
	const focused: number[] = [];
	const dialog = { focus: (winId: number) => focused.push(winId) };
	map.setWinId('12');
	expect(map.getWinId()).toBe(12);
	map.fire('changefocuswidget', { winId: 7, dialog });
	expect(map.editorHasFocus()).toBe(false);
	// The tab comes back to the front.
	window.dispatchEvent(new Event('focus'));
	expect(focused).toEqual([7]);
	map.fire('editorgotfocus');
	expect(map.editorHasFocus()).toBe(true);
	// A framed dialog outranks the window id, which stands for the document again at this point.
	map._iframeDialog = {} as typeof map._iframeDialog;
	expect(map.editorHasFocus()).toBe(false);
});

test('a click on the document area gives it the keyboard, and reaches the layer that was hit', () => {
	const { map } = createTestMap();
	const heard: string[] = [];
	map.on('editorgotfocus', () => heard.push('focus'));
	map.on('click', () => heard.push('click'));
	const click = (target: Element) => target.dispatchEvent(new MouseEvent('click', { bubbles: true }));
	// With no document layer and no permission yet, the click gives neither focus nor an event.
	click(map.getContainer());
	expect(heard).toEqual([]);

	addTestLayer(map);
	map.setPermission('edit');
	const layer = new RecordingLayer().addTo(map);
	const button = map.createPane();
	layer.addInteractiveTarget(button);
	click(button);
	// The button is the layer's target, so the map takes the keyboard but doesn't hear the click
	// as its own.
	expect(heard).toEqual(['focus']);
	click(map.getContainer());
	expect(heard).toEqual(['focus', 'focus', 'click']);
});

test('fast clicks are told apart, and a drag ends in none', async () => {
	const { map } = createTestMap();
	addTestLayer(map);
	const heard: string[] = [];
	map.on('click trplclick qdrplclick', ({ type }) => heard.push(type));
	const container = map.getContainer();
	// The real clicks further down need an element with an area to hit.
	container.style.cssText = 'width: 100px; height: 100px';
	const click = (timeStamp: number) => {
		const event = new PointerEvent('click', { bubbles: true, pointerType: 'mouse' });
		// An event's time can't be set through its constructor, so the object gets a property that
		// hides the built-in one.
		container.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }));
	};
	// Long before the real clicks below.
	for (const time of [100, 300, 500, 700]) click(time - 10_000);
	// Clicks 200 ms apart form one series. Every one gives "click", the third adds "trplclick",
	// and the fourth adds "qdrplclick" rather than a second triple.
	expect(heard.splice(0)).toEqual(['click', 'click', 'click', 'trplclick', 'click', 'qdrplclick']);

	map.dragging = { _moved: true } as typeof map.dragging;
	await userEvent.click(container);
	expect(heard).toEqual([]);
	map.dragging = undefined;
	await userEvent.click(container);
	expect(heard).toEqual(['click']);
});

test('the Android app switches the view, hears when it stops editing, and shows by itself what takes time', () => {
	const told: string[] = [];
	// Set before the view is made, as the constructor looks at the flag to decide whether to
	// listen to the app.
	Object.assign(window, { ThisIsTheAndroidApp: true, postMobileMessage: (text: string) => told.push(text) });
	try {
		const { map } = createTestMap();
		addTestLayer(map);
		const busy = vi.fn();
		map.on('showbusy hidebusy', busy);
		map.showBusy('Saving');
		map.hideBusy();
		expect(busy).not.toHaveBeenCalled();

		map.fire('editmode');
		expect(map.isEditMode()).toBe(true);
		map.fire('readonlymode');
		expect(map.isReadOnlyMode()).toBe(true);
		// Only leaving the edit mode is told; entering it sent nothing.
		expect(told).toEqual(['EDITMODE off']);
		map.fire('hardwarekeyboardattached');
		expect(window.keyboard.isOnScreen()).toBe(false);
	} finally {
		Object.assign(window, { ThisIsTheAndroidApp: undefined, postMobileMessage: undefined });
	}
});

test('who may not write, says the host, only reads', () => {
	const { map } = createTestMap();
	addTestLayer(map);
	map.setPermission('edit');
	map.fire('wopiprops', { UserCanWrite: true });
	expect([map.isEditMode(), app.isReadOnly()]).toEqual([true, false]);
	// Overrides the edit permission given earlier, both in the view's mode and in what `app`
	// reports.
	map.fire('wopiprops', { UserCanWrite: false });
	expect([map.isReadOnlyMode(), app.isReadOnly()]).toEqual([true, true]);
});
