/**
 * One connection of a client. It begins with the load request; from then on the client has a view of the
 * document, and each message goes to the topic that lists its first word.
 */

import { release, type } from 'node:os';
import type { RawData, WebSocket } from 'ws';
import { headingsCommand } from '../src/protocol/accessibility';
import { changesCommand, commentsCommand } from '../src/protocol/comments';
import { isCounted } from '../src/protocol/delivery';
import { excerpt, MessageError } from '../src/protocol/forms';
import { userActive, userInactive } from '../src/protocol/input';
import {
	accessToken,
	type DocumentType,
	error,
	type LoadRequest,
	load,
	loadTimings,
	logLevel,
	PAGE_LEFT,
	progress,
	received,
	ruzServer,
	status,
	viewReadOnly,
	wopiProps,
} from '../src/protocol/session';
import {
	browserSetting,
	browserSettingUpdate,
	reloadConfig,
	updateViewSettings,
	viewSetting,
} from '../src/protocol/settings';
import { assistant, stopAssistant } from './assistant/messages';
import { assistantSettings } from './assistant/settings';
import { tellOfAudit } from './audit';
import { citationCommands, citationValues } from './citations/commands';
import { libraryKey } from './citations/library';
import { reportChanges } from './comments/recordedChanges';
import { listChanges, listComments } from './comments/tell';
import { reportTextComments, textCommentCommands } from './comments/textComments';
import { pageDialogCommands, textLinkCommands } from './dialogs/messages';
import { navigationCommands } from './dialogs/navigation/commands';
import { NameQuestion } from './dialogs/painted/NameQuestion';
import { PaintedWindows } from './dialogs/painted/PaintedWindows';
import { textDecks } from './dialogs/sidebar/commands';
import {
	asksForName,
	isForAdministrator,
	type Library,
	LoadError,
	type Rights,
	rightsIn,
	userNameIn,
} from './Library';
import { log } from './log';
import { clipboard } from './messages/clipboard';
import { commandsOf, textTable } from './messages/commands';
import { fields } from './messages/fields';
import { files, textFiles } from './messages/files';
import { ignore, type MessageHandler, on } from './messages/handler';
import { withOwnKeys } from './messages/ownKeys';
import { pointer } from './messages/pointer';
import { reading } from './messages/reading';
import { settings } from './messages/settings';
import { keysAndShortcuts } from './messages/shortcuts';
import { tiles } from './messages/tiles';
import { typing } from './messages/typing';
import type { OpenDocument } from './OpenDocument';
import { SERVER_VERSION } from './page';
import { canonicalIdOf, statusFor, tellOfOthers, tellOfViews, tellViews, waitForPage } from './reports';
import type { Extensions } from './scripts/Extensions';
import { scripts } from './scripts/messages';
import { checksOf } from './settings/checks';
import { documentSettingsOf, providerOf, versionSettingsOf, wordsOf } from './settings/personal';
import type { UserSettings } from './settings/UserSettings';
import { sheetMessages } from './sheet/messages';
import { slideMessages } from './slides/messages';
import { codeCommands } from './text/controlCodes';
import { contentsCommands } from './text/fields/contents';
import { standardPalettes } from './text/looks/colours';
import { indentCommands } from './text/looks/indents';
import { noteCommands } from './text/notes/notes';
import { pageCommands } from './text/pageSetup';
import { pictureCommands, pictureMessages } from './text/pictures/pictureCommands';
import { headingsOf } from './text/readOut';
import type { TextDocument } from './text/TextDocument';
import { borderCommands } from './text/tables/borderCommands';
import { setTableLook } from './text/tables/tableLooks';
import { tableCommands } from './text/tables/tables';
import { changeCommands } from './text/writing/changes';
import { fieldInsertions } from './text/writing/insertions';
import { Translator } from './translation/Translator';
import { EditRefused } from './undo/History';
import type { Client, View } from './View';

/**
 * Handlers for every type of document. They come first when the map of handlers is built, so a
 * type's own handler for the same word replaces the one from here.
 */
const shared = [
	...files,
	...reading,
	...tiles,
	...settings,
	...assistant,
	...scripts,
	ignore(userActive),
	ignore(userInactive),
	on(viewReadOnly, (view, isReadOnly) => {
		// The value arrives as text: anything but exactly "true" makes the view writable again.
		view.isReadOnly = isReadOnly === 'true';
		tellOfViews(view.document);
	}),
	// There is one log for everybody.
	ignore(logLevel.prefix),
	// Nobody needs one here.
	ignore(accessToken.prefix),
];

/**
 * This one list goes both to the shortcuts and to the table of commands below, so a command added
 * here reaches both. "as const" keeps the single entry a pair; without it, its type would be a
 * loose array.
 */
