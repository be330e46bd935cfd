/**
 * The few commands whose state changes the view itself: the caret's blinking, the slide master, the format
 * brush, the overview page of a presentation. The store has the new state when these run.
 */

import { showLastingNotice } from '../../app/lastingNotice';
import { loadPart } from '../../app/loadPart';
import { isComparing, tellOfChanges } from '../../app/view/actions';
import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { SimplePoint } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { DocumentView } from '../DocumentView';

type Reaction = (map: DocumentView, state: unknown) => void;
/**
 * Fields as they arrive, of unchecked type. They go through `whole` before they are used as
 * numbers.
 */
type Numbers = Record<string, unknown>;

export interface PageLink {
	/** Twips. */
	rectangle: SimpleRectangle;
	uri: string;
}

/** The note that says how to end the editing of a slide on the overview page, while it shows. */
let editingNote = '';

/**
 * Keyed by the full command name with its prefix. A reaction gets the state as it came, text or
 * object, and has to read it itself.
 */
export const stateReactions: Readonly<Record<string, Reaction>> = {
	'.vyx:SlideMasterPage': (map, state) => {
		const isMaster = isTrue(state);
		// A repeated state ends here, so the shown part is handled anew only when the mode really
		// changes.
		if (isMaster === app.activeDocument.isModeActive(1)) return;
		// Set before the layer is told, so that whatever it reads there is already the new mode.
		app.activeDocument.activeModes = [isMaster ? 1 : 0];
		map._docLayer._onShownPartChanged();
	},

	/** The comparison shows changes in a way of its own. */
	'.vyx:ShowTrackedChanges': (_map, state) => {
		if (!isComparing()) tellOfChanges(isTrue(state) ? 'inline' : 'hidden');
	},

	'.vyx:FormatPaintbrush': (_map, state) => {
		// The second argument forces the class on or off, so a repeated 'true' doesn't flip it
		// back.
		document.getElementById('document-canvas')?.classList.toggle('bucket-cursor', state === 'true');
	},

	'.vyx:SwitchControlDesignMode': (map) => map.showFormControlDesignModeSwitch(),

	'.vyx:StartWithPresentation': (_map, state) => {
		const asked = window.vexaParams.get('startPresentation');
		// Both sides have to agree: the state must be true and the page's parameter must have one
		// of the listed values. With '0', for example, nothing is dispatched.
		if (isTrue(state) && ['', 'true', '1'].includes(asked)) app.dispatcher.dispatch('presentation');
	},

	'.vyx:LeftRightParaMargin': tellRulers,
	'.vyx:ParaRightToLeft': tellRulers,

	'.vyx:PageLinks': (map, state) => {
		const links = (state as { links?: { rectangle: string; uri: string }[] } | undefined)?.links ?? [];
		const read = links.map(({ rectangle, uri }) => ({ rectangle: readLinkRectangle(rectangle), uri }));
		// Replaces the raw state in the store with the parsed list, so readers of this item get
		// rectangles instead of text, and an empty list where there are no links.
		map.stateChangeHandler.setItemValue('.vyx:PageLinks', read satisfies PageLink[]);
	},

	'.vyx:HasOverviewPage': (_map, state) => {
		app.slidra.hasOverviewPage = isTrue(state);
	},

	'.vyx:CanvasPageVisArea': (_map, state) => {
		const { x, y } = state as Numbers;
		app.activeDocument.activeLayout.scrollTo(...new SimplePoint(whole(x), whole(y)).pToArray());
	},

	'.vyx:CanvasPageCenter': () => {
		const { fileSize, activeLayout } = app.activeDocument;
		const { viewedRectangle: viewed } = activeLayout;
		// Half of what the view leaves over goes on each side: a file 10000 wide in a view of 4000
		// puts the left edge at 3000. If the view is the wider one, the corner is negative.
		const corner = new SimplePoint((fileSize.x - viewed.width) / 2, (fileSize.y - viewed.height) / 2);
		activeLayout.scrollTo(...corner.pToArray());
	},

	'.vyx:CanvasPreviewRects': (map, state) => {
		const previews = (state as { previews?: Numbers[] } | undefined)?.previews ?? [];
		// The whole list is replaced, so previews that are missing from the new state disappear
		// with the redraw.
		app.slidra.previewRects = previews.map((preview) => ({
			part: whole(preview.part),
			rectangle: readRectangle(preview),
		}));
		app.sectionContainer.requestReDraw();
		map.fire('canvaspreviewrects');
	},

	'.vyx:PreviewEditMode': (map, state) => {
		const edited = (state ?? {}) as Numbers;
		// The note is found by its exact text, slide number included, which is why the text is
		// kept. Closing comes first, because the next slide's note overwrites it.
		if (editingNote) map.uiManager.closeSnackbarWithLabel(editingNote);
		editingNote = '';
		if (edited.active === true) {
			// The number goes into the note as it is, without adding one: part 2 reads "slide 2".
			const part = whole(edited.part);
			app.slidra.previewEditMode = {
				active: true,
				part,
				rectangle: readRectangle(edited),
				slideWidth: whole(edited.slideWidth),
				slideHeight: whole(edited.slideHeight),
			};
			const note = _('Editing slide %1 - click outside or press Esc to finish');
			editingNote = note.replace('%1', String(part));
			showLastingNotice(editingNote);
			// Not awaited: the redraw and the event below go out before the section has loaded, so
			// listeners can't count on it being there.
			void showEditedPreview();
		} else {
			// No slide has the index -1, so a comparison with a real part fails once editing is
			// over.
			app.slidra.previewEditMode = { active: false, part: -1, slideWidth: 0, slideHeight: 0 };
			app.sectionContainer.removeSection(CSections.PreviewEdit.name);
		}
		app.sectionContainer.requestReDraw();
		map.fire('previeweditmode');
	},

	'.vyx:PreviewShapeSelection': (map, state) => {
		const shape = (state ?? {}) as Numbers;
		// Only an explicit `false` counts as a selection. A missing state or a missing `empty`
		// clears the old one.
		app.slidra.previewShapeSelection = shape.empty === false ? readRectangle(shape) : undefined;
		map.fire('previewshapeselection');
	},
};

