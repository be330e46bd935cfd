/**
 * The start values of `app`: the open document's records, the page's units, the engine's code tables, the
 * state functions and the two services that need nothing but the page. `src/main.ts` calls it first; so does
 * a unit test that needs a filled `app`.
 */

import { app, type FileState } from '../../core/app';
import { watchWrites } from '../../core/watchWrites';
import { SimplePoint } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { JSButtons, QFButtons, VYXModifier } from '../../protocol/modifiers';
import { DocEvents } from '../DocEvents';
import { exportFormats } from '../exportFormats';
import { LayoutingService } from '../LayoutingService';
import { QFUtil } from '../QFUtil';
import { sheets } from './sheets';
import { slides } from './slides';
import { stateFunctions } from './stateFunctions';
import { util } from './util';
import { writable } from './writable';

/** The document layer calls it again when the pixel ratio has changed. */
export function readPixelRatio(): void {
	app.dpiScale = window.devicePixelRatio;
	app.roundedDpiScale = Math.max(1, Math.round(app.dpiScale));
}

export function initDocumentState(): void {
	Object.assign(app, stateFunctions, exportFormats);
	Object.assign(app, { VYXModifier, QFButtons, JSButtons, QFUtil, util });
	writable(app).idleHandlerId = 'inactive_user_message';
	readPixelRatio();

	app.file = watchWrites<FileState>({
		textCursor: { visible: false, rectangle: new SimpleRectangle(0, 0, 0, 0) },
		fileBasedView: false,
		inputSequence: 0,
		permission: 'edit',
		readOnly: false,
		editComment: true,
		allowManageRedlines: true,
		modified: false,
		masterDocument: false,
		disableSidebar: false,
		viewModeExtensions: '',
		pennar: { pageRectangleList: [] },
	});
	app.tile = { size: new SimplePoint(0, 0) };
	app.tavlo = {
		...sheets,
		cellCursor: {
			visible: false,
			rectangle: new SimpleRectangle(0, 0, 0, 0),
			address: new SimplePoint(0, 0),
			sheet: 0,
		},
		splitCoordinate: new SimplePoint(0, 0),
		maxColumnCount: 0,
		maxRowCount: 0,
		partWithActiveSheetView: -1,
	};
	app.slidra = {
		...slides,
		notesMode: false,
		hasOverviewPage: false,
		previewEditMode: { active: false, part: -1, slideWidth: 0, slideHeight: 0 },
		twipsCorrection: 1440 / 2540,
	};
	app.pennar = {};
	app.following = { mode: 'none', viewId: -1 };
	app.exportFormats = [];

	app.colorPalettes = new Map();
	app.colorNames = [];
	app.colorLastSelection = new Map();
	app.favouriteLanguages = ['en-US', 'en-GB', 'de-DE', 'fr-FR', 'es-ES', 'it-IT', 'pt-BR', 'pl-PL', 'nl-NL'];
	app.showNavigator = false;
	app.pendingOnDemandRenderRequests = new Set();
	app.pendingOnDemandRenders = 0;
	app.UI = { language: { fromURL: '' } };

	app.events = new DocEvents();
	app.layoutingService = new LayoutingService();
}
