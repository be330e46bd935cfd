/** What a view can undo in a spreadsheet. On a protected sheet it can change nothing in the first place. */

import { MessageError } from '../../src/protocol/forms';
import { ProtectedSheetNotice } from '../dialogs/ProtectedSheetNotice';
import type { Edit } from '../undo/edits';
import { History } from '../undo/History';
import type { CellPlace } from './SheetDocument';
import type { SheetView } from './SheetView';

export class SheetHistory extends History<CellPlace> {
	/** Of edits that are about whole sheets: their order, names and protection. */
	static readonly wholeSheets = 'sheets';

	constructor(private readonly view: SheetView) {
		super(view.document);
	}

	override edit(kind: string): Edit {
		if (kind !== SheetHistory.wholeSheets) this.checkProtection();
		return super.edit(kind);
	}

	checkProtection(): void {
		const { view } = this;
		if (!view.writing.cell.sheet.isProtected) return;
		const isTold = [...view.dialogs.values()].some((window) => window instanceof ProtectedSheetNotice);
		if (!isTold) new ProtectedSheetNotice(view).open();
		throw new MessageError('Somebody tries to change a protected sheet.');
	}
}