async function showEditedPreview(): Promise<void> {
	const { PreviewEditSection } = await loadPart(
		() => import('../../selection/engineHandles/PreviewEditSection'),
	);
	// It may have ended meanwhile.
	if (app.slidra.previewEditMode.active) PreviewEditSection.ensure();
}

/**
 * States come as text or, inside objects, as real booleans; anything else counts as false.
 */
function isTrue(state: unknown): boolean {
	return state === true || state === 'true';
}

function whole(value: unknown): number {
	// Cuts off fractions and turns what can't be read into 0: "12.7" gives 12, a missing field 0.
	return Number.parseInt(String(value), 10) || 0;
}

function readRectangle({ x, y, width, height }: Numbers): SimpleRectangle {
	return new SimpleRectangle(whole(x), whole(y), whole(width), whole(height));
}

/** "1000x500@(2000,3000)" is 1000 wide and 500 high, at 2000, 3000. */
function readLinkRectangle(text: string): SimpleRectangle {
	// The text names the size first, while the constructor below takes the position first. Minus
	// signs are kept, and numbers that are missing become 0, so text without digits gives an empty
	// rectangle at the origin.
	const [width = 0, height = 0, x = 0, y = 0] = (text.match(/-?[\d.]+/g) ?? []).map(Number);
	return new SimpleRectangle(x, y, width, height);
}

/**
 * Serves two commands and passes no state on. Either ruler may be absent.
 */
function tellRulers(): void {
	app.UI.horizontalRuler?._updateParagraphIndentations();
	app.UI.verticalRuler?._updateParagraphIndentations();
}
