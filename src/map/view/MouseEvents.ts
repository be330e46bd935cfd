/**
 * `map.mouseEvents`: the mouse over the document area, as events of the map or of the layer whose element was hit. What
 * the pointer does in the document itself goes through the canvas sections.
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

export class MouseEvents {
	/** The layer that handles the mouse on an element, by the element's stamp. */
	private readonly targets = new Map<number, Layer>();
	private isOut = false;

	constructor(private readonly map: DocumentView) {
		const { signal, _container: container } = map;
		const onMouse = window.touch.mouseOnly((event: MouseEvent) => this.onEvent(event));
		for (const type of mouseEvents) container.addEventListener(type, onMouse as EventListener, { signal });
		DomEvent.on(container, multiClicks, onMouse);
		signal.addEventListener('abort', () => DomEvent.off(container, multiClicks, onMouse));
	}

	/** Has a layer hear what the mouse does on an element. */
	addTarget(element: object, layer: Layer): void {
		this.targets.set(stamp(element), layer);
	}

	removeTarget(element: object): void {
		this.targets.delete(stamp(element));
	}

	private onEvent(event: MouseEvent): void {
		app.idleHandler.notifyActive();
		const { map } = this;
		if (!map._docLayer || !map._loaded || DomEvent._skipped(event)) return;

		const type = event.type as MouseEventName;
		let target = event.target ? this.targets.get(stamp(event.target)) : undefined;

		// On-screen keyboards open only from within a real click handler.
		if ((type === 'click' || type === 'dblclick') && map.isEditMode()) {
			map.fire('editorgotfocus');
			map.focus();
		}

		const crossing = type === 'mouseover' || type === 'mouseout';
		if (!target && crossing && !this.crossesMap(event) && !DomEvent._checkMouse(map._container, event))
			return;

		if (type === 'mousedown') {
			if (event.target instanceof HTMLElement) DomUtil.preventOutline(event.target);
			// The browser would drag pictures.
			event.preventDefault();
		}

		// Drawn shapes can be made smaller while their handles are dragged.
		if (type === 'mousemove' && target && '_path' in target) target = undefined;
		this.fire(target, event, type);
	}

	private fire(layer: Layer | undefined, event: MouseEvent, type: MouseEventName): void {
		const { map } = this;
		if (map.uiManager?.isUIBlocked()) return;
		// The browser takes the end of a drag for a click; one that a script makes is meant.
		if (type === 'click' && event.isTrusted && this.hasDragged(layer)) return;
		// Layers get the map's mouse events beside their own.
		const target = (layer ?? map) as DocumentView;
		const clicked = type === 'click';
		if (!target.listens(type, true) && !(clicked && target.listens('preclick', true))) return;

		const data = { originalEvent: event };
		if (clicked) target.fire('preclick', data, true);
		target.fire(type, data as { originalEvent: DragEvent }, true);
	}

	/** What the layer, or else the map, lets people drag has moved since it was pressed. */
	private hasDragged(layer?: Layer): boolean {
		return (layer?.options.draggable ? layer : this.map).dragging?._moved ?? false;
	}

	/** The map's own "mouseover" and "mouseout" mean entering and leaving it, one after the other. */
	private crossesMap(event: MouseEvent): boolean {
		if (this.isOut !== (event.type === 'mouseover') || !this.isAtEdge(event)) return false;
		this.isOut = !this.isOut;
		return true;
	}

	/** The pointer comes from outside the document's tiles and carets, or goes there. */
	private isAtEdge({ target, relatedTarget }: MouseEvent): boolean {
		if (!(target instanceof Element)) return false;
		const onMap = target === this.map._container || target.classList.contains('tarnel-layer');
		const other = relatedTarget instanceof Element ? relatedTarget.classList : undefined;
		return onMap && !other?.contains('tarnel-tile') && !other?.contains('tarnel-cursor');
	}
}
