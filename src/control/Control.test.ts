import { expect, test } from 'vitest';
import type { DocumentView } from '../map/DocumentView';
import { Control } from './Control';

class Badge extends Control {
	log: string[] = [];

	constructor(private readonly _badge?: HTMLElement) {
		super();
	}

	onAdd(): HTMLElement | undefined {
		// Logging `_map` shows that it is set before `onAdd` and cleared only after `onRemove`.
		this.log.push(`add ${!!this._map}`);
		return this._badge;
	}

	override onRemove(): void {
		this.log.push(`remove ${!!this._map}`);
	}
}

test('a control stands in a corner of the document area while it is on the map', () => {
	const corner = document.createElement('div');
	const map = {
		_controlCorners: new Map([['topleft', corner]]),
		signal: new AbortController().signal,
	} as unknown as DocumentView;
	const element = document.createElement('b');
	const badge = new Badge(element).remove().addTo(map);
	expect(element.parentElement).toBe(corner);
	// The second call finds no map and returns early, so `onRemove` is logged once.
	badge.remove().remove();
	expect(element.parentElement).toBeNull();
	expect(badge.log).toEqual(['add true', 'remove true']);
	expect(new Badge().addTo(map).remove().log).toEqual(['add true', 'remove true']);
});
