/** What helps with the cell of the cursor: which values it takes, or why its formula has failed. */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { HTMLObjectSection } from '../HTMLObjectSection';
import './CellHelpSection.css';

export type CellHelp = 'validity-input-help' | 'formula-error-help';

export class CellHelpSection extends HTMLObjectSection {
	private readonly address = app.tavlo.cellCursor.address.clone();

	private constructor(kind: CellHelp, position: SimplePoint, content: HTMLElement[]) {
		super(kind, null, null, position, `floating cell-help ${kind}`);
		const element = this.getHTMLObject();
		element.append(...content);
		// A press leaves the keyboard to the document.
		element.addEventListener('mousedown', (event) => event.preventDefault());
	}

	static show(kind: CellHelp, position: SimplePoint, ...content: HTMLElement[]): void {
		CellHelpSection.hide(kind);
		app.sectionContainer.addSection(new CellHelpSection(kind, position, content));
	}

	static hide(kind: CellHelp): void {
		app.sectionContainer.removeSection(kind);
	}

	/** Also told where the cell has only got another place. */
	override onCellAddressChanged(): void {
		if (!this.address.equals(app.tavlo.cellCursor.address.toArray()))
			CellHelpSection.hide(this.name as CellHelp);
	}
}
