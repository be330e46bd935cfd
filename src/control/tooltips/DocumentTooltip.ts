/** What the engine says about a place in the document, as about a tracked change under the pointer. */

import { ViewLayoutCompareChanges } from '../../app/view/ViewLayoutCompareChanges';
import { TooltipAnchorSection } from '../../canvas/sections/pages/TooltipAnchorSection';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { TooltipReport } from '../../protocol/notices';
import { readRectangle } from '../../protocol/rectangles';
import './DocumentTooltip.css';

export class DocumentTooltip {
	private readonly _element = document.createElement('div');
	/** Ends with the tooltip that shows. */
	private _shown?: AbortController;

	constructor() {
		this._element.className = 'document-tooltip';
		this._element.role = 'tooltip';
	}

	show({ rectangle, text = '', redlineType, anchorRectangles }: TooltipReport): void {
		const place = readRectangle(rectangle ?? '');
		const { activeLayout: layout } = app.activeDocument;
		const isComparing = layout instanceof ViewLayoutCompareChanges;
		if (!place || !text || (redlineType && !isComparing && !areChangesShown())) return;
		this.hide();
		this._element.textContent = text;
		document.body.append(this._element);
		// Of two versions side by side, the pointer is over one.
		this._placeAt(
			new SimplePoint(place[0], place[1], undefined, isComparing ? layout.lastTileMode : undefined),
		);

		if (isComparing && redlineType && anchorRectangles) {
			TooltipAnchorSection.show(anchorRectangles, redlineType);
		}

		this._shown = new AbortController();
		const options = { signal: this._shown.signal, capture: true };
		const hide = () => this.hide();
		document.addEventListener('pointermove', hide, options);
		document.addEventListener('wheel', hide, { ...options, passive: true });
		const onKey = ({ key }: KeyboardEvent) => (key === 'PageUp' || key === 'PageDown') && hide();
		document.addEventListener('keydown', onKey, options);
	}

	hide(): void {
		if (!this._shown) return;
		TooltipAnchorSection.hide();
		this._shown.abort();
		this._shown = undefined;
		this._element.remove();
	}

	/** Above the place, and within the window. */
	private _placeAt({ vX, vY }: SimplePoint): void {
		const canvas = app.sectionContainer.getCanvasBoundingClientRect();
		const { offsetWidth: width, offsetHeight: height, style } = this._element;
		const left = canvas.left + vX / app.dpiScale;
		const top = canvas.top + vY / app.dpiScale - height - 4;
		style.left = `${Math.max(0, Math.min(left, innerWidth - width))}px`;
		style.top = `${Math.max(0, Math.min(top, innerHeight - height))}px`;
	}
}

/** Nobody wants to hear of a change that they have hidden. */
function areChangesShown(): boolean {
	return app.map.stateChangeHandler.statusOf('.vyx:ShowTrackedChanges').isOn === true;
}
