/** Which sections there are and where they lie on the canvas. */

import { app } from '../core/app';
import type { Pair } from '../geometry/SimplePoint';
import type { CanvasSectionContainer } from './CanvasSectionContainer';
import type { AnchorEntry, CanvasSectionObject, Side } from './CanvasSectionObject';

type Frame = Pick<CanvasSectionObject, 'myTopLeft' | 'size'>;

export const sectionLayout = {
	/** False, with nothing changed, when a section of that name is there already. */
	addSection(this: CanvasSectionContainer, section: CanvasSectionObject): boolean {
		if (this._sectionsByName.has(section.name)) return false;
		section.containerObject = this;
		section.context = this.context;
		this._sectionsByName.set(section.name, section);
		this.sections = inOrder([...this.sections, section], 'processingOrder');
		this._paintOrder = inOrder([...this._paintOrder, section], 'drawingOrder');
		section._lifetime.begin();
		section.onInitialize();
		this.reNewAllSections();
		return true;
	},

	removeSection(this: CanvasSectionContainer, name: string): void {
		const section = this._sectionsByName.get(name);
		if (!section) return;
		if (this._animation?.section === section) this.stopAnimating();
		section._lifetime.end();
		section.onRemove();
		this._sectionsByName.delete(name);
		this.sections = this.sections.filter((other) => other !== section);
		this._paintOrder = this._paintOrder.filter((other) => other !== section);
		if (this._hoveredSection === section) this._hoveredSection = null;
		this.reNewAllSections();
	},

	/** The document is closed: every section ends, and nothing is painted any more. */
	removeAllSections(this: CanvasSectionContainer): void {
		this.drawingEnabled = false;
		this._lifetime.abort();
		for (const section of [...this.sections].reverse()) this.removeSection(section.name);
	},

	getSectionWithName<Section extends CanvasSectionObject = CanvasSectionObject>(
		this: CanvasSectionContainer,
		name: string,
	): Section | undefined {
		return this._sectionsByName.get(name) as Section | undefined;
	},

	doesSectionExist(this: CanvasSectionContainer, name: string): boolean {
		return this._sectionsByName.has(name);
	},

	/** The section that stands for the document on the canvas: view layouts measure from its corner. */
	setDocumentAnchorSection(this: CanvasSectionContainer, name: string): void {
		this._documentAnchorName = name;
		this.reNewAllSections();
	},

	getDocumentAnchorSection(this: CanvasSectionContainer): CanvasSectionObject | undefined {
		return this._documentAnchorName === undefined
			? undefined
			: this._sectionsByName.get(this._documentAnchorName);
	},

	/** The document's top left corner on the canvas. */
	getDocumentAnchor(this: CanvasSectionContainer): Pair {
		const anchor = this.getDocumentAnchorSection();
		return anchor ? [anchor.myTopLeft[0], anchor.myTopLeft[1]] : [0, 0];
	},

	/** Lays the sections out and paints them. */
	reNewAllSections(this: CanvasSectionContainer): void {
		this._layOutSections();
		this.requestReDraw();
	},

	/** Sorts the paint order after sections changed their `drawingOrder`. */
	applyDrawingOrders(this: CanvasSectionContainer): void {
		this._paintOrder = inOrder([...this._paintOrder], 'drawingOrder');
	},

	/** Gives the canvas a new size, in CSS pixels. */
	onResize(this: CanvasSectionContainer, width: number, height: number): void {
		resizeCanvas(this.canvas, this.context, width, height);
		this.width = this.canvas.width;
		this.height = this.canvas.height;
		this._layOutSections();
		for (const section of this.sections) section.onResize();
		// Until here nothing has its place.
		this.canvas.style.visibility = 'visible';
		// At once: the browser shows the resized canvas in this very frame.
		this._paintedAt = null;
		this.redrawNow();
	},

	/** The view has moved: sections that belong to a place in the document move with it. */
	onNewDocumentTopLeft(this: CanvasSectionContainer): void {
		this.placeDocumentSections();
		for (const section of this.sections) section.onNewDocumentTopLeft();
	},

	placeDocumentSections(this: CanvasSectionContainer): void {
		for (const section of this.sections) {
			if (section.documentObject) this.placeSection(section);
		}
	},

	onCellAddressChanged(this: CanvasSectionContainer): void {
		this._propagationStopped = false;
		for (const section of this.sections) {
			section.onCellAddressChanged();
			if (this._propagationStopped) return;
		}
	},

	/** Works out where a section with a position of its own lies on the canvas, and whether it is in view. */
	placeSection(this: CanvasSectionContainer, section: CanvasSectionObject): void {
		if (!section.documentObject) {
			section.myTopLeft = [section.position[0], section.position[1]];
			return;
		}
		const [left, top] = section.documentPosition.vToArray();
		section.myTopLeft = [this.mirrorOnRTLSheet(left, section.size[0]), top];
		const frame = this._uncoveredFrame(section) ?? this.getDocumentAnchorSection();
		section.isVisible =
			section.isAlwaysVisible || !frame || (meets(section, frame, 0) && meets(section, frame, 1));
	},

	/** Where a section can be seen that passes behind cells which don't scroll; nothing where there are none. */
	_uncoveredFrame(this: CanvasSectionContainer, section: CanvasSectionObject): Frame | undefined {
		const view = this.getDocumentAnchorSection();
		if (!section.documentObject || !view || !app.activeDocument) return undefined;
		const [x, y] = app.activeDocument.activeLayout.coveredBefore(section.documentPosition);
		if (!x && !y) return undefined;
		const [left, top] = view.myTopLeft;
		const [width, height] = [view.size[0] - x, view.size[1] - y];
		return { myTopLeft: [this.mirrorOnRTLSheet(left + x, width), top + y], size: [width, height] };
	},

	/** Where something that begins at `left` in the view begins on a sheet that runs from right to left. */
	mirrorOnRTLSheet(this: CanvasSectionContainer, left: number, width = 0): number {
		const view = this.getDocumentAnchorSection();
		return view?.isTavloRTL() ? 2 * view.myTopLeft[0] + view.size[0] - left - width : left;
	},

	/** Another sheet is shown, or the same one runs the other way now. */
	followSheetDirection(this: CanvasSectionContainer): void {
		if (this._isRTLSheet() !== this._isLaidOutRTL) this.reNewAllSections();
	},

	_isRTLSheet(this: CanvasSectionContainer): boolean {
		return app.map?._docLayer?.isTavloRTL() ?? false;
	},

	/** On a sheet that runs from right to left, all that is anchored stands as far from the right edge as else from the left. */
	_layOutSections(this: CanvasSectionContainer): void {
		this._isLaidOutRTL = this._isRTLSheet();
		for (const section of this.sections) section.isLocated = false;
		for (const section of this.sections) {
			const bound = section.boundToSection ? this._sectionsByName.get(section.boundToSection) : undefined;
			if (section.windowSection) {
				section.myTopLeft = [0, 0];
				section.size = [this.width, this.height];
			} else if (bound) {
				section.myTopLeft = [bound.myTopLeft[0], bound.myTopLeft[1]];
				section.size = [bound.size[0], bound.size[1]];
			} else if (section.documentObject) {
				this.placeSection(section);
			} else {
				this._anchorSection(section);
			}
			if (!section.documentObject) section.position = [section.myTopLeft[0], section.myTopLeft[1]];
			section.isLocated = true;

			// At once, as sections at a place in the document follow, which are placed through the layout.
			if (section.name === this._documentAnchorName && app.activeDocument) {
				app.activeDocument.activeLayout.documentAnchorPosition = section.myTopLeft;
			}
		}
	},

	/** Places a section by its anchor and lets it grow. */
	_anchorSection(this: CanvasSectionContainer, section: CanvasSectionObject): void {
		const [vertical, horizontal] = section.anchor;
		// What grows along an axis has no size of its own there, and must not keep that of the last layout.
		section.size = [grows(section, 0) ? 0 : section.size[0], grows(section, 1) ? 0 : section.size[1]];
		section.myTopLeft = [this._anchorPlace(section, horizontal, 0), this._anchorPlace(section, vertical, 1)];
		// First to its full height, so that everything beside it counts when it grows sideways.
		for (const side of ['top', 'bottom', 'left', 'right'] as const) {
			if (section.expand.includes(side)) this._grow(section, side);
		}
		section.myTopLeft = this._fromStart(section).myTopLeft;
	},

	/** The frame as it is anchored: from the left edge. And back. */
	_fromStart(this: CanvasSectionContainer, frame: Frame): Frame {
		if (!this._isLaidOutRTL) return frame;
		const { myTopLeft, size } = frame;
		return { myTopLeft: [this.width - myTopLeft[0] - size[0], myTopLeft[1]], size };
	},

	_anchorPlace(
		this: CanvasSectionContainer,
		section: CanvasSectionObject,
		entry: AnchorEntry,
		axis: 0 | 1,
	): number {
		const steps = typeof entry === 'string' ? [entry] : entry;
		for (let at = 0; at + 1 < steps.length; at += 2) {
			const neighbour = this._sectionsByName.get(steps[at]);
			// A gap apart, so that a neighbour always counts as lying beyond the edge.
			if (!neighbour) continue;
			return this._fromStart(neighbour).myTopLeft[axis] + neighbour.size[axis] + app.roundedDpiScale;
		}
		const fallback = steps[steps.length - 1];
		if (fallback === 'top' || fallback === 'left') return 0;
		return (axis === 0 ? this.width : this.height) - section.size[axis];
	},

	/** Moves one edge of the section up to the nearest placed section of its layer, or to the canvas edge. */
	_grow(this: CanvasSectionContainer, section: CanvasSectionObject, side: Side): void {
		const axis = side === 'left' || side === 'right' ? 0 : 1;
		const across = axis === 0 ? 1 : 0;
		const backwards = side === 'left' || side === 'top';
		const start = section.myTopLeft[axis];
		const end = axis === 0 ? this.width : this.height;
		let edge = backwards ? 0 : end;
		for (const other of this.sections) {
			if (!other.isLocated || other.zIndex !== section.zIndex) continue;
			const frame = this._fromStart(other);
			if (!meets(section, frame, across)) continue;
			// Such as the column of comments where there are none: it must not cost the document a pixel.
			if (!other.size[axis]) continue;
			const near = frame.myTopLeft[axis];
			const far = near + other.size[axis];
			if (backwards && far < start) edge = Math.max(edge, far + app.roundedDpiScale);
			if (!backwards && near > start) edge = Math.min(edge, near - app.roundedDpiScale);
		}
		if (backwards) {
			section.size[axis] += start - edge;
			section.myTopLeft[axis] = edge;
		} else {
			section.size[axis] = Math.max(0, edge - start);
		}
	},
};

