/**
 * `app`, the client's one state object and service registry. Every room reads and writes it by plain
 * member access. It loads without a page: the rooms above fill it, in the order that `src/main.ts`
 * shows, and this file only says what there is and who writes it. What is readonly changes through the
 * functions of `app` alone (`src/app/state/`).
 */

import type { ServerConnectionService } from '../app/connection/ServerConnectionService';
import type { Socket } from '../app/connection/Socket';
import type { DocEvents } from '../app/DocEvents';
import type { ExportEntry, ExportFunctions } from '../app/exportFormats';
import type { LayoutingService } from '../app/LayoutingService';
import type { LocaleService } from '../app/LocaleService';
import type { QFUtil } from '../app/QFUtil';
import type { SheetFunctions } from '../app/state/sheets';
import type { SlideFunctions } from '../app/state/slides';
import type { StateFunctions } from '../app/state/stateFunctions';
import type { AppUtil } from '../app/state/util';
import type { DocumentBase } from '../app/view/DocumentBase';
import type { CanvasSectionContainer } from '../canvas/CanvasSectionContainer';
import type { CSections } from '../canvas/CSections';
import type { ZoomControl } from '../canvas/sections/scrolling/ZoomControl';
import type { A11yValidator } from '../control/a11yValidator/A11yValidator';
import type { A11yValidatorException } from '../control/a11yValidator/A11yValidatorException';
import type { TableStyleGalleryService } from '../control/gallery/tableStyles/TableStyleGalleryService';
import type { TableStylesService } from '../control/gallery/tableStyles/TableStylesService';
import type { IdleHandler } from '../control/IdleHandler';
import type { OnboardingTourController } from '../control/onboarding/OnboardingTourController';
import type { SimplePoint } from '../geometry/SimplePoint';
import type { SimpleRectangle } from '../geometry/SimpleRectangle';
import type { Dispatcher } from '../map/commands/Dispatcher';
import type { KeyTips } from '../map/controls';
import type { DocumentView } from '../map/DocumentView';
import type { JSButtons, QFButtons, VYXModifier } from '../protocol/modifiers';
import type { SlideSection } from '../protocol/parts';
import type { RawRectangle } from '../protocol/rectangles';
import type { SlidePart } from '../protocol/session';
import type { RemoteLinkEntry } from '../protocol/slides/sources';
import { console, type LoggingFront } from './console';
import type { Definitions } from './definitions';
import { TimerRegistry } from './TimerRegistry';
import { watchWrites } from './watchWrites';

export type Permission = 'edit' | 'readonly' | 'view';

/** A place in a text, as paragraph number and character index. */
export interface TextPosition {
	paragraph: number;
	index: number;
}

/** This view's text caret, as the server has reported it last. "caretreported" tells of each report. */
export interface TextCursor {
	readonly visible: boolean;
	/** In the server's twips, which no zoom changes; none before the first report. */
	reported?: RawRectangle;
	/** The caret where the tiles show it. */
	rectangle: SimpleRectangle;
	logical?: TextPosition;
	/** The other end of the selected text. */
	anchor?: TextPosition;
	/** The object that holds the caret. */
	object?: number;
	link?: { link: string; text: string };
	isAtMisspelling?: boolean;
	/** The window of the form control that holds the caret: what is typed goes there. */
	formWindow?: number | string;
}

/** Whom this view follows. */
export interface Following {
	readonly mode: 'none' | 'user' | 'editor';
	readonly viewId: number;
}

/** The open document, as this view sees it. */
export interface FileState {
	textCursor: TextCursor;
	/** Slides or pages are stacked in one scrolling view. */
	fileBasedView: boolean;
	/** The number of the last input message stamped; 0 before the first. */
	inputSequence: number;
	/** `app.setPermission` writes it, with the three flags below. */
	readonly permission: Permission;
	readonly readOnly: boolean;
	readonly editComment: boolean;
	readonly allowManageRedlines: boolean;
	modified: boolean;
	masterDocument: boolean;
	disableSidebar: boolean;
	/** Lower-case file extensions between vertical bars, whose documents open in view mode. */
	viewModeExtensions: string;
	pennar: {
		/** The pages of a text document, from top to bottom, in twips. */
		pageRectangleList: RawRectangle[];
		pageIds?: string[];
	};
}

/** Spreadsheet state. */
export interface TavloState extends SheetFunctions {
	cellCursor: { visible: boolean; rectangle: SimpleRectangle; address: SimplePoint; sheet: number };
	splitCoordinate: SimplePoint;
	maxColumnCount: number;
	maxRowCount: number;
	partIds?: string[];
	/** The sheet whose view is in use, or -1. `updateActiveSheetView` writes it. */
	readonly partWithActiveSheetView: number;
}

/** A finding of the server about itself. */
export interface AuditEntry {
	code: string;
	status: string;
	[name: string]: unknown;
}

/** What the server tells of itself, for the about dialog. */
export interface ServerInfo {
	vexawsdVersion: string;
	vexawsdHash: string;
	ruzOptions: string;
	osInfo: string;
	serverId: string;
}

