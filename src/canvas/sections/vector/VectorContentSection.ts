/**
 * Shows slides that are drawn from their objects, right above the tiles' section: the slide that is edited, a stack for
 * who only reads. The picture is kept until something in it changes, as the canvas is also painted for others; a zoom
 * scales it as long as it has all that comes into sight.
 */

import { hideFormControls, placeFormControls, removeFormControls } from '../../../app/vector/formControls';
import type { SlidraVectorManager } from '../../../app/vector/SlidraVectorManager';
import { optionsOfView } from '../../../app/vector/slides/optionsOfView';
import { vectorChanges } from '../../../app/vector/VectorChangeListeners';
import { type VectorPartData, vectorIndexKey } from '../../../app/vector/VectorPartData';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { Quad } from '../../../geometry/SimpleRectangle';
import { PageGridSettings } from '../../../layer/overlay/PageGridSettings';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import { canvases } from '../../../vector/canvases';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { SlideChanges } from './SlideChanges';
import { type Extent, union } from './texts/entryExtents';
import { VectorPageGrid } from './VectorPageGrid';

/** The last pixel of the page before the canvas ends belongs to no section. Tiles reach over it, too. */
const edge = () => Math.ceil(app.dpiScale);

/** Pixels by which an object may draw beyond its box. */
const REACH = 8;

/** Beyond that, the frames of a zoom are drawn anew. */
const MOST_MAGNIFIED = 1.5;

