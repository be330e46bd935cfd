/*
 * Checks that switching reading on or off swaps the map's text input and tells the server once,
 * and that a lock outweighs the toggle. Both tests remove the stored preference at the end, since
 * it outlives the map.
 */
import { expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { TextInput } from '../../layer/marker/TextInput';

/** An input that screen readers can read. */
class ReadableInput extends TextInput {
	override hasAccessibilitySupport(): boolean {
		return true;
	}
}

test('the text input follows the choice, in documents that can be read out', async () => {
	const { map, sent } = createTestMap();
	app.definitions.a11yTextInput = async () => ({ A11yTextInput: ReadableInput });
	window.enableAccessibility = true;
	addTestLayer(map);
	map.initTextInput('text');
	// `splice(0)` empties the list, so each check sees only the messages since the last one.
	expect([map._textInput.hasAccessibilitySupport(), sent.splice(0)]).toEqual([false, ['a11ystate false']]);

	map.screenReading.choose(true);
	// Repeating the choice changes nothing, so a single "a11ystate true" is expected.
	map.screenReading.choose(true);
	// The readable input is loaded asynchronously and replaces the plain one only afterwards.
	await vi.waitUntil(() => map._textInput.hasAccessibilitySupport());
	expect([map._textInput.hasAccessibilitySupport(), sent.splice(0)]).toEqual([true, ['a11ystate true']]);

	addTestLayer(map, { _docType: 'drawing' });
	// The preference stays true, but drawings aren't offered reading, so the plain input returns.
	map.screenReading.choose(true);
	expect([map._textInput.hasAccessibilitySupport(), sent.splice(0)]).toEqual([false, ['a11ystate false']]);
	window.prefs.remove('accessibilityState');
});

test('a lock keeps it on, and its end only lets people switch it off', () => {
	const { map } = createTestMap();
	let changes = 0;
	map.on('a11ystatechanged', () => changes++);
	map.screenReading.lock();
	map.screenReading.lock();
	map.screenReading.toggle();
	map.screenReading.unlock();
	// Locking fires twice, through `choose` and for the lock itself, and unlocking once. The
	// second lock and the locked toggle fire nothing.
	expect([changes, window.prefs.getBoolean('accessibilityState')]).toEqual([3, true]);
	map.screenReading.toggle();
	expect([changes, window.prefs.getBoolean('accessibilityState')]).toEqual([4, false]);
	window.prefs.remove('accessibilityState');
});