const textCommands = [
	...textTable,
	...changeCommands,
	...pageCommands,
	...codeCommands,
	...tableCommands,
	['.vyx:SetTableStyle', setTableLook] as const,
	...borderCommands,
	...contentsCommands,
	...noteCommands,
	...textLinkCommands,
	...pageDialogCommands,
	...indentCommands,
	...fieldInsertions,
	...pictureCommands,
	...textDecks,
	...navigationCommands,
	...textCommentCommands,
	...citationCommands,
];

/**
 * A type without an entry doesn't compile. Handlers are looked up by the type of the view's
 * document, so those under "text" only meet text documents; the casts to TextDocument rest on
 * that.
 */
const messagesOf: Record<DocumentType, MessageHandler[]> = {
	text: [
		...typing,
		keysAndShortcuts(textCommands),
		...pointer,
		...commandsOf(textCommands, [
			[headingsCommand, headingsOf],
			citationValues,
			[commentsCommand, (view) => listComments(view, reportTextComments(view.document as TextDocument))],
			[
				changesCommand,
				(view) =>
					listChanges(view, reportChanges(view.document as TextDocument, view.userName, view.language)),
			],
		]),
		...clipboard,
		...textFiles,
		...fields,
		...pictureMessages,
	],
	spreadsheet: sheetMessages,
	presentation: slideMessages,
	drawing: slideMessages,
};

/** By the document's type and the first word of the message. */
const handlers = new Map(
	Object.entries(messagesOf).map(([type, own]) => [
		type,
		withOwnKeys(type as DocumentType, new Map([...shared, ...own].map((handler) => [handler.word, handler]))),
	]),
);

/**
 * As a number, because indexOf on a buffer looks for a single byte then.
 */
const LINE_FEED = 10;
/** Bytes that may wait for a client. */
const MOST_UNREAD = 20_000_000;

/** Milliseconds for which the page keeps what has arrived. */
const COUNT_DELAY = 1000;

/**
 * The view can outlive its connection and pass to a later one. Its "client" says which session
 * owns it now, so whatever acts for the view compares that with "this" first: counting, most
 * messages, and the end.
 */
export class Session implements Client {
	/**
	 * Set once in open() and not cleared when another session takes the view up, so having a view
	 * here doesn't mean owning it.
	 */
	private view?: View;
	/** Of its page's language. */
	private translator?: Translator;
	/** What is asked before there is a view. */
	private readonly questions = new PaintedWindows({ client: this, inputSequence: 0 });
	/** Whose preferences hold. Those who don't name themselves share theirs. */
	private user = '';
	/** Messages that came before there was a view. */
	private early = 0;
	/**
	 * Set only while a confirmation is due, so that there is one timer at a time.
	 */
	private countTimer?: NodeJS.Timeout;
	private isEnded = false;

	constructor(
		private readonly socket: WebSocket,
		private readonly library: Library,
		private readonly settings: UserSettings,
		private readonly extensions: Extensions,
		/** For whom a page of the test storage opens documents. */
		private readonly userOfHost?: string,
	) {
		socket.on('message', (data, isBinary) => this.take(data, isBinary));
		socket.on('close', (code) => this.end(code));
		// A connection that breaks is closed too; there is nothing else to do about it.
		socket.on('error', () => {});
	}

	/**
	 * Lines are noted with the view before they go out, so that open() can repeat them on a later
	 * connection. Before there is a view, nothing is noted.
	 */
	send(line: string): void {
		this.view?.windowNews.note(line);
		this.write(line);
	}

	/** For good: the page isn't expected back. */
	close(): void {
		// Has to be set before the socket closes: end() reads it, and would otherwise keep the
		// view waiting for its page.
		this.isEnded = true;
		this.socket.close();
	}

	/**
	 * The line, a line feed, then the raw bytes: "ab" with a payload of 3 bytes makes 6. Without a
	 * payload there is no line feed either. Buffers are neither noted for repeating nor
	 * translated.
	 */
	sendBinary(line: string, payload?: Uint8Array): void {
		this.write(payload ? Buffer.concat([Buffer.from(`${line}\n`), payload]) : Buffer.from(line));
	}

	/** Who asks and doesn't read would fill the memory. A page that was only slow comes back. */
	private write(message: string | Buffer): void {
		const compress = typeof message === 'string';
		// Only text is translated. Until open() has chosen a translator, or where it has no
		// translation, the message goes out as it is.
		const said = compress ? (this.translator?.translate(message) ?? message) : message;
		// What already waits is measured, without the new message, so a large one can still exceed
		// the limit. On a socket that is closing, a message over the limit is just dropped.
		if (this.socket.bufferedAmount <= MOST_UNREAD) this.socket.send(said, { compress });
		else if (this.socket.readyState === this.socket.OPEN) {
			log("Ended the connection of a client that doesn't read what it asks for");
			// Doesn't wait for the other side to agree, which a client that has stopped reading
			// might never do. The close event still follows, and end() decides there what becomes
			// of the view.
			this.socket.terminate();
		}
	}

