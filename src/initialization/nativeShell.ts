/**
 * What a native app provides to the page that it shows. A browser has none of it, so every reader tests for
 * what it uses.
 */

/** The apps that can show this page. */
interface Shells {
	/** The page runs in any native app, or with the engine inside the page. */
	ThisIsAnApp?: boolean;
	ThisIsTheiOSApp?: boolean;
	ThisIsTheAndroidApp?: boolean;
	/** iOS or Android. */
	ThisIsAMobileApp?: boolean;
	ThisIsTheQtApp?: boolean;
	ThisIsTheWindowsApp?: boolean;
	ThisIsTheMacOSApp?: boolean;
	/** The engine runs inside the page. */
	ThisIsTheEmscriptenApp?: boolean;
}

export interface NativeShell extends Shells {
	/** The page edits a remote document inside an integrator's frame. */
	druvRemotePage?: {
		/** Data addresses of some of the client's files, by path. */
		images?: Record<string, string>;
		/** Where the shell serves the others. */
		base?: string;
	};
	/** The bridge can be called; the window event "bridgeready" tells when that changes. */
	bridgeReady?: boolean;
	/** The page shows the start screen and no document. */
	starterScreen?: boolean;
	/** The document's address for the load message; the shell fills it for a local document. */
	docURL?: string;

	/** Sends one text message to the app. */
	postMobileMessage?(message: string): void;
	/** The same, delivered even while the page unloads. */
	postMobileMessageKeepAlive?(message: string): void;
	/** Lines for the app's log. */
	postMobileError?(message: string): void;
	postMobileDebug?(message: string): void;
	/** A request with an answer. */
	postMobileCall?(message: string): Promise<Record<string, unknown>>;
}

declare global {
	interface Window extends NativeShell {}
}
