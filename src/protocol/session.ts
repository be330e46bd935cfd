/** Opening a document: the load request, the greeting, the document's status, who else is in it. */

import { sentAs } from './delivery';
import {
	escapeToken,
	excerpt,
	isPossible,
	jsonForm,
	MessageError,
	type MessageForm,
	optional,
	payloadOf,
	readTokens,
	text,
	textForm,
	tokenForm,
	unescapeToken,
	word,
} from './forms';
import { isRectangle, type RawRectangle } from './rectangles';

export type DocumentType = 'text' | 'spreadsheet' | 'presentation' | 'drawing';

export interface LoadRequest {
	/** The document's address. */
	url: string;
	/**
	 * Further options by name: "lang" is the language of the user interface, "timestamp" the document's as its host
	 * knows it. "pageid" is a random word that the page chose when it opened. After a cut the server knows the
	 * page's view by it, and by "windows", how many messages about windows it has handled there. "theme" and "background" are "dark" for a dark page, and for a document that is shown
	 * light on dark.
	 */
	options?: Record<string, string>;
}

/** → The first message of a session; the server says nothing before it. */
export const load = sentAs<MessageForm<LoadRequest>>('request', {
	prefix: 'load',
	write({ url, options = {} }) {
		const tokens = Object.entries({ url, ...options }).map(
			([name, value]) => `${name}=${escapeToken(value)}`,
		);
		return `load ${tokens.join(' ')}`;
	},
	read(line) {
		const { url = '', ...options } = Object.fromEntries(
			[...readTokens(payloadOf(line, 'load'))].map(([name, value]) => [name, unescapeToken(value)]),
		);
		return { url, options };
	},
});

export interface ServerIdentity {
	Version: string;
	Hash: string;
	/** Contains "E" when the server runs in experimental mode. */
	Options: string;
	/** The server's operating system, and which of several servers it is. */
	OSInfo?: string;
	ServerId?: string;
}

/** → The host has given the page a new token; `ttl` is when it expires, in milliseconds since the epoch. */
export const accessToken = sentAs('request', tokenForm('accesstoken', { token: text, ttl: word }));

/** → How much the server logs about this connection: "verbose", or "default". */
export const logLevel = textForm('loggingleveloverride');

/** ← The server's greeting. */
export const ruzServer = jsonForm<ServerIdentity>('ruzserver:');

/** The host's properties of the file; the document server passes them on as it gets them. */
export interface HostProperties {
	BaseFileName?: string;
	UserCanWrite?: boolean;
	/** Also those who may not write. */
	UserCanComment?: boolean;
	/** The host offers its own choice of files to insert, or of presentations to take slides from. */
	EnableInsertRemoteFile?: boolean;
	EnableRemoteSlideImport?: boolean;
	IsAnonymousUser?: boolean;
	/** A picture that stands beside every comment, in place of its author's. */
	CommentAvatarUrl?: string;
	AIConfigured?: boolean;
	AIModelName?: string;
	AIEthicalRating?: string;
	DisableAISettings?: boolean;
	[name: string]: unknown;
}

/** ← */
export const wopiProps = jsonForm<HostProperties>('wopiprops:');

export interface Progress {
	statusType: 'start' | 'setvalue' | 'finish';
	text?: string;
	/** Per cent. */
	value?: number;
}

/** ← How far loading has come; the view doesn't count as initialized before "finish". */
export const progress = jsonForm<Progress>('progress:');

export interface DocumentStatus {
	type: DocumentType;
	/** Twips. */
	width: number;
	height: number;
	/** The receiver's own view. */
	viewid: number;
	partscount: number;
	/** The index of a sheet, the id of a slide. */
	selectedpart: string;
	/** The sheets or slides, in their order. */
	parts?: (SheetPart | SlidePart)[];
	/** One rectangle a page of a text document, in twips, in page order. */
	pagerectangles?: RawRectangle[];
	/** By which clients that draw the pages themselves ask for them, in the same order. */
	pageids?: string[];
	/** The client is to draw the document from what is on it, and not from tiles. */
	vector?: boolean;
	/** Comments or recorded changes stand beside the text. */
	hascomments?: boolean;
	/** The text is put together from other documents. */
	masterdocument?: boolean;
	/**
	 * The server kept the view through the drop of its connection, with its caret, selection and undo steps.
	 */
	reattached?: boolean;
	/** How many messages of this view have arrived, as delivery.ts counts them. Servers that don't count leave it out. */
	received?: number;
	/**
	 * Which run of the server it is, where that stores the views too. A view that another run kept has its caret and its
	 * selection, but neither windows nor undo steps.
	 */
	run?: string;
	[name: string]: unknown;
}

/** A sheet of a spreadsheet, as the status lists it among its `parts`. */
export interface SheetPart {
	name: string;
	hash?: string;
	/** 1 or 0. */
	visible?: number;
	protected?: number;
	/** Not 0 for a sheet that runs from right to left. */
	rtllayout?: number;
	color?: string;
	/** 0 or more for another look at a sheet, which `defaultviewhash` names. */
	sheetviewid?: number;
	defaultviewhash?: string;
	/** 1 for what a protected sheet allows: `insertrowsallowed` and the like. */
	[name: string]: unknown;
}

/** A slide, or a page of a drawing. */
export interface SlidePart {
	/** Its own id, which stays when slides are moved. */
	part: string;
	/** 0 for a slide that a show leaves out. */
	visible?: number;
	/** 1 for one that this view has selected together with others. */
	selected?: number;
	/** The name that people have given it. */
	realName?: string;
	/** Grows whenever it has other effects or notes: a show that is on asks for them then. */
	effectchanges?: number;
	[name: string]: unknown;
}

