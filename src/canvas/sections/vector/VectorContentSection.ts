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
import { PageGridSettings } from '../../../layer/vector/PageGridSettings';
import { canvases } from '../../../vector/canvases';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { VectorPageGrid } from './VectorPageGrid';

/** The last pixel of the page before the canvas ends belongs to no section. Tiles reach over it, too. */
const edge = () => Math.ceil(app.dpiScale);

/** Beyond that, the frames of a zoom are drawn anew. */
const MOST_MAGNIFIED = 1.5;

export class VectorContentSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	private picture?: HTMLCanvasElement;
	/** All that the picture was drawn for; empty when it has to be drawn again. */
	private pictureKey = '';
	/** Core pixels per twip, and where the first page begins in it. */
	private pictureScale = 1;
	private pictureOrigin: readonly [x: number, y: number] = [0, 0];
	/** The pages that were last seen whole. */
	private shownPages = '';
	private reportedPage = '';

	constructor(private readonly manager: SlidraVectorManager) {
		super(CSections.VectorContent.name, CSections.VectorContent);
	}

	override onInitialize(): void {
		vectorChanges.add(this.onVectorChanged);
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
		const isScaled = isZooming && key !== this.pictureKey && this.pictureKey.startsWith(content);
		if (!(isScaled && this.drawScaled(panes))) {
			if (key !== this.pictureKey) {
				this.drawPicture(panes);
				this.pictureKey = key;
			}
			if (this.picture) this.context.drawImage(this.picture, 0, 0);
		}
		if (isZooming) hideFormControls();
		else if (app.file.fileBasedView) removeFormControls();
		else placeFormControls(pages[0], panes[0]);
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
		const [width, height] = this.size.map((length) => length + edge());
		this.pictureScale = app.twipsToPixels;
		if (panes.length) this.pictureOrigin = this.originOf(panes[0]);
		this.picture ??= this.makePicture();
		// It has what lies below, too: a canvas that can be seen through takes twice as long to draw in each frame.
		const context = this.picture.getContext('2d', { alpha: false });
		if (!context) return;
		if (this.picture.width !== width || this.picture.height !== height)
			Object.assign(this.picture, { width, height });
		// Its edge lies beyond the canvas.
		context.fillStyle = app.sectionContainer.getClearColor();
		context.fillRect(0, 0, width, height);
		const [left, top] = this.myTopLeft;
		context.drawImage(this.context.canvas, -left, -top);
		for (const pane of panes) {
			context.save();
			this.drawPane(context, pane);
			context.restore();
		}
		app.map.fire('slidesdrawn');
	}

	private makePicture(): HTMLCanvasElement {
		const picture = canvases.make(...this.size);
		// A graphics card that was reset has lost it.
		picture.addEventListener('contextrestored', this.onVectorChanged);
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

	private drawPane(context: CanvasRenderingContext2D, pane: Pane): void {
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
		this.manager.renderInto(context, data, options);
		if (options.editView) this.manager.renderPlaceholderAids(context, data);
	}
}
