/** The layers and controls that are on the map. */

import type { Control } from '../../control/Control';
import { stamp } from '../../core/stamp';
import type { Layer } from '../../layer/Layer';
import type { DocumentView } from '../DocumentView';

export const layers = {
	/** Puts a layer on the map. It builds its elements at once when the map is ready, else as soon as it is. */
	addLayer(this: DocumentView, layer: Layer): DocumentView {
		if (this.hasLayer(layer)) return this;
		this._layers.set(stamp(layer), layer);
		layer._mapToAdd = this;
		layer.beforeAdd?.(this);
		return this.whenReady(() => {
			// It may have been removed meanwhile.
			if (!this.hasLayer(layer)) return;
			layer._map = this;
			layer._zoomAnimated = this._zoomAnimated;
			layer._lifetime.begin();
			layer.onAdd(this);
			this.on(layer.getEvents?.() ?? {}, layer, layer.signal);
			layer.fire('add');
			this.fire('layeradd', { layer });
		});
	},

	removeLayer(this: DocumentView, layer: Layer): DocumentView {
		if (!this.hasLayer(layer)) return this;
		layer._lifetime.end();
		if (this._loaded) layer.onRemove(this);
		this._layers.delete(stamp(layer));
		if (this._loaded) {
			this.fire('layerremove', { layer });
			layer.fire('remove');
		}
		layer._map = undefined;
		layer._mapToAdd = undefined;
		return this;
	},

	hasLayer(this: DocumentView, layer: Layer | undefined): boolean {
		return layer !== undefined && this._layers.has(stamp(layer));
	},

	eachLayer(this: DocumentView, fn: (layer: Layer) => void, context?: unknown): DocumentView {
		for (const layer of this._layers.values()) fn.call(context, layer);
		return this;
	},

	_addLayers(this: DocumentView, added: Layer | Layer[] = []): void {
		for (const layer of [added].flat()) this.addLayer(layer);
	},

	addControl(this: DocumentView, control: Control): DocumentView {
		control.addTo(this);
		return this;
	},

	removeControl(this: DocumentView, control: Control): DocumentView {
		control.remove();
		return this;
	},
};
