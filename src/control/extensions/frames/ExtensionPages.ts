/** The pages that an extension shows: its panel beside the document, and one dialog at a time. */

import type { ExtensionControl } from '../ExtensionControl';
import type { ScriptServices } from '../ScriptServices';

export class ExtensionPages {
	constructor(
		readonly extension: ExtensionControl,
		readonly services: ScriptServices,
	) {}

	togglePanel(): void {}

	/** Opens the panel if it is closed. */
	sendCommand(_commandId: string): void {}
}
