/**
 * What a native app provides to the page that it shows. A browser has none of it, so every reader tests for
 * what it uses.
 */

import type { HostProperties } from '../protocol/session';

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
	/** Opens a window that the app gives its frame. */
	origOpen?: typeof window.open;
}

/** A document that lies in an integrator's storage. */
export interface RemoteInfo {
	/** Its address there. */
	wopiSrc: string;
	accessToken: string;
	/** Scheme, host and port of the server that edits it too. */
	vexaServer: string;
	/** That server's editor page. */
	vexaPath?: string;
}

type Answer = (text: string) => void;

/** What the desktop shells do for the page. It carries text alone, so bytes cross it in Base64. */
export interface Bridge {
	/** A `RemoteInfo` as JSON; nothing for a document on this computer. */
	getRemoteInfo(answer: Answer): void;
	/** Answers with the path of the copy; with nothing when there is none. */
	writeRemoteDocFile(filename: string, bytes: string, answer: Answer): void;
	readLocalDocBytes(answer: Answer): void;
	/** Shows the server's own editor in the place of this page. */
	useServerEditor?(reason: 'unsupported' | 'outdated'): void;

	// The files that come with an account, in the Qt shell (shell/accountPresets.ts).
	applyAccountPresetList?(list: string, group: string, entries: string, answer: Answer): void;
	storeAccountPresetPart?(
		list: string,
		group: string,
		uri: string,
		offset: number,
		piece: string,
		answer: Answer,
	): void;
	finishAccountPresetFile?(list: string, group: string, uri: string, stamp: string, answer: Answer): void;
	/**
	 * What it has of a group, for all accounts, as JSON: of "cloudproviders" a list of `{ account, text }`, of "template"
	 * one of `{ account, templates }`.
	 */
	readAccountPresets?(group: string, answer: Answer): void;
}

export interface FetchedFile {
	/** Where its bytes are. */
	url: string;
	filename: string;
	fileInfo: HostProperties;
}

/** What a call of the collaboration client fails with. */
export interface CollabFailure {
	message?: string;
	/** Of the server's HTTP answer. */
	status?: number;
	/** Trying again is of no use. */
	permanent?: boolean;
	/** False: the host forbids a local copy. */
	cleanExport?: boolean;
	/** Which of the two can't work with the other. */
	tooOld?: 'server' | 'app';
}

/** What another user does, or the server says. */
export interface CollabNotice {
	type: string;
	user?: { name?: string; id?: string; avatar?: string };
	/** The server takes the new access token. */
	accepted?: boolean;
}

export interface StreamRequest {
	stream: 'sharedSettings' | 'userSettings' | 'settingsFile';
	list?: string;
	group?: string;
	uri?: string;
}

/**
 * Stands between a local copy and the server: it brings the copy to the storage, and tells the other users of
 * the document of this one.
 */
export interface CollabClient {
	fetchFile(wopiSrc: string, accessToken: string, server?: string): Promise<FetchedFile>;
	/** Replaces a version in the storage that this page has not seen only by `force`. */
	uploadFile(bytes: Uint8Array, force: boolean): Promise<unknown>;
	/** The address of a stream of bytes. */
	fetchStream(request: StreamRequest): Promise<string>;

	/** Ends when the server has taken the token. */
	connect(wopiSrc: string, accessToken: string, server: string): Promise<unknown>;
	readonly signedIn: boolean;
	leave(): void;
	/** The page has left the document. */
	readonly left: boolean;
	/** The document has moved to the server's editor. */
	switchedToServer: boolean;
	onDisconnect?: () => void;
	dropSilentConnection(): void;
	checkForSleep(): void;
	/** What waited for an answer when the connection dropped. */
	resendRequests(): void;

	/** The engine works on the local copy. */
	isLocalEdit(): boolean;
	/** Others were at work together when the page opened the document. */
	readonly editingActive: boolean;
	addNotificationListener(listener: (notice: CollabNotice) => void): void;
	sendMessage(notice: CollabNotice): void;
}

/** How the engine inside the page is started. */
export interface EngineModule {
	/** Whence the document comes, and its address there. */
	arguments: [kind: 'local' | 'collab' | 'server', descriptor: string];
	/** It can take the document. */
	onRuntimeInitialized(): void;
}

export interface NativeShell extends Shells {
	bridge?: Bridge;
	collab?: CollabClient;
	/** The open document, when it lies in an integrator's storage, and what its host says about it. */
	_druvRemoteInfo?: RemoteInfo;
	druvRemoteFileInfo?: HostProperties;
	/** After the next upload the document moves to the server's editor. */
	_switchToServerAfterSave?: boolean;
	/** The next upload replaces whatever the storage has. */
	_druvForceNextUpload?: boolean;
	/** Leaves the local copy, and opens the document through the server. */
	switchToServerMode?(): void;

	createOnlineModule?(module: EngineModule): unknown;
	Module?: EngineModule;
	/** The engine inside the page calls it with what it saves. */
	collabSaveToServer?(bytes: Uint8Array): Promise<void>;
	collabFilename?: string;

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
	/** Sends one text message to the app, also while the page unloads. */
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

/** The page has the connection of an app or of the engine inside it, and opens none itself. */
export const isInShell = () => Boolean(window.ThisIsAnApp || window.druvRemotePage);
