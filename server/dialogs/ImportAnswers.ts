/** Splits a few lines of text as people want it. */

import type { CsvGridJSON } from '../../src/protocol/dialogs/csvGrids';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { TextImport } from '../sheet/files/TextImport';
import type { Page } from './ListAnswers';

/**
 * The split at 7 falls where "Barrels" begins, after five letters and two spaces.
 */
function createText(): TextImport {
	const text = new TextImport(['Goods  Barrels', 'Tar        010', 'Tea        007']);
	text.isFixed = true;
	text.firstLine = 1;
	text.toggleSplit(7);
	return text;
}

/**
 * Without an argument each call builds a fresh sample; `ImportAnswers` passes its own text to show
 * its present state.
 */
export function importSample(text = createText()): CsvGridJSON {
	return { type: 'customwidget', name: 'csvgrid', id: 'import', data: text.grid };
}

export class ImportAnswers {
	/**
	 * One for each instance, so changes made in one don't appear in another.
	 */
	private readonly text = createText();

	constructor(private readonly page: Page) {}

	take(event: WidgetEvent): void {
		if (event.id === 'import' && this.text.take(event)) this.page.update(importSample(this.text));
	}
}