	/** One message that fails is logged, and the next one is handled. */
	private take(data: RawData, isBinary: boolean): void {
		const bytes = data as Buffer;
		// Only binary messages have a payload. The bytes of "ab\nXY" give 2 here, so the line is
		// "ab" and the payload starts at 3. A text message is all line, even with line feeds in
		// it.
		const lineFeed = isBinary ? bytes.indexOf(LINE_FEED) : -1;
		const line = (lineFeed < 0 ? bytes : bytes.subarray(0, lineFeed)).toString();
		// Counted before it is handled, so a message that fails counts as arrived too.
		if (isCounted(line)) this.count();
		try {
			this.handle(line, lineFeed < 0 ? Buffer.alloc(0) : bytes.subarray(lineFeed + 1));
		} catch (failure) {
			// A refused edit is an expected outcome, so it leaves nothing in the log.
			if (failure instanceof EditRefused) return;
			if (failure instanceof MessageError) log(failure.message);
			else log(`Failed to handle ${excerpt(line)}: ${(failure as Error).stack}`);
		}
	}

	/** A page whose connection breaks is told what has arrived, and sends the rest again. */
	private count(): void {
		// Without a view there is nowhere to count yet; open() adds the early ones later. A
		// session that has lost its view counts nothing, or the new owner's number would be wrong.
		const { view } = this;
		if (!view) this.early++;
		else if (view.client === this) {
			view.received++;
			view.document.onUsed();
			// Later messages don't restart the timer. With messages at 0, 300 and 900 ms, one
			// answer goes out at about 1000 ms and covers all three.
			this.countTimer ??= setTimeout(() => {
				this.countTimer = undefined;
				// Asked again, because another connection may have taken the view up during the
				// delay.
				if (view.client === this) this.send(received.write(view.received));
			}, COUNT_DELAY).unref();
		}
	}

	private handle(line: string, payload: Uint8Array): void {
		// The pattern also matches nothing at all, so there is always a result; an empty line
		// gives an empty word.
		const word = /^\S*/.exec(line)![0];
		if (this.view) this.view.document.usedAt = Date.now();
		// The order matters: once the branches without a view are through, the rest can rely on
		// one. Settings are handled before ownership is checked, so they are also accepted on a
		// connection whose view has moved on.
		if (word === 'DEBUG' || word === 'ERROR') log(line, 'page');
		else if (!this.view && this.questions.take(word, line)) return;
		else if (!this.view && word === load.prefix) this.load(load.read(line));
		else if (!this.view) throw new MessageError(`Nothing is open yet for: ${excerpt(line)}`);
		else if (word === browserSettingUpdate.prefix) {
			this.settings.update(this.user, browserSettingUpdate.read(line).settings);
		} else if (word === updateViewSettings.prefix) {
			this.settings.view.update(this.user, updateViewSettings.read(line));
			this.changeSettings(this.view);
			// Comes after changeSettings(), which has just renewed the provider that is told here.
			this.tellOfViewSettings(this.view);
		} else if (word === reloadConfig) this.changeSettings(this.view);
		// A page that has taken its view up on another connection says there again what was still under way here.
		else if (this.view.client === this) {
			// Open windows are asked first; what they take doesn't reach the handlers of the
			// document.
			if (this.view.windows.take(word, line)) {
				tellViews(this.view.document, this.view, false);
				return;
			}
			const handler = handlers.get(this.view.document.type)?.get(word);
			if (!handler) throw new MessageError(`Unknown message: ${excerpt(line)}`);
			handler.handle(this.view, line, payload);
		}
	}