/** By layer, then by the given order; equal ones stay as they were added. */
function inOrder(
	sections: CanvasSectionObject[],
	order: 'processingOrder' | 'drawingOrder',
): readonly CanvasSectionObject[] {
	return sections.sort((a, b) => a.zIndex - b.zIndex || a[order] - b[order]);
}

function grows(section: CanvasSectionObject, axis: 0 | 1): boolean {
	return section.expand.some((side) => (side === 'left' || side === 'right') === (axis === 0));
}

/** Whether two sections overlap along an axis. One without a size counts as a pixel wide. */
function meets(a: Frame, b: Frame, axis: 0 | 1): boolean {
	return (
		a.myTopLeft[axis] < b.myTopLeft[axis] + Math.max(1, b.size[axis]) &&
		b.myTopLeft[axis] < a.myTopLeft[axis] + Math.max(1, a.size[axis])
	);
}

/**
 * One canvas pixel must be one pixel of the screen, or the text blurs: the canvas gets a whole number of
 * pixels, enough to cover its place, and exactly their extent in CSS pixels. Browsers lay out in steps of 1/64
 * pixel and round down, which could cost a pixel at a fractional place; so the extent is rounded up to a step.
 */
function resizeCanvas(
	canvas: HTMLCanvasElement,
	context: CanvasRenderingContext2D,
	cssWidth: number,
	cssHeight: number,
): void {
	const width = Math.ceil(cssWidth * app.dpiScale);
	const height = Math.ceil(cssHeight * app.dpiScale);
	canvas.style.width = `${Math.ceil((width / app.dpiScale) * 64) / 64}px`;
	canvas.style.height = `${Math.ceil((height / app.dpiScale) * 64) / 64}px`;
	if (canvas.width === width && canvas.height === height) return;
	// Resizing wipes the canvas. While painting has to wait for tiles, the old picture is better than none.
	const hasPicture = canvas.width && canvas.height && canvas.style.visibility !== 'hidden';
	const picture = hasPicture ? new OffscreenCanvas(canvas.width, canvas.height) : undefined;
	picture?.getContext('2d')?.drawImage(canvas, 0, 0);
	canvas.width = width;
	canvas.height = height;
	if (picture) context.drawImage(picture, 0, 0);
}
