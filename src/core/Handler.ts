/** A behaviour of the document view that can be switched on and off; the view makes one of each. */

import type { DocumentView } from '../map/DocumentView';
import { Class } from './Class';

export abstract class Handler extends Class {
	_enabled = false;

	constructor(readonly _map: DocumentView) {
		super();
	}

	enable(): void {
		if (this._enabled) return;
		this._enabled = true;
		this.addHooks();
	}

	disable(): void {
		if (!this._enabled) return;
		this._enabled = false;
		this.removeHooks();
	}

	enabled(): boolean {
		return this._enabled;
	}

	/** Installs the handler's listeners. */
	abstract addHooks(): void;

	/** Removes what `addHooks` installed. */
	abstract removeHooks(): void;
}