	private load({ url: address, options }: LoadRequest): void {
		this.send(
			ruzServer.write({
				Version: SERVER_VERSION,
				Hash: 'sample',
				Options: '',
				OSInfo: `${type()} ${release()}`,
			}),
		);
		try {
			const start = performance.now();
			const document = this.library.documentAt(address);
			const read = performance.now();
			const setupTime = read - start;
			// Runs at once, or only when the name has been given. In that case "told" includes the
			// time that the person took to answer.
			const open = (userName?: string) => {
				this.open(document, rightsIn(address), userName, options);
				const stages = Object.entries({ start, read, told: performance.now() });
				// Milliseconds become whole microseconds: 12.3456 is written as 12346.
				const timings = stages.map(([stage, time]) => `${stage}=${Math.round(time * 1000)}`);
				this.send(loadTimings.write(timings.join(' ')));
				if (isForAdministrator(address)) tellOfAudit(this, setupTime);
			};
			const kept = document.viewOfPage(options?.pageid);
			if (!asksForName(address)) open(userNameIn(address) ?? this.userOfHost);
			else if (kept) open(kept.userName);
			else new NameQuestion(this.questions, open).open();
		} catch (failure) {
			// Only failures to load are told to the client; others go on to take(), which logs
			// them.
			if (!(failure instanceof LoadError)) throw failure;
			this.send(error.write({ cmd: 'load', kind: failure.kind }));
		}
	}

	private open(
		document: OpenDocument,
		rights: Rights,
		userName?: string,
		options?: LoadRequest['options'],
	): void {
		this.send(
			wopiProps.write({
				BaseFileName: document.title,
				UserCanWrite: rights.mayWrite,
				UserCanComment: rights.mayComment,
				SupportsRename: true,
				SupportsLinkAccess: true,
				UserCanRename: rights.mayWrite,
			}),
		);
		this.send(progress.write({ statusType: 'start', text: 'Loading' }));
		this.send(progress.write({ statusType: 'setvalue', value: 100 }));
		this.send(progress.write({ statusType: 'finish' }));
		// Empty for those without a name, though join() still gives their view one, such as
		// "UserA".
		this.user = userName ?? '';
		this.send(browserSetting.write(this.settings.of(this.user)));
		const kept = document.viewOfPage(options?.pageid);
		// From here on the old connection no longer owns the view, so its end doesn't remove it.
		kept?.takeUp(this);
		const view = kept ?? document.join(this, userName, options?.pageid);
		this.view = view;
		view.extensions = this.extensions.withThoseOf(this.settings.extensionsOf(this.user));
		Object.assign(view.history, rights);
		view.onDarkPage = options?.theme === 'dark';
		view.onDark = options?.background === 'dark';
		view.language = options?.lang ?? '';
		document.noteLanguage(view.language);
		this.translator = Translator.for(view.language);
		this.takeSettings(view);
		this.tellOfViewSettings(view);
		const run = document.versions && this.library.run;
		// Sent before the early messages are added: with 40 received and 2 early, the status says
		// 40, and counting goes on from 42.
		this.send(status.write({ ...statusFor(view), reattached: kept && true, received: view.received, run }));
		view.received += this.early;
		// Written directly, since send() would note each line a second time.
		for (const line of view.windowNews.since(Number(options?.windows ?? 0))) this.write(line);
		view.proxies.askAgain();
		this.send(canonicalIdOf(view));
		this.send(standardPalettes);
		document.tellOfSaving(this);
		tellOfViews(document);
		tellOfOthers(view);
		tellViews(document, view, false);
	}

	/** What the person has set for all of their documents. */
	private takeSettings(view: View): void {
		view.words = wordsOf(this.user, this.settings);
		view.checks = checksOf(this.user, this.settings);
		view.provider = providerOf(this.user, this.settings);
		view.versionSettings = versionSettingsOf(this.user, this.settings);
		const { Display: hasGrid } = documentSettingsOf(this.user, this.settings)['Grid-Options'] ?? {};
		// A grid switched off is set as well; only a missing setting leaves the switch as it was.
		if (hasGrid !== undefined) view.switches.set('.vyx:GridVisible', hasGrid);
	}

	/** While the document is open. A page that only comes hears of nothing before its status. */
	private changeSettings(view: View): void {
		this.takeSettings(view);
		tellViews(view.document, view, false);
	}

	/** The key of the library is for the editor itself, which cites from there. */
	private tellOfViewSettings({ document, userName, provider }: View): void {
		const presentationViewMode = document.viewModes.get(userName);
		const zoteroAPIKey = this.settings.view.secretOf(this.user, 'zoteroAPIKey') ?? libraryKey;
		this.send(viewSetting.write({ presentationViewMode, zoteroAPIKey, ...assistantSettings(provider) }));
	}

	private end(code: number): void {
		const { view } = this;
		// Also true without a view. If another session has taken it up, leaving here would remove
		// it from under that page.
		if (view?.client !== this) return;
		stopAssistant(view);
		// Proxies and servers that end close connections cleanly too: only the page itself says that it is left.
		if (view.pageId && code !== PAGE_LEFT && !this.isEnded) {
			// The view stays among those of the document, where viewOfPage() finds it when the
			// page returns.
			waitForPage(view);
			return;
		}
		view.document.leave(view);
		tellOfViews(view.document);
	}
}
