/** What the rulers around a text show: the page, and where the paragraph at the caret stands on it. */

import { fromTwips, horizontalRuler, tabStopList, verticalRuler } from '../../src/protocol/rulers';
import { reportChanges } from '../comments/recordedChanges';
import { tellOfChanges, tellOfComments } from '../comments/tell';
import { reportTextComments } from '../comments/textComments';
import type { PageLayout } from '../layout/PageLayout';
import type { Person, View } from '../View';
import { History } from './History';
import { indentsAt } from './indents';
import type { TextDocument } from './TextDocument';
import { TextView } from './TextView';

/** Of a text that stands on pages. */
export class PagesView extends TextView {
	constructor(
		private readonly ownDocument: TextDocument,
		private readonly pages: PageLayout,
		...person: Person
	) {
		super(ownDocument, ownDocument, new History(ownDocument), ...person);
	}

	override get states() {
		const { left, right, firstLine } = indentsAt(this);
		const page = this.pages.pageOf(this.caret) + 1;
		return {
			...super.states,
			'.vyx:ControlCodes': this.showsCodes,
			'.vyx:TrackChanges': this.isTracking,
			'.vyx:LeftRightParaMargin': JSON.stringify({ left, right, firstLine }),
			StatePageNumber: `Page ${page} of ${this.pages.pageCount}`,
		};
	}

	override tell(author: View, wasInput: boolean): void {
		// Ahead of the caret, which leads to what is said at its place.
		if (this.told.comments) tellOfComments(this, reportTextComments(this.ownDocument));
		if (this.told.changes) tellOfChanges(this, reportChanges(this.ownDocument, author.userName));
		super.tell(author, wasInput);
		const { width, height, text } = this.pages.page;
		const [pageWidth, left, right] = [width, text.left, width - text.right].map(fromTwips);
		const [pageHeight, upper, lower] = [height, text.top, height - text.bottom].map(fromTwips);
		this.sendNews(horizontalRuler.write({ pageWidth, left, right }));
		this.sendNews(verticalRuler.write({ pageHeight, upper, lower }));
		this.sendNews(tabStopList.write({ tabStops: [...indentsAt(this).tabStops] }));
	}
}
