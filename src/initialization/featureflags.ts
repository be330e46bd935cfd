/**
 * What the client may offer depends on where it runs: each platform has a bit, each feature is the set of the
 * platforms that have it, and `window.detect(window.features.tabs)` asks for the page's own platform.
 */

export const Platform = {
	// The native shells
	APP_ANDROID: 1,
	APP_CHROMEOS: 2,
	APP_IOS: 4,
	APP_LINUX: 8,
	APP_MAC: 16,
	APP_WINDOWS: 32,
	// The engine runs inside the page
	EMSCRIPTEN_APPLE: 64,
	EMSCRIPTEN_LINUX: 128,
	EMSCRIPTEN_WINDOWS: 256,
	// A browser and a document server
	ONLINE_APPLE: 512,
	ONLINE_LINUX: 1024,
	ONLINE_WINDOWS: 2048,
	ALL: -1,
} as const;

const desktopApps = Platform.APP_LINUX | Platform.APP_MAC | Platform.APP_WINDOWS;

export const features = {
	app: desktopApps | Platform.APP_ANDROID | Platform.APP_CHROMEOS | Platform.APP_IOS,
	emscripten: Platform.EMSCRIPTEN_APPLE | Platform.EMSCRIPTEN_LINUX | Platform.EMSCRIPTEN_WINDOWS,
	online: Platform.ONLINE_APPLE | Platform.ONLINE_LINUX | Platform.ONLINE_WINDOWS,
	/** Apple key bindings. */
	apple: Platform.APP_IOS | Platform.APP_MAC | Platform.EMSCRIPTEN_APPLE | Platform.ONLINE_APPLE,
	get browser(): number {
		return this.emscripten | this.online;
	},
	get offline(): number {
		return this.app | this.emscripten;
	},
	/** Further windows or tabs can open beside this one. */
	get multiWindow(): number {
		return this.browser | desktopApps;
	},
	/** The file menu opens the full-page backstage. */
	backstage: desktopApps,
	/** Shortcuts that work on local files, such as Ctrl+O. */
	fileLocalShortcuts: desktopApps,
	/** Several files in tabs of one window. */
	tabs: desktopApps,
	/** Keys move between those tabs. */
	get tabsKeybinds(): number {
		return this.tabs & Platform.APP_LINUX;
	},
	welcomeSlideshow: desktopApps,
};

declare global {
	interface Window {
		Platform: typeof Platform;
		/** The bit of the platform that the page runs on. */
		platform: number;
		features: typeof features;
		/** Whether the platform, by default the page's own, has the feature; with a set of platforms, whether any has. */
		detect(features: number, platform?: number): boolean;
	}
}

interface System {
	mac: boolean;
	win: boolean;
}

export function setFeatureFlags(system: System): void {
	window.Platform = Platform;
	window.platform = currentPlatform(system);
	window.features = features;
	window.detect = (wanted, platform) => (wanted & (platform ?? window.platform)) !== 0;
}

function currentPlatform({ mac, win }: System): number {
	// Before Android, as every app of a Chromebook is an Android app.
	if (window.mode.isChromebook()) return Platform.APP_CHROMEOS;
	if (window.ThisIsTheAndroidApp) return Platform.APP_ANDROID;
	if (window.ThisIsTheiOSApp) return Platform.APP_IOS;
	if (window.ThisIsTheWindowsApp) return Platform.APP_WINDOWS;
	if (window.ThisIsTheMacOSApp) return Platform.APP_MAC;
	if (window.ThisIsTheQtApp) return Platform.APP_LINUX;
	if (window.ThisIsTheEmscriptenApp) {
		if (mac) return Platform.EMSCRIPTEN_APPLE;
		return win ? Platform.EMSCRIPTEN_WINDOWS : Platform.EMSCRIPTEN_LINUX;
	}
	if (mac) return Platform.ONLINE_APPLE;
	return win ? Platform.ONLINE_WINDOWS : Platform.ONLINE_LINUX;
}