export class VectorContentSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	private picture?: HTMLCanvasElement;
	/** On which changes are drawn first. */
	private apart?: HTMLCanvasElement;
	/** All that the picture was drawn for; empty when it has to be drawn again. */
	private pictureKey = '';
	/** Core pixels per twip, and where the first page begins in it. */
	private pictureScale = 1;
	private pictureOrigin: readonly [x: number, y: number] = [0, 0];
	/** Of the slide that is edited. */
	private readonly changes = new SlideChanges();
	/** Some objects have changed since the picture was drawn. */
	private hasChanges = false;
	/** The pages that were last seen whole. */
	private shownPages = '';
	private reportedPage = '';

	constructor(private readonly manager: SlidraVectorManager) {
		super(CSections.VectorContent.name, CSections.VectorContent);
	}

	override onInitialize(): void {
		vectorChanges.add(this.onVectorChanged);
		window.addEventListener('focus', this.onFocus, { signal: this.signal });
		const { stateChangeHandler } = app.map;
		for (const command of [
			'.vyx:SwitchControlDesignMode',
			'.vyx:AutoControlFocus',
			PageGridSettings.showCommand,
		]) {
			stateChangeHandler.follow(command, () => app.sectionContainer.requestReDraw(), this.signal);
		}
	}

	override onRemove(): void {
		vectorChanges.remove(this.onVectorChanged);
		VectorPageGrid.forget();
		removeFormControls();
	}

	private readonly onVectorChanged = () => {
		if (this.changes.isAboutObjects()) this.hasChanges = true;
		else this.pictureKey = '';
		app.sectionContainer.requestReDraw();
	};

	/** While nobody worked here, the pages nearby were let go of. */
	private readonly onFocus = () => {
		this.shownPages = '';
		app.sectionContainer.requestReDraw();
	};

	private readonly onPictureLost = () => {
		this.pictureKey = '';
		app.sectionContainer.requestReDraw();
	};

	override onDraw(): void {
		const [width, height] = this.size;
		if (!(width > 0 && height > 0)) return;
		const panes = app.activeDocument.activeLayout.getPanes();
		// Also asks for what is missing.
		const pages = panes.map(({ part, mode }) => this.manager.requestPartById(part, mode));
		if (panes.length && !app.file.fileBasedView) this.reportPage(panes[0], pages[0]);
		const shown = panes.map(({ part, mode }) => vectorIndexKey(part, mode)).join();
		if (shown !== this.shownPages && !pages.includes(undefined)) {
			this.shownPages = shown;
			this.manager.requestPagesNearby();
		}
		const isZooming = app.sectionContainer.isInZoomAnimation();
		if (pages[0] && !isZooming) VectorPageGrid.update();
		const content = JSON.stringify([
			[shown, width, height, app.file.fileBasedView],
			[app.sectionContainer.getClearColor(), app.sectionContainer.getDocumentBackgroundColor()],
			[
				app.map.isFormControlDesignMode(),
				this.manager.drawnElsewhereVersion(),
				this.manager.viewOnlyVersion(),
			],
		]);
		const place = JSON.stringify([
			panes.map(({ area, origin }) => [area.toRectangle(), origin]),
			[this.myTopLeft, app.twipsToPixels],
		]);
		const key = content + place;
		if (this.hasChanges && isZooming) this.pictureKey = '';
		const isScaled = isZooming && key !== this.pictureKey && this.pictureKey.startsWith(content);
		if (!(isScaled && this.drawScaled(panes))) {
			this.bringUpToDate(key, panes, pages);
			if (this.picture) this.context.drawImage(this.picture, 0, 0);
		}
		if (isZooming) hideFormControls();
		else if (app.file.fileBasedView) removeFormControls();
		else placeFormControls(pages[0], panes[0]);
	}

	/** After a change of some objects, only what lies around them is drawn again. */
	private bringUpToDate(
		key: string,
		panes: readonly Pane[],
		pages: readonly (VectorPartData | undefined)[],
	): void {
		const isSame = key === this.pictureKey;
		if (isSame && !this.hasChanges) return;
		this.pictureKey = key;
		this.hasChanges = false;
		const changed = isSame ? this.changes.take() : undefined;
		if (changed && !changed.length) return;
		if (changed) this.drawChange(panes[0], changed.reduce(union));
		else {
			this.drawPicture(panes);
			this.changes.begin(pages.length === 1 ? pages[0] : undefined);
		}
		app.map.fire('slidesdrawn');
	}

	/** False where the picture lacks something, or would get too coarse. */
	private drawScaled([pane, ...others]: readonly Pane[]): boolean {
		const { picture, pictureOrigin } = this;
		const scale = app.twipsToPixels / this.pictureScale;
		if (!picture || !pane || others.length || scale > MOST_MAGNIFIED) return false;
		const { pX, pY } = app.activeDocument.activeLayout.getPartSize(pane.part);
		const lengths = [picture.width, picture.height];
		const starts = this.originOf(pane).map((start, axis) => start - pictureOrigin[axis] * scale);
		const hasAll = this.originOf(pane).every((start, axis) => {
			const end = Math.min(start + [pX, pY][axis], this.size[axis]);
			return starts[axis] <= Math.max(start, 0) + 1 && starts[axis] + lengths[axis] * scale >= end - 1;
		});
		if (!hasAll) return false;
		const { context } = this;
		context.save();
		context.beginPath();
		context.rect(0, 0, picture.width, picture.height);
		context.clip();
		context.drawImage(picture, starts[0], starts[1], picture.width * scale, picture.height * scale);
		context.restore();
		return true;
	}

	/** In the section. */
	private originOf({ origin }: Pane): [x: number, y: number] {
		return [origin[0] - this.myTopLeft[0], origin[1] - this.myTopLeft[1]];
	}

	private drawPicture(panes: readonly Pane[]): void {
		this.pictureScale = app.twipsToPixels;
		if (panes.length) this.pictureOrigin = this.originOf(panes[0]);
		this.picture ??= this.makePicture();
		const context = this.contextOf(this.picture);
		if (!context) return;
		this.drawBelow(context, [0, 0, context.canvas.width, context.canvas.height]);
		for (const pane of panes) {
			context.save();
			this.drawPane(context, pane);
			context.restore();
		}
	}

	/** On a canvas apart: paths that are cut off at the edge of an area look a bit different there. */
	private drawChange(pane: Pane, changed: Extent): void {
		this.apart ??= canvases.make(...this.size);
		const context = this.picture && this.contextOf(this.picture);
		const apart = this.contextOf(this.apart);
		if (!context || !apart) return;
		const area = this.inPixels(changed, pane);
		this.drawBelow(apart, area);
		apart.save();
		this.drawPane(apart, pane, changed);
		apart.restore();
		context.drawImage(apart.canvas, ...area, ...area);
	}

	/** It has what lies below, too: a canvas that can be seen through takes twice as long to draw in each frame. */
	private contextOf(picture: HTMLCanvasElement): CanvasRenderingContext2D | null {
		const [width, height] = this.size.map((length) => length + edge());
		if (picture.width !== width || picture.height !== height) Object.assign(picture, { width, height });
		return picture.getContext('2d', { alpha: false });
	}

	private drawBelow(context: CanvasRenderingContext2D, [x, y, width, height]: Quad): void {
		// Its edge lies beyond the canvas.
		context.fillStyle = app.sectionContainer.getClearColor();
		context.fillRect(x, y, width, height);
		const [left, top] = this.myTopLeft;
		context.drawImage(this.context.canvas, x + left, y + top, width, height, x, y, width, height);
	}

	/** Whole ones, so that the area fits into what lies around it. */
	private inPixels([left, top, right, bottom]: Extent, pane: Pane): Quad {
		const [x, y] = this.originOf(pane);
		const scale = app.twipsToPixels;
		const [startX, startY] = [Math.floor(x + left * scale) - REACH, Math.floor(y + top * scale) - REACH];
		const [endX, endY] = [Math.ceil(x + right * scale) + REACH, Math.ceil(y + bottom * scale) + REACH];
		return [startX, startY, endX - startX, endY - startY];
	}

	private makePicture(): HTMLCanvasElement {
		const picture = canvases.make(...this.size);
		// A graphics card that was reset has lost it.
		picture.addEventListener('contextrestored', this.onPictureLost);
		return picture;
	}

	/** For who looks for a fault: a line for each page that is shown. */
	private reportPage({ part, mode }: Pane, data?: VectorPartData): void {
		const index = app.map._docLayer.getIndexFromPart(part);
		const page = vectorIndexKey(index, mode);
		if (page === this.reportedPage) return;
		this.reportedPage = page;
		const state = data ? `objects=${data.objects.size}` : 'not ready';
		app.console.log(`vector view: part=${index} mode=${mode} ${state}`);
	}

	private drawPane(context: CanvasRenderingContext2D, pane: Pane, changed?: Extent): void {
		const { area, part, mode } = pane;
		const [left, top] = this.originOf(pane);
		const { pX, pY } = app.activeDocument.activeLayout.getPartSize(part);
		const [x, y, width, height] = area.toRectangle();
		context.beginPath();
		context.rect(left + x, top + y, width + edge(), height + edge());
		context.clip();
		context.beginPath();
		context.rect(left, top, pX, pY);
		context.clip();
		// Paper, until the page has come.
		context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
		context.fillRect(left, top, pX, pY);

		const data = this.manager.isPartDrawableById(part, mode) && this.manager.requestPartById(part, mode);
		if (!data) return;
		context.translate(left, top);
		context.scale(app.twipsToPixels, app.twipsToPixels);
		const options = optionsOfView();
		// Beyond the boxes of both.
		const reach = (2 * REACH + 1) / app.twipsToPixels;
		const drawsEntry = changed && ((entry: VectorEntry) => this.changes.isNear(entry, changed, reach));
		this.manager.renderInto(context, data, { ...options, drawsEntry });
		if (options.editView) this.manager.renderPlaceholderAids(context, data);
	}
}
