/** The boxes for the font in the ribbon, which tell what was chosen there as widgets do. */

import type { WidgetEvent } from '../../../src/protocol/dialogs/windows';
import type { SheetView } from '../SheetView';
import { setFontName, setFontSize } from './formatCommands';

const boxes = new Map([
	['fontnamecombobox', setFontName],
	['fontsizecombobox', setFontSize],
]);

export class FontBoxes {
	constructor(private readonly view: SheetView) {}

	take({ id, cmd, data }: WidgetEvent): void {
		const set = boxes.get(id);
		// A choice from the list has its position before it.
		if (cmd === 'selected') set?.(this.view, data.slice(data.indexOf(';') + 1));
		else if (cmd === 'change') set?.(this.view, data);
	}

	/** The states of the commands say what they show. */
	onDocumentChange(): void {}
}