/** ← The document is open. */
export const status = statusForm('status:');

/** ← The document's size or pages changed. */
export const statusUpdate = statusForm('statusupdate:');

/** ← The same count, now and then, so that the page needn't keep what has arrived. */
export const received = jsonForm<number>('received:');

/** ← How many of them are stored. The others would be gone if the server broke down now. */
export const stored = jsonForm<number>('stored:');

/** What a page closes its connection with when it is left. After any other end it may come back for its view. */
export const PAGE_LEFT = 4002;

/** ← The same without a list of parts. */
export const partStatus = statusForm('partstatus:');

/** → Asks for the status. */
export const statusRequest = sentAs('request', 'status');

/** More than a document has sheets, slides or pages of a drawing. */
const MOST_PARTS = 1_000_000;

/** Everything on the screen is measured by it, so a status without usable numbers is none. */
function statusForm(prefix: string): MessageForm<DocumentStatus> {
	const form = jsonForm<DocumentStatus | null>(prefix);
	return {
		...form,
		read(line) {
			const status = form.read(line);
			if (!status || ![status.width, status.height, status.viewid].every(isPossible)) {
				throw new MessageError(`"${prefix}" without size or view: ${excerpt(line)}`);
			}
			const { partscount = 0, pagerectangles } = status;
			if (!(partscount <= MOST_PARTS) || (pagerectangles && !pagerectangles.every(isRectangle))) {
				throw new MessageError(`"${prefix}" with impossible parts or pages: ${excerpt(line)}`);
			}
			return status;
		},
	};
}

/** ← Names the view whose rendering this view shares; no tile is asked for before it. */
export const canonicalIdChange = tokenForm('canonicalidchange:', {
	viewid: word,
	canonicalid: word,
	state: optional(word),
});

export interface ViewInfo {
	id: number;
	userid: string;
	username: string;
	userextrainfo: { avatar?: string; [name: string]: unknown };
	/** The user's colour as a number, red in the highest byte of three. */
	color: number;
	/** Only in the record of the receiver. */
	userprivateinfo?: { SignatureCert?: string; SignatureKey?: string };
	/** There too: the service that signs documents, and what this server is called there. */
	serverprivateinfo?: { ESignatureBaseUrl?: string; ESignatureClientId?: string };
	readonly: '0' | '1';
	parked?: 'true' | 'false';
	/** "true" for the view through which another document reads this one. */
	remotelink?: 'true' | 'false';
	/** The part that the view shows, as "viewpart:" has told since. */
	part?: string;
}

const viewList = jsonForm<unknown>('viewinfo:');

/**
 * ← Everybody in the document, the receiver included; sent whole at every change. Who has no number could never be
 * taken off the page again, and who has no name couldn't be shown: they are left out.
 */
export const viewInfo: MessageForm<ViewInfo[]> = {
	...viewList,
	read(line) {
		const views = viewList.read(line);
		if (!Array.isArray(views)) throw new MessageError(`"viewinfo:" without a list: ${excerpt(line)}`);
		return views.filter((view) => /^\d+$/.test(String(view?.id)) && typeof view.username === 'string');
	},
};

/** → This view only reads, or edits again: "true" or "false". */
export const viewReadOnly = sentAs('view', textForm('viewreadonly'));

/** → The server is to hand the document over to an engine within the page. */
export const goOffline = 'switch_request offline';

/** → Asks those who edit a copy of the document elsewhere to save it, and to edit together. */
export const requestCollabEditing = 'requestcollabediting';

/** ← Something that the user should know: "saveas: username=… filename=…". */
export const warning = textForm('warn:');

/** The warnings about the storage: what people write can't be kept there now, or can be again. */
export const storageWarnings = { fails: 'storagefails', works: 'storageworks' } as const;

/** ← How long each stage of the load took, as name=value pairs in microseconds. */
export const loadTimings = textForm('loadtimings:');

/** → Measures the line; ← with the number of tiles that the server has drawn. */
export const ping = sentAs('request', 'ping');
export const pong = textForm('pong:');

/** ← When the document was last stored: a date and time in UTC, with fractions behind a comma. */
export const lastModifiedTime = textForm('lastmodtime:');

/** ← Nobody uses the document, so the server puts it away. It opens it again for whoever comes back. */
export const documentIdle = textForm('documentidle');

/** ← "true" while the server is being renewed. Who rests is left alone until then. */
export const recycling = textForm('recycling:');

export interface HandoverStage {
	/** "moved" comes with the route that leads to the new server. */
	state: 'begins' | 'moved';
	routeToken?: string;
}

/** ← The document goes to another server. */
export const handover = jsonForm<HandoverStage>('handover:');

/** ← The server's settings want screen reading on. */
export const lockAccessibilityOn = textForm('lockaccessibilityon');

/** → Whether the client reads the focused paragraph out: "true" or "false". */
export const a11yState = sentAs('view', textForm('a11ystate'));

/** → A desktop app is to play the presentation of what is new. */
export const welcomeSlideshow = (automatic: boolean) => (automatic ? 'WELCOME auto' : 'WELCOME');

/** ← Something the server could not do. */
export const error = tokenForm('error:', {
	cmd: word,
	kind: word,
	code: optional(word),
	detail: optional(text),
});
