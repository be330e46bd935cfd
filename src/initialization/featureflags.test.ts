/*
 * Checks which features a page gets for a system and a shell. Each case sets the globals afresh,
 * marks the shell on the window and then asks detect about each feature.
 */
import { afterEach, expect, test } from 'vitest';
import { features, Platform, setFeatureFlags } from './featureflags';
import { setPageGlobals } from './pageGlobals';

const linux = { mac: false, win: false };
const mac = { mac: true, win: false };

// A shell's mark left on the window would decide the platform of the next test.
afterEach(() => {
	for (const name of Object.keys(window))
		if (name.startsWith('ThisIsThe')) Reflect.deleteProperty(window, name);
});

/** The names of the features that a page has on this system and in this shell. */
function featuresOf(system: typeof linux, shell?: string): string[] {
	setPageGlobals();
	if (shell) Object.assign(window, { [shell]: true });
	// The platform is worked out during this call, so the shell must be marked before it.
	setFeatureFlags(system);
	return Object.entries(features).flatMap(([name, set]) => (window.detect(set) ? [name] : []));
}

test.each([
	[linux, undefined, ['online', 'browser', 'multiWindow']],
	[mac, undefined, ['online', 'apple', 'browser', 'multiWindow']],
	[linux, 'ThisIsTheEmscriptenApp', ['emscripten', 'browser', 'offline', 'multiWindow']],
	[mac, 'ThisIsTheiOSApp', ['app', 'apple', 'offline']],
])('features of %o %s', (system, shell, expected) => {
	expect(featuresOf(system, shell)).toEqual(expected);
});

test('only the Linux desktop app moves between its tabs by keys', () => {
	expect(featuresOf(linux, 'ThisIsTheQtApp')).toContain('tabsKeybinds');
	expect(featuresOf(mac, 'ThisIsTheMacOSApp')).not.toContain('tabsKeybinds');
	// Backstage and browser share no platform bit, while apple contains that of iOS.
	expect(window.detect(features.backstage, features.browser)).toBe(false);
	expect(window.detect(features.apple, Platform.APP_IOS)).toBe(true);
});
