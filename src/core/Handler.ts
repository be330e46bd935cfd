/** A behaviour of the document view that can be switched on and off; the view makes one of each. */

import type { DocumentView } from '../map/DocumentView';
import { Class } from './Class';
import { Lifetime } from './Lifetime';

export abstract class Handler extends Class {
	_enabled = false;
	private readonly _lifetime = new Lifetime();

	constructor(readonly _map: DocumentView) {
		super();
	}

	/** Ends when the handler is switched off. */
	get signal(): AbortSignal {
		return this._lifetime.signal;
	}

	enable(): void {
		if (this._enabled) return;
		this._enabled = true;
		this._lifetime.begin();
		this.addHooks();
	}

	disable(): void {
		if (!this._enabled) return;
		this._enabled = false;
		this._lifetime.end();
		this.removeHooks?.();
	}

	enabled(): boolean {
		return this._enabled;
	}

	/** Installs the handler's listeners, with its `signal`. */
	abstract addHooks(): void;

	/** Undoes what the signal doesn't end. */
	removeHooks?(): void;
}