/** Presentation and drawing state. */
export interface SlidraState extends SlideFunctions {
	partList?: SlidePart[];
	sections?: SlideSection[];
	notesMode: boolean;
	/** The first part shows all slides. */
	hasOverviewPage: boolean;
	/** The slides on that page. */
	previewRects?: { part: number; rectangle: SimpleRectangle }[];
	/** A slide there is edited in its place. */
	previewEditMode: {
		active: boolean;
		part: number;
		rectangle?: SimpleRectangle;
		slideWidth: number;
		slideHeight: number;
	};
	/** The selected object in it. */
	previewShapeSelection?: SimpleRectangle;
	selectedPreviewPart?: number;
	/** How the user last looked at this document. */
	savedViewMode?: string;
	/** Twips in a hundredth of a millimetre. */
	readonly twipsCorrection: number;
}

export interface AppState extends StateFunctions, ExportFunctions {
	console: LoggingFront;
	timerRegistry: TimerRegistry;
	/** Classes that lower rooms construct or ask; registered by `src/main.ts`. */
	definitions: Definitions;

	// Units. Core pixels are canvas pixels.
	/** Core pixels per CSS pixel. */
	dpiScale: number;
	/** `dpiScale` as a whole number, for lengths that must be whole device pixels. */
	roundedDpiScale: number;
	/** Core pixels per twip at the current zoom; written by the document layer together with its inverse. */
	twipsToPixels: number;
	pixelsToTwips: number;

	VYXModifier: typeof VYXModifier;
	QFButtons: typeof QFButtons;
	JSButtons: typeof JSButtons;

	// The document's state records: never replaced, their fields follow the server's messages.
	file: FileState;
	/** The size of one tile at the current zoom; 0 until the document layer has set it. */
	tile: { size: SimplePoint };
	tavlo: TavloState;
	slidra: SlidraState;
	pennar: { savedViewMode?: string };
	following: Following;

	// Services and main objects, in the order in which they come into being.
	events: DocEvents;
	util: AppUtil;
	QFUtil: typeof QFUtil;
	layoutingService: LayoutingService;
	localeService: LocaleService;
	serverConnectionService: ServerConnectionService;
	map: DocumentView;
	socket: Socket;
	idleHandler: IdleHandler;
	/** From the first state on that tells of table styles. */
	tableStyles: TableStylesService;
	tableStyleGallery: TableStyleGalleryService;
	CSections: typeof CSections;
	/** From the document layer's set-up on; code that can run earlier tests for it. */
	sectionContainer: CanvasSectionContainer;
	/** As `sectionContainer`. */
	activeDocument: DocumentBase;
	/** From the page's bars on. */
	onboardingTour?: OnboardingTourController;
	/** As `sectionContainer`. */
	zoomControl: ZoomControl;
	/** From the first "docloaded" on, and made anew on each. */
	dispatcher: Dispatcher;

	/** Those of the open document; empty before its type is known. */
	exportFormats: ExportEntry[];
	languages?: { translated: string; neutral: string; iso: string }[];
	/** Where there are many languages, menus list only these. */
	favouriteLanguages: readonly string[];
	/** By key: its name, and its colours as the server sent them. */
	colorPalettes: Map<string, { name: string; colors: unknown }>;
	colorNames: { hexCode: string; name: string }[];
	/** The colour chosen last for each command. */
	colorLastSelection: Map<string, string>;
	/** What the server has found about itself, and the client about the page. `setServerAuditFromCore` writes the first. */
	readonly serverAudit?: AuditEntry[];
	clientAudit?: AuditEntry[];
	serverInfo?: ServerInfo;
	/** Unknown until the server has said it. */
	isAdminUser?: boolean;
	/** Lets the client register one link to another document. */
	linkToken?: string;
	/** The presentations from which this one can take slides. */
	remoteLinks?: RemoteLinkEntry[];
	/** The files of a text document's chapters. */
	linkedFileStatus?: Record<string, unknown>[];
	/** Who else edits the local copy of the document, in the desktop app. */
	localEditorNames?: string[];
	/** The administrator's preset, whose extensions load too. */
	presetConfigId?: string;
	showNavigator: boolean;
	/** The entries of long lists in dialogs whose pictures have been asked for; and how many haven't come. */
	pendingOnDemandRenderRequests: Set<string>;
	pendingOnDemandRenders: number;
	/** A desktop app calls them while a file is dragged over its window. */
	showDropOverlay?(): void;
	hideDropOverlay?(): void;
	/** The id of the dialog that dims the page while the user is away. */
	readonly idleHandlerId: string;

	// What the engine has for checking and translating, as it answers; the settings offer it.
	sentenceCheckingPackages?: unknown[];
	remoteGrammarCheckers?: unknown[];
	translationProviders?: Record<string, unknown> | null;
	/** The settings of documents in force are this user's own; and a change of them takes effect now. */
	userPresetsApplied?: boolean;
	documentSettingsLive?: boolean;

	/** From the first check on. */
	a11yValidator?: A11yValidator;
	A11yValidatorException?: typeof A11yValidatorException;

	/** The objects around the document that several rooms reach. */
	UI: {
		horizontalRuler?: Ruler;
		verticalRuler?: Ruler;
		/** The language that the page's address asked for, or none. */
		language: { fromURL: string };
		/** Of the ribbon, and of the classic toolbar. */
		notebookbarAccessibility?: KeyTips;
		compactViewAccessibility?: KeyTips;
	};
}

interface Ruler {
	show(): void;
	hide(): void;
	fixOffset(): void;
	_updateParagraphIndentations(): void;
}

export const app = watchWrites({
	console,
	timerRegistry: new TimerRegistry(),
	definitions: {},
	dpiScale: 1,
	roundedDpiScale: 1,
	twipsToPixels: 0,
	pixelsToTwips: 0,
} as unknown as AppState);
