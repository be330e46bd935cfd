/** What kind of device the page runs on, and whether an event comes from a finger. */

/** Fingers are the main way to point here. */
const coarse = matchMedia('(pointer: coarse)').matches;
const small = Math.min(screen.width, screen.height) < 600;

export const mode = {
	isSmallScreenDevice: () => coarse && small,
	isTablet: () => coarse && !small,
	isDesktop: () => !coarse,
	/** The small preview of a document has a page template of its own, which says so. */
	isInteractivePreview: () => document.documentElement.hasAttribute('data-interactive-preview'),
	/** The page runs in a desktop shell. */
	isOVDesktop: () => Boolean(window.ThisIsTheQtApp || window.ThisIsTheWindowsApp || window.ThisIsTheMacOSApp),
	/** The Android shell runs on a Chromebook. */
	isChromebook: () => Boolean(window.ThisIsTheAndroidApp) && /\bCrOS\b/.test(navigator.userAgent),
	/** The engine has a clipboard of its own in the shell: what is dropped is pasted directly. */
	hasEngineClipboardProvider: () => mode.isOVDesktop(),
};

export const touch = {
	/** A handler that passes on what the mouse does and leaves out what comes from touch. */
	mouseOnly<Received extends Event>(handler: (event: Received) => void): (event: Received) => void {
		return function (this: unknown, event) {
			if (!touch.isTouchEvent(event)) handler.call(this, event);
		};
	},

	/** Browsers also send mouse events after a touch; those count as touch. */
	isTouchEvent(event: Event): boolean {
		// Triple clicks are no events of the browser's, but have the type too.
		if ('pointerType' in event && event.pointerType) return event.pointerType === 'touch';
		if (event.type.startsWith('touch')) return true;
		const source = (event as { sourceCapabilities?: { firesTouchEvents: boolean } }).sourceCapabilities;
		return source?.firesTouchEvents ?? false;
	},

	hasAnyTouchscreen: () => navigator.maxTouchPoints > 0,
	/** The last press came from a finger. */
	currentlyUsingTouchscreen: () => lastPressWasTouch,
};

let lastPressWasTouch = false;
addEventListener(
	'pointerdown',
	({ pointerType }) => {
		lastPressWasTouch = pointerType === 'touch';
	},
	true,
);
