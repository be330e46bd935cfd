/**
 * The mouse over the document area, as events of the map or of the layer whose element was hit, and the
 * browser window's focus. What the pointer does in the document itself goes through the canvas sections.
 */

import { app } from '../../core/app';
import { stamp } from '../../core/stamp';
import { DomEvent } from '../../dom/DomEvent';
import { DomUtil } from '../../dom/DomUtil';
import type { MultiClickEvent } from '../../dom/multiClick';
import type { Layer } from '../../layer/Layer';
import type { DocumentView } from '../DocumentView';

const mouseEvents = [
	'click',
	'dblclick',
	'mousedown',
	'mouseup',
	'mouseover',
	'mouseout',
	'mousemove',
	'dragover',
	'drop',
] as const;
type MouseEventName = (typeof mouseEvents)[number] | MultiClickEvent['type'];
const multiClicks = 'trplclick qdrplclick';

export const domEvents = {
	_initEvents(this: DocumentView): void {
		const { signal, _container: container } = this;
		const onMouse = window.touch.mouseOnly((event: MouseEvent) => this._handleDOMEvent(event));
		for (const type of mouseEvents) container.addEventListener(type, onMouse as EventListener, { signal });
		DomEvent.on(container, multiClicks, onMouse);
		signal.addEventListener('abort', () => DomEvent.off(container, multiClicks, onMouse));
		window.addEventListener('blur', () => this._onLostFocus(), { signal });
		window.addEventListener('focus', () => this._onGotFocus(), { signal });
		window.addEventListener('pagehide', () => this._onPageHide(), { signal });
		// The document scrolls through the canvas alone.
		const stay = () => container.scrollTo(0, 0);
		container.addEventListener('scroll', stay, { signal });
	},

	_handleDOMEvent(this: DocumentView, event: MouseEvent): void {
		app.idleHandler.notifyActive();
		if (!this._docLayer || !this._loaded || !this._enabled || DomEvent._skipped(event)) return;

		const type = event.type as MouseEventName;
		let target = event.target ? this._targets.get(stamp(event.target)) : undefined;

		// On-screen keyboards open only from within a real click handler.
		if ((type === 'click' || type === 'dblclick') && this.isEditMode()) {
			this.fire('editorgotfocus');
			this.focus();
		}

		// The map's own "mouseover" and "mouseout" mean entering and leaving it.
		this._mouseEnteringLeaving = false;
		if (!target && type === 'mouseout' && !this._mouseOut) {
			this._mouseEnteringLeaving = this._isMouseEnteringLeaving(event);
			this._mouseOut = this._mouseEnteringLeaving;
		} else if (!target && type === 'mouseover' && this._mouseOut) {
			this._mouseEnteringLeaving = this._isMouseEnteringLeaving(event);
			this._mouseOut = !this._mouseEnteringLeaving;
		}
		const crossing = type === 'mouseover' || type === 'mouseout';
		if (!target && crossing && !this._mouseEnteringLeaving && !DomEvent._checkMouse(this._container, event)) {
			return;
		}

		if (type === 'mousedown') {
			if (event.target instanceof HTMLElement) DomUtil.preventOutline(event.target);
			// The browser would drag pictures.
			event.preventDefault();
		}

		// Drawn shapes can be made smaller while their handles are dragged.
		if (type === 'mousemove' && target && '_path' in target) target = undefined;
		this._fireDOMEvent(target, event, type);
	},

	_fireDOMEvent(this: DocumentView, layer: Layer | undefined, event: MouseEvent, type: MouseEventName): void {
		if (this.uiManager?.isUIBlocked()) return;
		// The browser takes the end of a drag for a click; one that a script makes is meant.
		if (type === 'click' && event.isTrusted && this._draggableMoved(layer)) return;
		// Layers get the map's mouse events beside their own.
		const target = (layer ?? this) as DocumentView;
		const clicked = type === 'click';
		if (!target.listens(type, true) && !(clicked && target.listens('preclick', true))) return;

		const data = { originalEvent: event };
		if (clicked) target.fire('preclick', data, true);
		target.fire(type, data as { originalEvent: DragEvent }, true);
	},

	/** What the layer, or else the map, lets people drag has moved since it was pressed. */
	_draggableMoved(this: DocumentView, layer?: Layer): boolean {
		return (layer?.options.draggable ? layer : this).dragging?._moved ?? false;
	},

	/** The pointer comes from outside the document's tiles and carets, or goes there. */
	_isMouseEnteringLeaving(this: DocumentView, event: MouseEvent): boolean {
		const { target, relatedTarget } = event;
		if (!(target instanceof Element)) return false;
		const onMap = target === this._container || target.classList.contains('tarnel-layer');
		const other = relatedTarget instanceof Element ? relatedTarget.classList : undefined;
		return onMap && !other?.contains('tarnel-tile') && !other?.contains('tarnel-cursor');
	},
};
