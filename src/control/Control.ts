/** Base of the page chrome that is added to the document view: bars, panels, dialog hosts. */

import { Class, setOptions } from '../core/Class';
import { Lifetime } from '../core/Lifetime';
import type { DocumentView } from '../map/DocumentView';

export abstract class Control extends Class {
	_map?: DocumentView;
	private _element?: HTMLElement;
	private readonly _lifetime = new Lifetime();

	constructor(options?: object) {
		super();
		setOptions(this, options);
	}

	/** Ends when the control is removed, just before `onRemove`. */
	get signal(): AbortSignal {
		return this._lifetime.signal;
	}

	/** Until `remove`, or as long as there is the map. */
	addTo(map: DocumentView): this {
		this._map = map;
		this._lifetime.begin();
		map.signal.addEventListener('abort', () => this.remove(), { signal: this.signal });
		this._element = this.onAdd(map) ?? undefined;
		if (this._element) map._controlCorners.get('topleft')?.append(this._element);
		return this;
	}

	remove(): this {
		if (!this._map) return this;
		this._element?.remove();
		this._element = undefined;
		this._lifetime.end();
		this.onRemove(this._map);
		this._map = undefined;
		return this;
	}

	/** Builds or finds the control's elements; a returned element goes into a corner of the document area. */
	abstract onAdd(map: DocumentView): HTMLElement | undefined | void;

	onRemove(_map: DocumentView): void {}
}
