/**
 * The grid of the page that is edited, as points under its objects: one for each step, and a small cross where finer ones
 * lie between. Only those in sight are made.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { ViewOnlyEntry } from '../../../app/vector/SlidraVectorManager';
import { app } from '../../../core/app';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { XY } from '../../../geometry/XY';
import { PageGridSettings } from '../../../layer/overlay/PageGridSettings';
import { VectorMode } from '../../../protocol/vectors/pages';
import type { PointArray } from '../../../protocol/vectors/primitives';

/** What the status says of a page. Lengths are hundredths of a millimetre. */
const fields = [
	'width',
	'height',
	'leftBorder',
	'rightBorder',
	'upperBorder',
	'lowerBorder',
	'gridCoarseWidth',
	'gridCoarseHeight',
	/** Into how many fine steps one is divided, or 0. */
	'innerSpacesX',
	'innerSpacesY',
] as const;
type PageGrid = Record<(typeof fields)[number], number>;

export interface GridSteps {
	step: number;
	smallStep: number;
	/** How many small ones are in one. */
	smallSteps: number;
}

export class VectorPageGrid {
	static readonly entryName = 'pageGrid';
	static readonly gridColor = '#666666';
	/** Pixels between points, at least. */
	static readonly smallestViewDistance = 10;
	static readonly smallestSubdivisionViewDistance = 3;
	/** Hundredths of a millimetre. */
	static readonly minimalStep = 10;
	/** Pixels. */
	static readonly halfCrossSize = 1;

	/** Empty while there is no grid. */
	private static _madeFor = '';

	/** The grid of the page that is edited, if it shows. */
	static shown(): PageGrid | undefined {
		return PageGridSettings.showsGrid() ? VectorPageGrid.ofPage() : undefined;
	}

	private static ofPage(): PageGrid | undefined {
		const mode = app.activeDocument.activeModes[0];
		if (app.file.fileBasedView) return undefined;
		if (mode !== VectorMode.Slides && mode !== VectorMode.MasterPages) return undefined;
		const part = app.slidra.partList?.[app.map._docLayer._selectedPart];
		return part && (Object.fromEntries(fields.map((name) => [name, Number(part[name]) || 0])) as PageGrid);
	}

	/** The point of the page's grid that is nearest, whether it shows or not. In twips of the page. */
	static nearestTo({ x, y }: XY): XY {
		const grid = VectorPageGrid.ofPage();
		if (!grid) return { x, y };
		const toTwips = app.slidra.twipsCorrection;
		const nearest = (place: number, border: number, coarse: number, subdivisions: number) => {
			const step = (coarse / Math.max(subdivisions, 1)) * toTwips;
			return step > 0 ? border * toTwips + Math.round((place - border * toTwips) / step) * step : place;
		};
		return {
			x: nearest(x, grid.leftBorder, grid.gridCoarseWidth, grid.innerSpacesX),
			y: nearest(y, grid.upperBorder, grid.gridCoarseHeight, grid.innerSpacesY),
		};
	}

	/** To be called before the page is drawn. */
	static update(): void {
		const grid = VectorPageGrid.shown();
		const view = app.activeDocument.activeLayout.viewedRectangle;
		const { x1, y1, width, height } = view;
		const values = grid && [...fields.map((name) => grid[name]), app.twipsToPixels, x1, y1, width, height];
		const madeFor = values?.join(':') ?? '';
		if (madeFor === VectorPageGrid._madeFor) return;
		VectorPageGrid._madeFor = madeFor;
		RenderManager.setViewOnlyEntry(VectorPageGrid.entryName, grid && entryOf(grid, view));
	}

	/** To be called when another renderer takes over, which doesn't have the grid. */
	static forget(): void {
		VectorPageGrid._madeFor = '';
	}

	/** `scale` is in pixels per hundredth of a millimetre. */
	static stepsOf(coarse: number, subdivisions: number, scale: number): GridSteps {
		let step = Math.max(coarse, VectorPageGrid.minimalStep);
		let smallStep = subdivisions > 0 ? step / subdivisions : 0;
		while (step * scale < VectorPageGrid.smallestViewDistance) step *= 2;
		if (!smallStep) return { step, smallStep, smallSteps: 0 };
		while (smallStep * scale < VectorPageGrid.smallestSubdivisionViewDistance) smallStep *= 2;
		return { step, smallStep, smallSteps: Math.floor(step / smallStep) };
	}
}

/** Places are measured from the corner of the margins. */
function entryOf(grid: PageGrid, view: SimpleRectangle): ViewOnlyEntry | undefined {
	const { leftBorder, upperBorder, gridCoarseWidth, gridCoarseHeight } = grid;
	const areaWidth = grid.width - leftBorder - grid.rightBorder;
	const areaHeight = grid.height - upperBorder - grid.lowerBorder;
	if (!(areaWidth > 0 && areaHeight > 0 && gridCoarseWidth > 0 && gridCoarseHeight > 0)) return undefined;
	const toTwips = app.slidra.twipsCorrection;
	const scale = toTwips * app.twipsToPixels;
	if (!(scale > 0)) return undefined;

	const across = VectorPageGrid.stepsOf(gridCoarseWidth, grid.innerSpacesX, scale);
	const down = VectorPageGrid.stepsOf(gridCoarseHeight, grid.innerSpacesY, scale);
	const rangeOf = (start: number, end: number, border: number, size: number, { step }: GridSteps) => {
		const reach = (VectorPageGrid.halfCrossSize + 1) / scale;
		const first = Math.floor((start / toTwips - border - reach) / step) * step;
		const last = Math.ceil((end / toTwips - border + reach) / step) * step;
		return [Math.max(first, 0), Math.min(last, size)];
	};
	const [left, right] = rangeOf(view.x1, view.x2, leftBorder, areaWidth, across);
	const [top, bottom] = rangeOf(view.y1, view.y2, upperBorder, areaHeight, down);
	if (left >= right || top >= bottom) return undefined;

	const points: XY[] = [];
	const add = (x: number, y: number, armX = 0, armY = 0) =>
		points.push({ x: (leftBorder + x) * toTwips + armX, y: (upperBorder + y) * toTwips + armY });
	const arm = VectorPageGrid.halfCrossSize / app.twipsToPixels;
	const hasCrosses = across.smallSteps > 0 || down.smallSteps > 0;
	for (let x = left; x < right; x += across.step) {
		for (let y = top; y < bottom; y += down.step) {
			if (x !== 0 && y !== 0) {
				add(x, y);
				if (hasCrosses) {
					add(x, y, -arm);
					add(x, y, arm);
					add(x, y, 0, -arm);
					add(x, y, 0, arm);
				}
			}
			if (y !== 0) for (const small of between(x, right, across)) add(small, y);
			if (x !== 0) for (const small of between(y, bottom, down)) add(x, small);
		}
	}
	const grains: PointArray = { type: 'pointArray', color: VectorPageGrid.gridColor, points };
	return { viewOnly: 'behindObjects', primitives: [grains] };
}

/** The fine steps behind a coarse one. */
function between(from: number, end: number, { smallStep, smallSteps }: GridSteps): number[] {
	const places = Array.from({ length: Math.max(0, smallSteps - 1) }, (_, i) => from + (i + 1) * smallStep);
	return places.filter((place) => place < end);
}
