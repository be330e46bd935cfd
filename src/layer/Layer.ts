/** Base of the objects that live in or over the document area: the document layer, the text input, overlays. */

import { setOptions } from '../core/Class';
import type { ListenerTable } from '../core/Emitter';
import { Evented } from '../core/Evented';
import { Lifetime } from '../core/Lifetime';
import type { Draggable } from '../dom/Draggable';
import type { DocumentView } from '../map/DocumentView';
import type { MapEvents } from '../map/events';

export interface LayerOptions {
	/** Name of the map pane that holds the layer's elements. */
	pane?: string;
	/** People can drag the layer, by its own `dragging`. */
	draggable?: boolean;
}

export interface LayerEvents {
	/** The layer has been added to the map. Fired by the map. */
	add: object;
	/** The layer has been taken off the map. Fired by the map. */
	remove: object;
}

export abstract class Layer extends Evented<LayerEvents> {
	declare options: LayerOptions;

	/** The map, from the moment that the layer has really been added. */
	_map?: DocumentView;
	/** The map that the layer was handed to. */
	_mapToAdd?: DocumentView;
	_zoomAnimated?: boolean;
	dragging?: Draggable;
	/** While the layer is on the map, which writes it. */
	readonly _lifetime = new Lifetime();

	constructor(options?: LayerOptions) {
		super();
		if (options) setOptions(this, options);
	}

	/** Ends when the layer is removed, just before `onRemove`. */
	get signal(): AbortSignal {
		return this._lifetime.signal;
	}

	addTo(map: DocumentView): this {
		map.addLayer(this);
		return this;
	}

	remove(): this {
		return this.removeFrom(this._map ?? this._mapToAdd);
	}

	removeFrom(map: DocumentView | undefined): this {
		map?.removeLayer(this);
		return this;
	}

	/** The map's pane under the option called `name`, else under `name` itself; by default the layer's own. */
	getPane(name?: string): HTMLElement | undefined {
		const options = this.options as Record<string, unknown>;
		return this._map?.getPane(String((name ? options[name] || name : options.pane) ?? ''));
	}

	addInteractiveTarget(element: object): this {
		this._map?.mouseEvents.addTarget(element, this);
		return this;
	}

	removeInteractiveTarget(element: object): this {
		this._map?.mouseEvents.removeTarget(element);
		return this;
	}

	/** Builds the layer's elements; the map is ready. */
	abstract onAdd(map: DocumentView): void;
	abstract onRemove(map: DocumentView): void;

	/** Runs at once when the layer is handed to the map, before the map is ready. */
	beforeAdd?(map: DocumentView): void;
	/** Map events that the layer listens to while it is on the map. */
	getEvents?(): ListenerTable<MapEvents>;
}

Layer.mergeOptions({ pane: 'overlayPane' });
